/*
 * Turns hand-written JSON files into assets, templates and scenes. Parse can load a file and its
 * templates ahead; a Reader then works in passes over shared lists. Build makes the objects and
 * blank components, laying each file over its template, and only notes settings and fields. Finish
 * applies the settings, fills the fields and runs the hooks, in that order, because a reference
 * finds its target by name and needs every object to exist. Errors in the JSON gain the file's
 * name on the way out, so one in a template reads as a chain from the outer file inwards.
 */
#include "Engine/Scene/AssetFile.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/AssetStore.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Scene/Palette.h"

#include <deque>
#include <unordered_set>

namespace Engine::AssetFile
{
namespace
{
/// The members of an object that are not its components, children or template.
struct ObjectSettings
{
    RECORD(ObjectSettings)

    std::string Name;
    std::string Tag;
    // Unset means as the parent has it, see ApplySettings; only an optional can tell this from a
    // value that was written.
    std::optional<std::string> Layer;
    std::optional<bool> Static;
    bool Active = true;
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale = Vector3::One;
};
DESCRIBE(ObjectSettings, FIELD(Name), FIELD(Tag), FIELD(Layer), FIELD(Static), FIELD(Active), FIELD(Position),
         FIELD(Rotation), FIELD(Scale));

/// One use of a file. A template that is laid into another file twice is two sources with one document.
struct Source
{
    std::string Address;
    // Points into the reader's documents, so a document must stay where it is while others are
    // added.
    const Json* Document = nullptr;
    /// What "#" names; null in scenes and settings.
    SceneObject* Root = nullptr;
};

/// Turns errors in `source` into errors that name it.
template <class Work>
void Within(const Source& source, Work work)
{
    // An AssetError passes through untouched, as it already names its file. OnBehalfOf turns it
    // back into an error at a place in the JSON, which the next Within outwards then names too.
    try
    {
        work();
    }
    catch (const JsonError& error)
    {
        throw AssetError("assets/" + source.Address + std::string(Extension) + ", " + error.what());
    }
}

/// Turns the error of another file into an error at the place that names that file.
template <class Work>
auto OnBehalfOf(const Json& mention, Work work)
{
    try
    {
        return work();
    }
    catch (const AssetError& error)
    {
        throw mention.Error(error.what());
    }
}

std::span<const Json> ItemsOf(const Json& object, std::string_view name)
{
    const Json* list = object.Find(name);
    return list ? list->Items() : std::span<const Json>();
}

const ObjectType& TypeNamedBy(const Json& json, const RecordDesc& family)
{
    const Json* name = json.Find("Type");
    if (!name)
        throw json.Unexpected("an object with a \"Type\"");
    // A type without `Create` cannot be made and is refused like an unknown name. The walk up the
    // bases accepts indirect descendants of the family as well.
    if (const ObjectType* type = ObjectType::Named(name->AsText()); type && type->Create)
        for (const RecordDesc* desc = &type->Desc; desc; desc = desc->Base)
            if (desc == &family)
                return *type;
    throw name->Unexpected("the name of a class derived from " + std::string(family.Name));
}

Json ParseFile(const std::string& address)
{
    const std::string file = address + std::string(Extension);
    const auto text = AssetStore::IsAddress(address) ? Files::Read(Paths::Asset(file)) : std::nullopt;
    if (!text)
        throw AssetError("there is no file assets/" + file);
    Json document;
    Within({address}, [&] { document = Json::Parse(*text, Json::Syntax::HandWritten); });
    return document;
}

void ParseTemplatesOf(const Json& object, Documents& documents)
{
    // A document is entered before its own templates are looked at, so files that name each other
    // end the recursion here; BuildTemplate reports the circle later.
    if (const Json& address = object["Template"]; address.IsText() && !documents.contains(address.AsText()))
        ParseTemplatesOf(documents.emplace(address.AsText(), ParseFile(address.AsText())).first->second, documents);
    for (const std::string_view list : {"Objects", "Children"})
        for (const Json& child : ItemsOf(object, list))
            ParseTemplatesOf(child, documents);
}

/// `step` is a name, or "@n" for the place among the siblings.
template <class Siblings>
SceneObject* FindAmong(const Siblings& siblings, std::string_view step)
{
    if (step.starts_with('@'))
    {
        // Places count from 0, so "@2" is the third sibling. An unreadable number becomes -1,
        // which as a size_t is larger than any list, and gives null.
        const size_t place = Text::ParseInt(step.substr(1)).value_or(-1);
        return place < siblings.size() ? &*siblings[place] : nullptr;
    }
    const auto named = std::ranges::find(siblings, step, [](const auto& each) -> auto& { return each->Name(); });
    return named != siblings.end() ? &**named : nullptr;
}

/// Null if a step leads nowhere.
SceneObject* Walk(SceneObject* object, std::string_view path)
{
    while (object && !path.empty())
    {
        const std::string_view step = path.substr(0, path.find('/'));
        path.remove_prefix(std::min(path.size(), step.size() + 1));
        if (step != ".")
            object = step == ".." ? object->Parent() : FindAmong(object->Children(), step);
    }
    return object;
}

/// `choice` is "Type" or "Type[n]".
Object* Choose(const SceneObject& object, std::string_view choice)
{
    const ObjectType* type = ObjectType::Named(Text::TakeUntil(choice, "["));
    // For "Hinge[1]" the type is Hinge and one match is skipped, so the second is chosen. Without
    // a bracket the first is. An unreadable number gives -1, which counts down and never meets 0.
    int toSkip = choice.empty() ? 0 : Text::ParseInt(Text::TakeUntil(choice, "]")).value_or(-1);
    return object.FindHere([&](Component& component) { return type && component.GetType() == type && toSkip-- == 0; });
}

/// Reads one file: first all objects and blank components, then their fields, then their hooks.
class Reader
{
public:
    Reader(AssetParts& parts, Documents parsed) : _parts(parts), _documents(std::move(parsed)) {}

