#pragma once

#include "Engine/Geometry/HeightField.h"
#include "Engine/Physics/Simulation/Bullet.h"

#include <memory>

namespace Engine::Simulation
{
/// The kind of shape that the library takes as plain triangles. It casts its "custom" kind to a class of its own.
constexpr int HeightShapeType = FAST_CONCAVE_MESH_PROXYTYPE;

/// A height field as triangles. It needs no search tree and reads the heights as they are at the moment, so it fills
/// the whole box in which they may lie.
class HeightShape final : public btConcaveShape
{
public:
    explicit HeightShape(std::shared_ptr<const HeightField> field);

    /// The triangles that a box may meet on its way; some more than once.
    void VisitAlong(btTriangleCallback& visitor, const Extent& start, const btVector3& motion) const;

    void processAllTriangles(btTriangleCallback* visitor, const btVector3& min, const btVector3& max) const override;
    void getAabb(const btTransform& placement, btVector3& min, btVector3& max) const override;
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override { return _scaling; }
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
    const char* getName() const override { return "Heights"; }

private:
    std::shared_ptr<const HeightField> _field;
    btVector3 _scaling{1, 1, 1};
};
}
