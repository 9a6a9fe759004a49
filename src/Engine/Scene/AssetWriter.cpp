/*
 * Turns objects into file contents in memory, which only `SaveTo` puts on disk. A `Document`
 * builds one text file: `Tree` walks the scene objects, `Fields` writes what differs from a new
 * object, and each reference comes back through `Reference` as a path or an address. An asset
 * without an address makes the writer produce a further file while the first is half built; the
 * shared `_addresses` keep it from being written twice. Refusals travel as `std::invalid_argument`
 * until `Tree` or `WriteAsset` adds the place and throws `AssetError`.
 */
#include "Engine/Scene/AssetWriter.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Records.h"
#include "Engine/Scene/AssetStore.h"
#include "Engine/Scene/Layers.h"

#include <fstream>

namespace Engine
{
namespace
{
using Encoder = std::function<std::optional<std::string>(const Asset&)>;

std::map<std::string, Encoder>& Formats()
{
    // Local to the function, so that `FileFormat` constants in other .cpp files can register
    // during static initialisation in whatever order it runs.
    static std::map<std::string, Encoder> formats;
    return formats;
}

/// One object or list of objects on each line, so that the line of an error says something and the file stays small.
void AppendLines(const Json& json, std::string& text)
{
    const bool isList = json.IsList();
    if (!isList && !json.Find("Children") && !json.Find("Objects"))
    {
        text += json.ToText();
        return;
    }
    // Only lists and objects with "Children" or "Objects" are opened up. Two objects A and B in a
    // scene give {"Objects":[ on the first line, then A and a comma on the second, then B and ]}
    // on the third.
    text += isList ? '[' : '{';
    const char* separator = "";
    for (const Json& part : isList ? json.Items() : json.Members())
    {
        // The exchange gives nothing for the first part and a comma for each later one.
        text += std::exchange(separator, ",");
        text += isList ? "\n" : Json(part.Name()).ToText() + ":";
        // Other members, such as "Components", stay on the line of their object however long they
        // are.
        if (isList || part.Name() == "Children" || part.Name() == "Objects")
            AppendLines(part, text);
        else
            text += part.ToText();
    }
    text += isList ? ']' : '}';
}

/// The object's name if that finds it among its siblings, else its place.
std::string StepTo(const SceneObject& object, std::span<SceneObject* const> siblings)
{
    const std::string& name = object.Name();
    // These characters have a meaning in a path: "/" parts the steps, ":" starts the choice of a
    // component, "#" stands for the root, "@" for an index and "." for the holder.
    const bool isPlain = !name.empty() && name.find_first_of("/:#") == name.npos && name[0] != '.' && name[0] != '@';
    // The search stops at the first sibling of that name. Of the siblings A, B, B the first B is
    // written "B" and the second "@2". The object must be among `siblings`, or there may be
    // nothing to dereference.
    if (isPlain && *std::ranges::find(siblings, name, &SceneObject::Name) == &object)
        return name;
    return "@" + std::to_string(std::ranges::find(siblings, &object) - siblings.begin());
}

std::string Joined(const std::string& path, const std::string& step)
{
    // "#" and "Door" give "#Door"; "#Door" and "Lock" give "#Door/Lock".
    return path.ends_with('#') ? path + step : path + "/" + step;
}
}

/// Writes one text file.
class AssetWriter::Document
{
public:
    /// `roots` are those of a scene, `templateRoot` that of a template; settings have neither.
    Document(AssetWriter& writer, std::string address, std::span<SceneObject* const> roots = {},
             const SceneObject* templateRoot = nullptr)
        : _writer(writer), _address(std::move(address)), _roots(roots), _templateRoot(templateRoot)
    {
    }

    void Finish(const Json& content)
    {
        std::string text;
        AppendLines(content, text);
        _writer._files[_address + std::string(AssetFile::Extension)] = text + "\n";
    }

    Json Tree(const SceneObject& object, const SceneObject* parent = nullptr)
    {
        try
        {
            Json json = Settings(object, parent);
            Json components = Json::List();
            for (const auto& component : object.Components())
                if (component->GetType())
                    components.Add(Fields(*component, &object));
            if (!components.Items().empty())
                json.Add("Components", std::move(components));
            Json children = Json::List();
            for (const SceneObject* child : object.Children())
                children.Add(Tree(*child, &object));
            if (!children.Items().empty())
                json.Add("Children", std::move(children));
            return json;
        }
        catch (const std::invalid_argument& refusal)
        {
            // Caught at the innermost object, so the message names the one that holds the refused
            // value rather than the root.
            throw AssetError("cannot write " + object.Path() + " to " + _address + ": " + refusal.what());
        }
    }

