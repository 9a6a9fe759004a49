/*
 * Works out what can be seen and pressed on the screen. SeenGraphics reduces the draw order to
 * graphics with a visible point, and FindSeen uses that to filter the objects that a name fits.
 * The questions about shown and gone also weigh the state of windows, while the search for presses
 * probes points with ObstacleAt until one gets through. DescribeScreen turns the same graphics
 * into text for a failure report.
 */
#include "Workshop/Script/Sight.h"

#include "Client/UI/Buttons/PressableButton.h"
#include "Client/UI/Windows/Window.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Drawing/DrawOrder.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/SceneObject.h"

namespace Game::Sight
{
namespace
{
/// Fainter than this is not seen.
constexpr float LeastAlpha = 0.01f;

/// The middle first; the others for what is cut or covered in part.
std::vector<Vector2> PointsIn(const Rect& area)
{
    // Shares of the full size, measured from the centre: in an area 100 wide, the outer points lie
    // 40 to either side, 10 inside the edges. Three by three gives nine points.
    constexpr float Shares[] = {0, -0.4f, 0.4f};
    std::vector<Vector2> points;
    for (const float x : Shares)
        for (const float y : Shares)
            points.push_back(area.Center() + Vector2{x * area.Width, y * area.Height});
    return points;
}

bool IsOnScreen(Vector2 point)
{
    return Rect{0, 0, Screen::Size().X, Screen::Size().Y}.Contains(point);
}

bool IsSeen(const DrawOrder::Item& item)
{
    // The area is in the graphic's own coordinates, so each point goes through the pose before it
    // is held against the screen and the clip edges.
    const auto isUncut = [&](Vector2 local) {
        const Vector2 point = item.Pose.TransformPoint(local);
        return IsOnScreen(point) &&
               std::ranges::all_of(item.Clip, [&](const ClipEdge& edge) { return edge.DistanceTo(point) >= 0; });
    };
    // One uncut point is enough to count as seen.
    return item.Alpha >= LeastAlpha && item.Pose.AreaScale() != 0 && std::ranges::any_of(PointsIn(item.Area), isUncut);
}

/// From back to front.
std::vector<const Graphic*> SeenGraphics()
{
    std::vector<const Graphic*> seen;
    const DrawOrder order(CanvasSpace::Screen);
    for (const DrawOrder::Layer& layer : order.Layers())
        for (const DrawOrder::Item& item : layer.Items)
            if (IsSeen(item))
                seen.push_back(item.Graphic);
    return seen;
}

bool IsOfTheScreen(const SceneObject& object)
{
    const Canvas* root = Canvas::RootOf(object);
    return root && root->Space() == CanvasSpace::Screen;
}

/// Also those of windows that are opening or closing.
std::vector<SceneObject*> FindSeen(const ObjectName& name)
{
    std::vector<SceneObject*> objects = name.FindAll();
    // Objects outside the screen's canvases are not tested for visibility: if a name fits only
    // such objects, being active is enough. In a mixed list they stay as well, and only those of
    // the screen need a seen graphic.
    if (std::ranges::none_of(objects, [](const SceneObject* object) { return IsOfTheScreen(*object); }))
        return objects;
    const std::vector<const Graphic*> seen = SeenGraphics();
    std::erase_if(objects, [&](const SceneObject* object) {
        const auto isItsOwn = [&](const Graphic* graphic) { return graphic->GetSceneObject().IsBelow(*object); };
        return IsOfTheScreen(*object) && std::ranges::none_of(seen, isItsOwn);
    });
    return objects;
}

bool IsWindowOnItsWay(const SceneObject* object)
{
    const Window* window = object->Find<Window>();
    return window &&
           (window->State().Value() == WindowState::Showing || window->State().Value() == WindowState::Closing);
}

/// The nearest object at or above this one that takes presses, or null.
const SceneObject* ControlOf(const SceneObject* object)
{
    while (object && !object->Find<IPressHandler>() && !object->Find<PressableButton>())
        object = object->Parent();
    return object;
}

// Empty if a press at this point gets to the target, or else the rest of a sentence that begins
// with the target's name. The checks go from the hit itself to the group around it and then to the
// control that would receive it.
std::string ObstacleAt(Vector2 point, const SceneObject& target)
{
    const Graphic* hit = IsOnScreen(point) ? Pointer::HitTest(point) : nullptr;
    if (!hit)
        return "takes no press";
    // A button's caption stands for the button.
    const SceneObject* control = ControlOf(&target);
    const SceneObject& reached = hit->GetSceneObject();
    // A hit counts if it lies below the target or belongs to the same control. So a caption can be
    // named although the press lands on its button's background.
    if (!reached.IsBelow(target) && !(control && ControlOf(&reached) == control))
        return "is covered by " + reached.Path();
    if (!CanvasGroup::AllowsInteraction(reached))
        return "is in a window or group that takes no input";
    const SceneObject* receiver = ControlOf(&reached);
    const Control* state = receiver ? receiver->Find<Control>() : nullptr;
    // A receiver without a Control has no state that could switch it off, so it passes.
    return state && !(state->IsRunning() && state->IsInteractable()) ? "is switched off" : "";
}

std::string NameOf(const SceneObject& control)
{
    return (control.Parent() ? control.Parent()->Name() + "/" : "") + control.Name();
}

void AddOnce(std::vector<std::string>& list, std::string entry)
{
    if (std::ranges::count(list, entry) == 0)
        list.push_back(std::move(entry));
}

std::string Line(const char* title, const std::vector<std::string>& entries)
{
    return Format("  {0}: {1}", title, entries.empty() ? "none" : Text::Join(entries, ", "));
}
}

bool IsShown(const ObjectName& name)
{
    // For an empty list `all_of` is true, so a name that finds nothing is not shown. Otherwise one
    // object that is no window on its way is enough.
    return !std::ranges::all_of(FindSeen(name), IsWindowOnItsWay);
}

// Not the opposite of IsShown: a window that is closing is neither shown nor gone. The second
// search is unfiltered, because a window on its way may have no seen graphic at that moment.
bool IsGone(const ObjectName& name)
{
    return FindSeen(name).empty() && std::ranges::none_of(name.FindAll(), IsWindowOnItsWay);
}

// Tries the points of each object in turn and returns the first that takes a press. If none does,
// it reports the first obstacle met, which comes from the middle of the first object probed.
// Objects outside the screen offer no points.
Reach FindReach(const ObjectName& name)
{
    std::string firstObstacle;
    for (const SceneObject* object : FindSeen(name))
    {
        const UiRect* rect = IsOfTheScreen(*object) ? object->Find<UiRect>() : nullptr;
        for (const Vector2 point : rect ? PointsIn(rect->WorldRect()) : std::vector<Vector2>())
        {
            const std::string obstacle = ObstacleAt(point, *object);
            if (obstacle.empty())
                return {point};
            if (firstObstacle.empty())
                firstObstacle = obstacle;
        }
    }
    return {.Obstacle = name.ToText() + " " + (firstObstacle.empty() ? "is not on the screen" : firstObstacle)};
}

std::vector<Pressable> FindPressables()
{
    std::vector<Pressable> found;
    std::vector<const SceneObject*> seen;
    for (const Graphic* graphic : SeenGraphics())
    {
        const SceneObject* control = ControlOf(&graphic->GetSceneObject());
        const UiRect* rect = control ? control->Find<UiRect>() : nullptr;
        // A control often has several graphics, such as a background and a caption, but is probed
        // and listed once. It is noted before the probe, so one that cannot be reached is not
        // tried again.
        if (!rect || std::ranges::count(seen, control) > 0)
            continue;
        seen.push_back(control);
        const std::vector<Vector2> points = PointsIn(rect->WorldRect());
        // Points are made with the middle first, so the middle is preferred whenever it can be
        // pressed.
        const auto reached =
            std::ranges::find_if(points, [&](Vector2 point) { return ObstacleAt(point, *control).empty(); });
        if (reached != points.end())
            found.push_back({NameOf(*control), *reached});
    }
    return found;
}

std::string DescribeScreen()
{
    std::vector<std::string> windows, controls, texts;
    for (const Graphic* graphic : SeenGraphics())
    {
        const SceneObject& object = graphic->GetSceneObject();
        if (const Window* window = object.FindAbove<Window>())
            AddOnce(windows, Format("{0} ({1})", window->WindowName(), EnumText(window->State().Value())));
        if (const SceneObject* control = ControlOf(&object))
            AddOnce(controls, NameOf(*control));
        // Written in the form that ObjectName reads, so that a step can name the text as reported.
        // A line break becomes a star, which fits any characters and keeps the entry on one line:
        // `Try`, a break and `again` give `'Try*again'`.
        if (const auto* label = dynamic_cast<const Label*>(graphic); label && !Text::IsBlank(label->GetText()))
            AddOnce(texts, Format("{0}/'{1}'", object.Name(), Text::Replace(label->ShownText(), "\n", "*")));
    }
    return Line("windows", windows) + "\n" + Line("controls", controls) + "\n" + Line("texts", texts);
}
}
