#pragma once

#include "Runtime/Game.h"

#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class SceneObject;
}

namespace Game
{
/// How a step names objects: `Buy`, `ShopWindow/Buy`, `'Try again'`, `Chat/'*hello'`.
///
/// Each part is an object's name or the type of one of its components, and lies anywhere below the part before it. The
/// last may be the whole text of a label, in single quotes, in capitals or not. A star stands for any letters.
class ObjectName
{
public:
    /// Throws `std::invalid_argument` for an empty part or a quote that is not closed.
    explicit ObjectName(std::string text);

    const std::string& ToText() const { return _text; }
    /// The active objects that it fits, scene by scene and parents first.
    std::vector<SceneObject*> FindAll() const;

private:
    bool FitsPart(const SceneObject& object, size_t index) const;
    void Collect(SceneObject& object, size_t fittedAbove, std::vector<SceneObject*>& found) const;

    std::string _text;
    std::vector<std::string> _parts;
    bool _endsInLabel = false;
};
}
