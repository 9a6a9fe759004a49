// What brings "templates/gallery/Window" to life. Only that file names these classes.

#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Canvas/RecyclingList.h"
#include "Engine/Canvas/Slider.h"
#include "Runtime/Game.h"

namespace Game
{
namespace
{
constexpr int RiderCount = 10'000;

/// A graphic that builds its own mesh, anew in every frame.
class GalleryWave final : public Graphic
{
    OBJECT_TYPE(GalleryWave)

private:
    // The mesh depends on the clock, so without this call the wave would stand still.
    void OnFrame() override { Invalidate(); }

    void BuildMesh(CanvasMesh& mesh, const Surface& surface) override
    {
        constexpr int Steps = 48;
        constexpr float LineWidth = 4;
        std::vector<Vector2> points;
        // Runs to `Steps` inclusive: 48 segments need 49 points, and the last lies on the right
        // edge.
        for (int step = 0; step <= Steps; ++step)
        {
            const float x = static_cast<float>(step) / Steps;
            // x * 4π makes two full waves across the width. Subtracting the time moves them to the
            // right, one wavelength in 2π/3, about 2.1 seconds.
            const float swing = std::sin(x * 4 * Math::Pi - static_cast<float>(Time::RealNow()) * 3);
            // The swing grows from nothing at the left to half the height at the right, so the
            // points stay within 0..1 of the area.
            points.push_back(surface.Area.PointAt({x, 0.5f + swing * x / 2}));
        }
        mesh.AddLine(points, LineWidth, GetColor(), 1 / surface.PixelsPerUnit);
    }
};
DESCRIBE_TYPE(GalleryWave, Graphic);

// A row is reused for different riders, so `Show` must replace everything that the previous one
// left behind.
class GalleryRow final : public ListCell
{
    OBJECT_TYPE(GalleryRow)

    void Show(int index, Ref<Label> status)
    {
        constexpr const char* Names[] = {"Mara",  "김민준", "Nitro_Joe", "<b>Ace", "Søren", "Wheelie Wonka the Third",
                                         "이서연"};
        // The number shown starts at 1 and the names repeat every 7 rows: index 7 gives "8. Mara".
        const std::string name = Format("{0}. {1}", index + 1, Names[index % std::size(Names)]);
        // One of the names contains "<b>", which is meant to be seen as typed, so the text is set
        // as plain.
        _name->SetPlainText(name);
        // Falls down the list from 10,000 * 7 = 70,000 to 7.
        _score->SetText(Format("{0:N0}", (RiderCount - index) * 7));
        // The slot keeps one subscription, so a reused row reports only its present rider. The
        // lambda has its own copies of the name and the label.
        _click = GetSceneObject().Find<Button>()->Clicked().Subscribe([=] { status->SetPlainText(name); });
    }

private:
    Ref<Label> _name;
    Ref<Label> _score;
    DisposableSlot _click;
};
DESCRIBE_TYPE(GalleryRow, ListCell, FIELD(_name), FIELD(_score));

// Supplies the list with its rows and connects the window's controls, most of which report to the
// one status label.
class GalleryWindow final : public Component, public IListSource
{
    OBJECT_TYPE(GalleryWindow)

    int GetNumberOfCells() override { return RiderCount; }
    // Depends on the index alone, so a height can be given without a row. Each five rows take 76 +
    // 4 * 52 = 284.
    float GetCellViewSize(int dataIndex) override { return dataIndex % 5 == 0 ? 76 : 52; }
    ListCell& GetCellView(RecyclingList& list, int dataIndex) override
    {
        GalleryRow& row = list.TakeCell(*_row);
        row.Show(dataIndex, _status);
        return row;
    }

private:
    void OnStarted() override
    {
        _list->SetSource(this);
        // The subscription below tells only of changes, so the slider's starting value is shown by
        // hand.
        ShowLevel(_slider->Value());
        _slider->Changed().Subscribe([this](float level) { ShowLevel(level); }).AddTo(_subscriptions);
        _opaque->Changed().Subscribe([this](bool isOn) { _group->SetAlpha(isOn ? 1 : 0.75f); }).AddTo(_subscriptions);
        _district->Changed()
            .Subscribe([this](int index) { _status->SetText(_district->Options()[index]); })
            .AddTo(_subscriptions);
        // Typed text can hold anything, so it is set as plain, unlike the fixed options above.
        _message->Submitted()
            .Subscribe([this](const std::string& text) { _status->SetPlainText(text); })
            .AddTo(_subscriptions);
        _jump->Clicked()
            .Subscribe([this] { _list->JumpTo({.DataIndex = Random::Shared().Range(0, RiderCount), .Seconds = 1}); })
            .AddTo(_subscriptions);
    }

    void ShowLevel(float level)
    {
        _gauge->SetFillAmount(level);
        _bar->SetFillAmount(level);
    }

    Ref<RecyclingList> _list;
    Ref<GalleryRow> _row;
    Ref<Label> _status;
    Ref<CanvasGroup> _group;
    Ref<Image> _gauge;
    Ref<Image> _bar;
    Ref<Slider> _slider;
    Ref<Button> _jump;
    Ref<Toggle> _opaque;
    Ref<DropDown> _district;
    Ref<InputField> _message;
    DisposableGroup _subscriptions;
};
DESCRIBE_TYPE(GalleryWindow, Component, FIELD(_list), FIELD(_row), FIELD(_status), FIELD(_group), FIELD(_gauge),
              FIELD(_bar), FIELD(_slider), FIELD(_jump), FIELD(_opaque), FIELD(_district), FIELD(_message));
}
}
