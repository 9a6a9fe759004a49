#include "Workshop/Yards/TestBikeSceneEntryPoint.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Transmission/BikeTransmission.h"
#include "Client/Player/BikePreset.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Visuals/Ribbons.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"
#include "Workshop/Yards/OfflineRide.h"

namespace Game
{
DESCRIBE_TYPE(TestBikeSceneEntryPoint, Component, FIELD(_ride), FIELD(_start), FIELD(_trail),
              FIELD(_selectBikeDropdown), FIELD(_physicsMonitor), FIELD(_startButton), FIELD(_respawnButton),
              FIELD(_clearTrailsButton));

namespace
{
const CommandLineOption firstBike("--bike", "NAME", "the bike to begin with in the scene TestBike");
}

void TestBikeSceneEntryPoint::OnStarted()
{
    _ride->Init({.Position = _start->Position(), .Rotation = _start->Rotation()}).AddTo(_disposables);
    // A run that is cut short gives the controls back.
    _ride->Player().IsCrashed().When(true).Subscribe([this] { EndRun(); }).AddTo(_disposables);
    OfferBikes();
    InitWithBike(_selectBikeDropdown->Value());
    _selectBikeDropdown->Changed().Subscribe([this](int index) { InitWithBike(index); }).AddTo(_disposables);
    _startButton->Clicked().Subscribe([this] { OnStartButtonClicked(); }).AddTo(_disposables);
    _respawnButton->Clicked().Subscribe([this] { OnRespawnButtonClicked(); }).AddTo(_disposables);
    _clearTrailsButton->Clicked().Subscribe([this] { OnClearTrailsButtonClicked(); }).AddTo(_disposables);
}

void TestBikeSceneEntryPoint::OfferBikes()
{
    std::vector<std::string> names;
    const auto content = Content::LoadShipped();
    for (const WebContent::Bikes& bike : content->Bikes)
    {
        names.emplace_back(bike.Title);
        _bikes.push_back(Catalogue::Get<BikePreset>(bike.Preset));
    }
    _selectBikeDropdown->SetOptions(names);
    if (!firstBike.IsGiven())
        return;
    if (const auto chosen = std::ranges::find(names, *firstBike.Value()); chosen != names.end())
        _selectBikeDropdown->SetValue(static_cast<int>(chosen - names.begin()), Notify::No);
    else
        Log::Error(Format("--bike expects one of {0}, not \"{1}\"", Text::Join(names, ", "), *firstBike.Value()));
}

void TestBikeSceneEntryPoint::InitWithBike(int index)
{
    EndRun();
    _ride->ChangeBike(*_bikes.at(index));
}

void TestBikeSceneEntryPoint::OnFrame()
{
    if (Input::WasPressed("NextBike"))
        _selectBikeDropdown->SetValue((_selectBikeDropdown->Value() + 1) % static_cast<int>(_bikes.size()));
    _physicsMonitor->SetText(MonitorText());
}

void TestBikeSceneEntryPoint::OnPhysicsStep()
{
    if (!Physics().IsAnyWheelGrounded().Value())
        return;
    _speedBeforeJump = Physics().RoundedSpeedKilometersPerHour();
    _velocityOnGroundBeforeJump = Physics().HorizontalSpeedMetersPerSecond();
}

void TestBikeSceneEntryPoint::OnStartButtonClicked()
{
    EndRun();
    _trails.emplace_back(
        &Instantiate(*_trail, {.Parent = &_ride->Player().Bike().Value()->GetSceneObject(), .IsActive = true}));
    _ride->PhysicsInputHandler().BlockInput();
    Physics().SetInput({.DriveAxes = {0, 1}});
}

void TestBikeSceneEntryPoint::OnRespawnButtonClicked()
{
    EndRun();
    _ride->Player().Reset(_start->Position(), _start->Rotation(), "");
}

void TestBikeSceneEntryPoint::OnClearTrailsButtonClicked()
{
    for (const Ref<TrailVisual>& trail : std::exchange(_trails, {}))
        trail->GetSceneObject().Destroy();
}

void TestBikeSceneEntryPoint::EndRun()
{
    if (!_trails.empty())
        _trails.back()->GetSceneObject().SetParent(&GetSceneObject());
    _ride->PhysicsInputHandler().AllowInput();
}

BikePhysics& TestBikeSceneEntryPoint::Physics() const
{
    return _ride->Player().Bike().Value()->Physics();
}

std::string TestBikeSceneEntryPoint::MonitorText() const
{
    const BikePhysics& bike = Physics();
    const Vector3 velocity = bike.Velocity();
    return Format("Physics:\nSpeed: {0}\nSpeed saved: {1}\nAngle: {2}\n", bike.RoundedSpeedKilometersPerHour(),
                  _speedBeforeJump, Math::TruncateToInt(bike.SlopeAngle())) +
           Format("Velocity: ({0:F1}, {1:F1}, {2:F1})\nVX: {3:F1}\n", velocity.X, velocity.Y, velocity.Z,
                  _velocityOnGroundBeforeJump) +
           Format("Rpm: {0:F0}\n{1}\n", bike.Transmission().EngineRpm(), bike.Transmission().ToMonitorString()) +
           Format("Lean: {0:F0}, Drift: {1:F1}\nGround: {2}\n", bike.LeanAngle(), bike.IsDrifting().Value(),
                  EnumText(bike.IsOnGroundType().Value())) +
           (bike.IsAnyWheelGrounded().Value() ? "" : "IN AIR ") + (bike.IsCrashed().Value() ? "CRASHED" : "");
}
}
