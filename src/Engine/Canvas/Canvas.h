#pragma once

#include "Engine/Canvas/UiRect.h"
#include "Engine/Rendering/CullingGrid.h"

namespace Engine
{
enum class CanvasSpace
{
    Screen, ///< over the picture; world coordinates are screen pixels, so its parents must stay at the origin
    World,  ///< an object in the scene like any other; it takes no pointer
};
DESCRIBE_ENUM(CanvasSpace, Screen, World)

/// Shows the graphics below it, parents before children. Switching the component off hides them, and takes them from
/// the pointer, while their objects stay active.
class Canvas final : public UiElement, private Culled
{
    OBJECT_TYPE(Canvas)

    /// The running canvases, in the order they were enabled.
    static std::span<Canvas* const> Running();
    /// The roots in the world that the main camera may see; all of them while there is none.
    static std::vector<const Canvas*> SeenInWorld();
    /// The topmost canvas at or above `object`, or null.
    static Canvas* RootOf(const SceneObject& object);
    /// Whether a canvas at or above `object` is switched off.
    static bool Hides(const SceneObject& object);

    /// Where the canvas is shown. Only the root's own space counts.
    CanvasSpace Space() const { return _space; }
    bool IsRoot() const { return RootOf(GetSceneObject()) == this; }

    /// A canvas with a higher order is drawn over one with a lower.
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }
    /// Whether a canvas inside another is drawn by its own order, clear of the masks around it, instead of in place.
    bool HasOwnSorting() const { return _ownSorting; }
    void SetOwnSorting(bool ownSorting) { _ownSorting = ownSorting; }

    /// Asked of a root canvas. In the world it is 1: lay such a canvas out in pixels and scale its object down.
    float PixelsPerUnit() const;
    /// A root canvas in the world is not drawn from farther away than that.
    void SetMaxDistance(float metres);

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTransformChanged() override;
    bool GetFixedPlace(Bounds& box, float& maxDistance) override;
    /// The radius of the ball around its object that holds the canvas, however that is turned.
    float Reach() const;

    CanvasSpace _space = CanvasSpace::Screen;
    int _sortingOrder = 0;
    bool _ownSorting = false;
    float _maxDistance = Math::Infinity;
};

/// Scales a screen canvas so that a layout made for one resolution serves all.
class CanvasScaler final : public UiElement
{
    OBJECT_TYPE(CanvasScaler)

    void SetReferenceResolution(Vector2 resolution);
    /// 0 keeps the reference's width, 1 its height. None takes the one with which all of the reference fits.
    std::optional<float> Match() const { return _match; }
    void SetMatch(std::optional<float> match);

    float ScaleFor(Vector2 screenSize) const;

private:
    Vector2 _referenceResolution{1920, 1080};
    std::optional<float> _match;
};

/// Fades or locks everything below it. Groups inside groups multiply.
class CanvasGroup final : public UiElement
{
    OBJECT_TYPE(CanvasGroup)

    /// False if a group at or above `object` is not interactable.
    static bool AllowsInteraction(const SceneObject& object);

    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = Math::Clamp01(alpha); }
    /// Otherwise nothing below reacts to the pointer, though it still shields what lies behind.
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable) { _interactable = interactable; }
    /// Otherwise the pointer passes through.
    bool BlocksPointer() const { return _blocksPointer; }
    void SetBlocksPointer(bool blocks) { _blocksPointer = blocks; }

private:
    float _alpha = 1;
    bool _interactable = true;
    bool _blocksPointer = true;
};

/// Lets the pointer reach the canvas on its object, and the canvases inside that have no hit tester of their own.
class HitTester : public UiElement
{
    OBJECT_TYPE(HitTester)

    /// Among hits on several canvases the highest wins, and then the one drawn on top.
    virtual int Priority(int sortingOrder) const { return sortingOrder; }
};

/// Cuts what is below it to its rectangle, for the eye and for the pointer.
class Mask final : public UiElement
{
    OBJECT_TYPE(Mask)

    /// Half the shorter side or more gives a circle or a pill.
    float CornerRadius() const { return _cornerRadius; }
    void SetCornerRadius(float radius) { _cornerRadius = radius; }
    /// Over how many units the content fades out towards the left and right, and the upper and lower edges.
    Vector2 Softness() const { return _softness; }
    /// Whether a frame is drawn over its edge, which then need not be smooth. That makes a round mask far cheaper.
    bool IsFramed() const { return _framed; }

private:
    float _cornerRadius = 0;
    Vector2 _softness;
    bool _framed = false;
};

/// Anchors its rectangle to the part of the screen that no notch or rounded corner covers. The parent fills the screen.
class SafeArea final : public UiElement
{
    OBJECT_TYPE(SafeArea)

private:
    void OnEnabled() override;
    void OnFrame() override;
};
}
