#pragma once

#include "Engine/Canvas/CanvasMesh.h"
#include "Engine/Canvas/UiRect.h"

namespace Engine
{
struct GraphicCache;

/// Something that a canvas draws; an object has at most one. Derive from it to build a mesh of your own.
class Graphic : public UiElement
{
    RECORD(Graphic)

    /// What a mesh is built for. A change of either builds it again.
    struct Surface
    {
        /// The local rectangle, its size rounded to whole pixels. Its lower left corner is drawn on the corner of a
        /// pixel.
        Rect Area;
        float PixelsPerUnit = 1;

        bool operator==(const Surface&) const = default;
    };

    Graphic();
    ~Graphic() override;

    Color GetColor() const { return _color; }
    void SetColor(Color color) { Change(_color, color); }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }
    /// Multiplies all that is drawn; controls show hover and press with it.
    Color Shade() const { return _shade; }
    void SetShade(Color shade) { _shade = shade; }

    /// Whether the pointer stops at its rectangle, also where that is transparent.
    bool IsTouchTarget() const { return _touchTarget; }
    void SetTouchTarget(bool isTarget) { _touchTarget = isTarget; }

    /// What it needs when a layout or a fitter leaves the size to it.
    virtual float ContentWidth() const { return 0; }
    virtual float ContentHeight(float /*width*/) const { return 0; }

    /// Has the mesh built again before the next picture.
    void Invalidate() { _isMeshStale = true; }

protected:
    /// Fills the empty `mesh`. It must not change the scene.
    virtual void BuildMesh(CanvasMesh& mesh, const Surface& surface) = 0;

    /// Sets a field that the mesh depends on.
    template <class T>
    void Change(T& field, const T& value)
    {
        if (field == value)
            return;
        field = value;
        Invalidate();
    }

private:
    friend class CanvasBatcher;

    Color _color;
    bool _touchTarget = true;

    Color _shade;
    bool _isMeshStale = true;
    std::unique_ptr<GraphicCache> _cache;
};
}
