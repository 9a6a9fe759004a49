/*
 * Splits a name into parts and walks the loaded scenes for active objects that fit them in order.
 * The constructor refuses empty parts, so the search can count on at least one part to compare. On
 * the way down, the walk carries the number of leading parts that ancestors have already matched.
 */
#include "Workshop/Script/ObjectName.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
namespace
{
constexpr char Quote = '\'';

// The star tries each length from nothing upwards and leaves the rest to recursion: `*hello` fits
// `Oh hello` once three characters are skipped.
bool Fits(std::string_view text, std::string_view pattern)
{
    const size_t star = pattern.find('*');
    if (star == pattern.npos)
        return text == pattern;
    if (!text.starts_with(pattern.substr(0, star)))
        return false;
    for (size_t next = star; next <= text.size(); ++next)
        if (Fits(text.substr(next), pattern.substr(star + 1)))
            return true;
    return false;
}
}

ObjectName::ObjectName(std::string text) : _text(std::move(text))
{
    const size_t quote = _text.find(Quote);
    _endsInLabel = quote != _text.npos;
    _parts = Text::Split(_text.substr(0, quote), '/');
    // `Shop/'Buy now'` is cut at the quote into `Shop` and an empty part, which the label's text
    // replaces. For a lone quote the length is max(1, 2) - 0 - 2 = 0, so the part stays empty and
    // is refused below.
    if (_endsInLabel && _parts.back().empty() && _text.ends_with(Quote))
        _parts.back() = _text.substr(quote + 1, std::max(_text.size(), quote + 2) - quote - 2);
    else if (_endsInLabel)
        _parts.emplace_back();
    if (std::ranges::count(_parts, "") > 0)
        throw std::invalid_argument(Format("expected a name like Shop/Buy or Shop/'Buy now', got \"{0}\"", _text));
}

std::vector<SceneObject*> ObjectName::FindAll() const
{
    std::vector<SceneObject*> found;
    for (const Ref<Scene>& scene : Scene::Loaded())
        for (SceneObject* root : scene->Roots())
            Collect(*root, 0, found);
    return found;
}

bool ObjectName::FitsPart(const SceneObject& object, size_t index) const
{
    const std::string& part = _parts[index];
    if (_endsInLabel && index + 1 == _parts.size())
    {
        const Label* label = object.Find<Label>();
        return label && label->IsRunning() && Fits(Text::ToLower(label->ShownText()), Text::ToLower(part));
    }
    return Fits(object.Name(), part) || std::ranges::any_of(object.Components(), [&](const auto& component) {
               return component->GetType() && Fits(component->GetType()->Desc.Name, part);
           });
}

void ObjectName::Collect(SceneObject& object, size_t fittedAbove, std::vector<SceneObject*>& found) const
{
    if (!object.IsActiveInScene())
        return;
    // The last part is never counted as fitted, so further matches below a match are found too.
    const size_t last = _parts.size() - 1;
    const size_t fitted = fittedAbove + (fittedAbove < last && FitsPart(object, fittedAbove));
    // A label may be on the very object that is named before it.
    if ((_endsInLabel ? fitted : fittedAbove) == last && FitsPart(object, last))
        found.push_back(&object);
    for (SceneObject* child : object.Children())
        Collect(*child, fitted, found);
}
}