    void ReadAsset(const std::string& address)
    {
        Source& source = Open(address);
        Within(source, [&] {
            if (source.Document->Find("Type"))
            {
                _parts.Main = &NewAsset(*source.Document);
                _fillings.push_back({_parts.Main, source.Document, &source, nullptr});
                return;
            }
            // For "props/Crate" the root is called Crate, unless the file gives a Name; an address
            // without a slash is used whole, since npos + 1 is 0.
            source.Root = &NewRoot(address.substr(address.rfind('/') + 1));
            _parts.Main = source.Root;
            Build(*source.Document, source, *source.Root);
        });
        Finish(source);
    }

    void ReadScene(const std::string& address)
    {
        const Source& source = Open(address);
        Within(source, [&] {
            if (!source.Document->Find("Objects") || source.Document->Members().size() != 1)
                throw source.Document->Error("expected a scene, whose one member is \"Objects\"");
            for (const Json& root : ItemsOf(*source.Document, "Objects"))
                Build(root, source, NewRoot({}));
        });
        Finish(source);
    }

private:
    /// The fields that one JSON object gives to a component or asset.
    struct Filling
    {
        Object* Target;
        const Json* Fields;
        const Source* From;
        /// What "." names.
        SceneObject* Holder;
    };

    Source& Open(const std::string& address)
    {
        // Each use gets its own entry, while the document is parsed once. Fillings keep pointers
        // to these entries, which a deque does not move when it grows at the end.
        Source& source = _sources.emplace_back(Source{address});
        auto document = _documents.find(address);
        if (document == _documents.end())
            document = _documents.emplace(address, ParseFile(address)).first;
        source.Document = &document->second;
        return source;
    }

    SceneObject& NewRoot(std::string name) { return *_parts.Roots.emplace_back(SceneTree::NewRoot(std::move(name))); }

    Object& NewAsset(const Json& json)
    {
        Object& asset = *_parts.Assets.emplace_back(TypeNamedBy(json, Asset::Desc).Create());
        _made.push_back(&asset);
        return asset;
    }

    /// All uses of a template share it, unless it names objects, which differ from use to use.
    Object& AssetInPlace(const Json& json, const Filling& owner)
    {
        // The place of the JSON node in memory is the key: two uses of a template read the same
        // document and so meet at the same node.
        if (const auto shared = _sharedAssets.find(&json); shared != _sharedAssets.end())
            return *shared->second;
        Object& asset = NewAsset(json);
        // Filling resolves the references inside, and Follow counts those that start with "." or
        // "#". A changed count means the asset belongs to this use alone; an asset nested in it
        // raises the count for the outer one too.
        const int namedBefore = _namedObjects;
        Fill({&asset, &json, owner.From, owner.Holder});
        if (_namedObjects == namedBefore)
            _sharedAssets[&json] = &asset;
        return asset;
    }