    /// Those that differ from a new object's. Throws `std::invalid_argument`.
    Json Fields(const Object& object, const SceneObject* holder)
    {
        const ObjectType* type = object.GetType();
        // If the described type is not the object's exact class, the file would name another class
        // and lose what this one adds. Without `Create` there is no blank to compare with.
        if (!type || type->Info != typeid(object) || !type->Create)
            throw std::invalid_argument("a " + ObjectType::NameOf(typeid(object)) + " has no type that files can name");
        // One blank object for each type serves the whole document.
        std::unique_ptr<Object>& blank = _blanks[type];
        if (!blank)
            blank.reset(type->Create());

        Records::WriteRules rules{.EnumsAsText = true, .IsExact = true};
        // This may write another asset's file before the present one is finished.
        rules.References = [&](Object& target, const ValueType& field) { return Reference(target, field, holder); };
        Json json = Json::Object({{"Type", type->Desc.Name}});
        void* record = type->FieldsOf(const_cast<Object&>(object));
        void* defaults = type->FieldsOf(*blank);
        // Goes from the type itself up through its bases. A field that equals the blank's is left
        // out, so changing a default in the code also changes what existing files mean.
        for (const RecordDesc* desc = &type->Desc; desc; desc = desc->Base)
        {
            for (const FieldDesc& field : desc->Fields)
                if (!Records::Equal(*field.Type, field.In(record), field.In(defaults)))
                    json.Add(field.Name(), Records::Write(*field.Type, field.In(record), rules));
            // Both pointers must move to the base together, because `field.In` finds its field
            // from the start of the record that `desc` describes.
            record = desc->Base ? desc->ToBase(record) : nullptr;
            defaults = desc->Base ? desc->ToBase(defaults) : nullptr;
        }
        return json;
    }

private:
    static Json Settings(const SceneObject& object, const SceneObject* parent)
    {
        Json json = Json::Object();
        const auto add = [&]<class T>(std::string_view name, const T& value, const T& unwritten) {
            if (value != unwritten)
                json.Add(name, Records::ToJson(value, {.IsExact = true}));
        };
        const Transform& transform = object.GetTransform();
        add("Name", object.Name(), {});
        add("Tag", object.Tag(), {});
        // A layer is written only where it differs from the parent's, or from 0 for a root. Below
        // a parent on layer 3, a child on 3 writes nothing and a child on 0 writes the name of
        // layer 0.
        if (object.Layer() != (parent ? parent->Layer() : 0))
        {
            if (Layers::NameOf(object.Layer()).empty())
                throw std::invalid_argument("the layer " + std::to_string(object.Layer()) + " has no name");
            json.Add("Layer", Layers::NameOf(object.Layer()));
        }
        // Compared with the parent too, so a movable child of a static parent is written as false.
        add("Static", object.IsStatic(), parent && parent->IsStatic());
        add("Active", object.IsActive(), true);
        add("Position", transform.LocalPosition(), Vector3::Zero);
        add("Rotation", transform.LocalRotation(), {});
        add("Scale", transform.LocalScale(), Vector3::One);
        return json;
    }

    Json Reference(Object& target, const ValueType& field, const SceneObject* holder)
    {
        if (const auto* asset = dynamic_cast<Asset*>(&target))
            return AddressOf(*asset);
        const auto* component = dynamic_cast<Component*>(&target);
        auto* object = component ? &component->GetSceneObject() : dynamic_cast<SceneObject*>(&target);
        if (!object)
            throw std::invalid_argument("it refers to a " + ObjectType::NameOf(typeid(target)));
        const std::string path = PathTo(*object, holder);
        // The bare path is enough if `Fit` picks the same target from it. If a field takes any
        // component and a Door comes before the object's first Light, that Light needs
        // ":Light[0]".
        return AssetFile::Fit(*object, field) == &target ? path : path + ":" + ChoiceOf(*component);
    }

    std::string AddressOf(const Asset& asset)
    {
        // The third such asset of "scenes/Town" becomes "parts/scenes/Town/3", and one that only
        // this asset refers to becomes "parts/parts/scenes/Town/3/1".
        if (!_writer._addresses.contains(&asset) && asset.Address().empty())
            _writer.WriteAsset("parts/" + _address + "/" + std::to_string(++_partCount), asset);
        // An address given by this writer goes before the one the asset was loaded from.
        const auto written = _writer._addresses.find(&asset);
        return written != _writer._addresses.end() ? written->second : asset.Address();
    }