    /// Lays `json` over what `object` already has from templates.
    void Build(const Json& json, const Source& source, SceneObject& object)
    {
        if (const Json* address = json.Find("Template"))
            OnBehalfOf(*address, [&] { BuildTemplate(address->AsText(), object); });
        ReadSettings(json, object);
        BuildComponents(json, source, object);

        // Only children from the template can be matched. Without this count, two new children of
        // one name in the same file would merge into one.
        const size_t inherited = object.Children().size();
        for (const Json& child : ItemsOf(json, "Children"))
        {
            const auto candidates = object.Children().first(inherited);
            const auto same = std::find_if(candidates.begin(), candidates.end(), [&](const SceneObject* candidate) {
                // Names are compared in the settings, because the children themselves are named
                // only in Finish.
                return child["Name"] == Json(_settings[candidate].Name);
            });
            Build(child, source, same != candidates.end() ? **same : SceneTree::NewChild({}, object));
        }
    }

    void BuildTemplate(const std::string& address, SceneObject& object)
    {
        // Holds the templates being built at this moment, not all that were used: the erase below
        // lets siblings use the same one again.
        if (!_openTemplates.insert(address).second)
            throw AssetError("the template " + address + " contains itself");
        Source& source = Open(address);
        // Within the template's file "#" names the object it is laid on, not the outermost root.
        source.Root = &object;
        Within(source, [&] { Build(*source.Document, source, object); });
        _openTemplates.erase(address);
    }

    void ReadSettings(const Json& json, const SceneObject& object)
    {
        ObjectSettings& settings = _settings[&object];
        // Only members that are present are written, so a file that gives just a Position keeps
        // the Tag from its template.
        for (const Json& member : json.Members())
            if (member.Name() != "Template" && member.Name() != "Components" && member.Name() != "Children")
                Records::ReadField(member, ObjectSettings::Desc, &settings, {.IsStrict = true});
        if (json["Layer"].IsText() && !Layers::Find(*settings.Layer))
            throw json["Layer"].Unexpected("a layer of settings/Layers");
    }

    void BuildComponents(const Json& json, const Source& source, SceneObject& object)
    {
        std::vector<Component*> inherited;
        for (const auto& component : object.Components())
            inherited.push_back(component.get());

        for (const Json& fields : ItemsOf(json, "Components"))
        {
            const ObjectType& type = TypeNamedBy(fields, Component::Desc);
            // Taking an inherited component clears its entry, so each is matched once. If the
            // template has two components of a type and the file lists three, the first two are
            // laid over them and the third is new.
            const auto same = std::find_if(inherited.begin(), inherited.end(), [&](const Component* component) {
                return component && component->GetType() == &type;
            });
            Object* target = same != inherited.end() ? std::exchange(*same, nullptr) : &NewComponent(type, object);
            _fillings.push_back({target, &fields, &source, &object});
        }
    }

    Component& NewComponent(const ObjectType& type, SceneObject& object)
    {
        Component& component = object.Attach(std::unique_ptr<Component>(static_cast<Component*>(type.Create())));
        _made.push_back(&component);
        return component;
    }

    void Finish(const Source& source)
    {
        for (const SceneTree::Detached& root : _parts.Roots)
            ApplySettings(*root);
        // Templates noted their fillings first, so the fields of the outer file overwrite theirs.
        // Assets written in place are made and filled inside this loop, straight through Fill, and
        // leave `_fillings` as it is.
        for (const Filling& filling : _fillings)
            Fill(filling);
        // Runs in the order of making, so components come before the assets written in their
        // fields.
        for (Object* object : _made)
            RunHook(*object, source);
    }

    void ApplySettings(SceneObject& object)
    {
        const ObjectSettings& settings = _settings[&object];
        const SceneObject* parent = object.Parent();
        if (!settings.Name.empty())
            object.SetName(settings.Name);
        object.SetTag(settings.Tag);
        // The parent has its final layer by now, because children are visited after it.
        object.SetLayer(settings.Layer ? Layers::Named(*settings.Layer) : parent ? parent->Layer() : 0);
        object.SetStatic(settings.Static.value_or(parent && parent->IsStatic()));
        object.SetActive(settings.Active);
        object.GetTransform().SetLocalPose(settings.Position, settings.Rotation);
        object.GetTransform().SetLocalScale(settings.Scale);
        for (SceneObject* child : object.Children())
            ApplySettings(*child);
    }

    void Fill(const Filling& filling)
    {
        const ObjectType& type = *filling.Target->GetType();
        const auto resolve = [&](const Json& reference, const ValueType& field) {
            return Resolve(reference, field, filling);
        };
        const Records::ReadRules rules{.IsStrict = true, .References = resolve, .ColorNames = Palette::Named};
        Within(*filling.From, [&] {
            for (const Json& member : filling.Fields->Members())
                if (member.Name() != "Type")
                    Records::ReadField(member, type.Desc, type.FieldsOf(*filling.Target), rules);
        });
    }