    /// From the holder for what is below it, which keeps the paths inside the copies of a template short.
    std::string PathTo(const SceneObject& object, const SceneObject* holder) const
    {
        // Climbs from the target until it meets the holder or a root, then adds the steps on the
        // way back: a child Wheel of the holder is "./Wheel", something elsewhere in the scene
        // "#Street/Lamp". For an asset's own fields `holder` is null, so no path starts with ".".
        if (&object == holder)
            return ".";
        // Tested before the parent, so the path ends here even if the template's root sits below
        // another object.
        if (&object == _templateRoot)
            return "#";
        if (std::ranges::find(_roots, &object) != _roots.end())
            return "#" + StepTo(object, _roots);
        if (object.Parent())
            return Joined(PathTo(*object.Parent(), holder), StepTo(object, object.Parent()->Children()));
        // The root of another loaded template is named by its address, as in "props/Lamp#", and
        // its children by "props/Lamp#Bulb".
        if (const std::optional<std::string> address = AssetStore::Get().AddressOf(object))
            return *address + "#";
        throw std::invalid_argument("it refers to something in " + object.Name() + ", which is not written with it");
    }

    static std::string ChoiceOf(const Component& component)
    {
        if (!component.GetType())
            throw std::invalid_argument("it refers to a " + ObjectType::NameOf(typeid(component)));
        int index = 0;
        component.GetSceneObject().FindHere([&](Component& other) {
            // Counts the components of the same type that come before this one: in Light, Door,
            // Light the last is "Light[1]".
            index += &other != &component && other.GetType() == component.GetType();
            return &other == &component;
        });
        return std::string(component.GetType()->Desc.Name) + "[" + std::to_string(index) + "]";
    }

    AssetWriter& _writer;
    std::string _address;
    // Not owned; the caller's list must outlive the document.
    std::span<SceneObject* const> _roots;
    const SceneObject* _templateRoot;
    std::unordered_map<const ObjectType*, std::unique_ptr<Object>> _blanks;
    int _partCount = 0;
};

AssetWriter::FileFormat::FileFormat(std::string extension, Encoder write)
{
    // `emplace` keeps the first encoder if an extension is registered twice.
    Formats().emplace(std::move(extension), std::move(write));
}

void AssetWriter::WriteScene(const std::string& address, std::span<SceneObject* const> roots)
{
    Document document(*this, "scenes/" + address, roots);
    Json objects = Json::List();
    for (const SceneObject* root : roots)
        objects.Add(document.Tree(*root));
    Json scene = Json::Object();
    scene.Add("Objects", std::move(objects));
    document.Finish(scene);
}

void AssetWriter::WriteTemplate(const std::string& address, const SceneObject& root)
{
    // The root is given here too, so that references to it and to what is below it can start at
    // "#".
    Document document(*this, address, {}, &root);
    document.Finish(document.Tree(root));
}

void AssetWriter::WriteAsset(const std::string& address, const Asset& asset)
{
    _addresses[&asset] = address; // first, because assets may refer to each other
    // Encoders are asked in the order of their extensions and the first that gives bytes wins; an
    // asset that none of them takes is written as text.
    for (const auto& [extension, encode] : Formats())
        if (std::optional<std::string> bytes = encode(asset))
        {
            _files[address + extension] = std::move(*bytes);
            return;
        }
    try
    {
        Document document(*this, address);
        document.Finish(document.Fields(asset, nullptr));
    }
    catch (const std::invalid_argument& refusal)
    {
        throw AssetError("cannot write " + address + ": " + refusal.what());
    }
}

// Not through `Files::Write`: waiting for the disk after each of a thousand files that can be made again takes long.
void AssetWriter::SaveTo(const std::string& assetFolder) const
{
    for (const auto& [name, bytes] : _files)
    {
        // `WriteText` accepts any path, so names are checked here, before each file is created.
        if (!AssetStore::IsAddress(name))
            throw AssetError("expected an address below the asset folder, got \"" + name + "\"");
        const std::string path = assetFolder + "/" + name;
        Engine::Files::MakeFolder(path.substr(0, path.rfind('/')));
        // Flushed here so that an error in writing out the buffer is seen; the destructor would
        // swallow it. A file that did not open fails in the same test.
        if (!std::ofstream(path, std::ios::binary).write(bytes.data(), std::ssize(bytes)).flush())
            throw AssetError("cannot write " + path);
    }
}
}