    static void RunHook(Object& object, const Source& source)
    {
        const ObjectType& type = *object.GetType();
        try
        {
            if (type.Desc.OnLoaded)
                type.Desc.OnLoaded(type.FieldsOf(object));
        }
        catch (const std::exception& error)
        {
            // The file named is the one being read, even if a template brought the object.
            throw AssetError("assets/" + source.Address + std::string(Extension) + ", in a " + type.Desc.Name + ": " +
                             error.what());
        }
    }

    Object* Resolve(const Json& reference, const ValueType& field, const Filling& filling)
    {
        Object* target = reference.IsObject()
                             ? &AssetInPlace(reference, filling)
                             : OnBehalfOf(reference, [&] { return Follow(reference.AsText(), filling); });
        if (!target)
            throw reference.Error("the reference " + reference.ToText() + " leads to nothing");
        if (Object* fitting = Fit(*target, field))
            return fitting;
        throw reference.Unexpected("a reference to a " + ObjectType::NameOf(*field.Target));
    }

    Object* Follow(const std::string& text, const Filling& filling)
    {
        // A path into another file is not counted, because it does not depend on where the
        // reference stands.
        _namedObjects += text.starts_with('.') || text.starts_with('#');
        // "../Door:Hinge[1]" splits into the path "../Door" and the choice "Hinge[1]".
        const size_t colon = text.find(':');
        Object* target = FollowPath(text.substr(0, colon), filling);
        if (colon == text.npos)
            return target;
        const auto* object = dynamic_cast<SceneObject*>(target);
        return object ? Choose(*object, std::string_view(text).substr(colon + 1)) : nullptr;
    }

    Object* FollowPath(const std::string& path, const Filling& filling) const
    {
        if (path.starts_with('.'))
            return Walk(filling.Holder, path);
        // "#Door" starts at this file's root, "props/Crate#Lid" at the root of another asset, and
        // "props/Crate" is that asset itself.
        const size_t hash = path.find('#');
        if (hash == 0)
            return filling.From->Root ? Walk(filling.From->Root, path.substr(1)) : WalkFromRoots(path.substr(1));
        Object& asset = AssetStore::Get().Require(path.substr(0, hash));
        return hash == path.npos ? &asset : Walk(dynamic_cast<SceneObject*>(&asset), path.substr(hash + 1));
    }

    SceneObject* WalkFromRoots(const std::string& path) const
    {
        const size_t slash = path.find('/');
        // A scene has no single root, so the first step picks one: "House/Door" looks for House
        // among the roots, then for Door below it.
        SceneObject* root = FindAmong(_parts.Roots, std::string_view(path).substr(0, slash));
        return slash == path.npos ? root : Walk(root, std::string_view(path).substr(slash + 1));
    }

    AssetParts& _parts;
    Documents _documents;
    std::deque<Source> _sources;
    std::unordered_set<std::string> _openTemplates;
    std::unordered_map<const SceneObject*, ObjectSettings> _settings;
    std::vector<Filling> _fillings;
    std::vector<Object*> _made;
    std::unordered_map<const Json*, Object*> _sharedAssets;
    /// Counts the references to objects of this file's own tree.
    int _namedObjects = 0;
};
}

Documents Parse(const std::string& address)
{
    Documents documents;
    try
    {
        // Wrapping the address as a template sends the file itself down the same path as its
        // templates.
        ParseTemplatesOf(Json::Object({{"Template", address}}), documents);
        return documents;
    }
    catch (const std::runtime_error&)
    {
        return documents; // the reader parses what is missing, and tells the error
    }
}

void ReadAsset(const std::string& address, AssetParts& parts, Documents parsed)
{
    Reader(parts, std::move(parsed)).ReadAsset(address);
}

void ReadScene(const std::string& address, AssetParts& parts, Documents parsed)
{
    Reader(parts, std::move(parsed)).ReadScene(address);
}

Object* Fit(Object& object, const ValueType& reference)
{
    // The object itself is tried before its components, and among these the first that fits is
    // taken. A component that does not fit gives null; its neighbours are not tried.
    if (reference.Cast(&object))
        return &object;
    const auto* sceneObject = dynamic_cast<SceneObject*>(&object);
    return sceneObject
               ? sceneObject->FindHere([&](Component& component) { return reference.Cast(&component) != nullptr; })
               : nullptr;
}
}
