// Reads ".gltf" and ".glb" files as meshes: all nodes of the first scene in one, with a section for each material and
// its base colour in the vertices. Textures, skins and animations are not read, and buffers must be inside the file.

#include "Engine/Base/Format.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Scene/Catalogue.h"

#include <tiny_gltf.h>

#include <cstring>

namespace Engine
{
namespace
{
template <class T>
T Load(const unsigned char* bytes)
{
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

double NumberAt(const unsigned char* bytes, const tinygltf::Accessor& accessor)
{
    switch (accessor.componentType)
    {
    case TINYGLTF_COMPONENT_TYPE_FLOAT: return Load<float>(bytes);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return Load<uint32_t>(bytes);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return Load<uint16_t>(bytes) / (accessor.normalized ? 65535.0 : 1);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return *bytes / (accessor.normalized ? 255.0 : 1);
    default: throw std::invalid_argument(Format("numbers of the type {0} are not read", accessor.componentType));
    }
}

/// The format's colours are amounts of light.
Color Shown(double red, double green, double blue, double alpha)
{
    const auto root = [](double light) { return static_cast<float>(std::sqrt(std::max(light, 0.0))); };
    return {root(red), root(green), root(blue), static_cast<float>(alpha)};
}

Vector3 ToVector(std::span<const double> numbers, Vector3 fallback = {})
{
    if (numbers.size() < 3)
        return fallback;
    return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1]), static_cast<float>(numbers[2])};
}

Matrix4 PlacementOf(const tinygltf::Node& node)
{
    Matrix4 matrix;
    if (node.matrix.size() == 16)
    {
        for (int i = 0; i < 16; ++i)
            matrix.At(i % 4, i / 4) = static_cast<float>(node.matrix[i]);
        return matrix;
    }
    const auto [x, y, z] = ToVector(node.rotation);
    const float w = node.rotation.size() == 4 ? static_cast<float>(node.rotation[3]) : 1;
    return Matrix4::FromPose(ToVector(node.translation), {x, y, z, w}, ToVector(node.scale, Vector3::One));
}

class GltfReader
{
public:
    explicit GltfReader(const std::string& bytes)
    {
        tinygltf::TinyGLTF parser;
        parser.SetFsCallbacks({}); // a model names no other file that is then opened
        parser.SetImageLoader([](auto...) { return true; }, nullptr);
        std::string error, warning;
        const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        const bool isRead = bytes.starts_with("glTF")
                                ? parser.LoadBinaryFromMemory(&_model, &error, &warning, data, bytes.size())
                                : parser.LoadASCIIFromString(&_model, &error, &warning, bytes.data(), bytes.size(), "");
        if (!isRead || _model.scenes.empty())
            throw std::invalid_argument("expected a glTF model with a scene and embedded buffers: " + error);
    }

    MeshData Read()
    {
        // The format is right-handed with +z forward too, so its x points to the left.
        for (const int node : _model.scenes[0].nodes)
            Visit(node, Matrix4::FromPose({}, {}, {-1, 1, 1}));

        MeshBuilder builder;
        for (const auto& [material, parts] : _partsByMaterial)
        {
            if (material != _partsByMaterial.begin()->first)
                builder.BeginSection();
            builder.Colored(BaseColorOf(material));
            for (const auto& [primitive, placement] : parts)
                builder.At(placement).AddMesh(ReadPrimitive(*primitive));
        }
        return builder.Take();
    }

private:
    using Item = std::array<double, 4>;

    void Visit(int index, const Matrix4& above, int depth = 0)
    {
        constexpr int DeepestTree = 256;
        if (depth > DeepestTree)
            throw std::invalid_argument(Format("expected nodes at most {0} deep", DeepestTree));
        if (!_visited.insert(index).second)
            throw std::invalid_argument(Format("the node {0} is in the tree twice", index));
        const tinygltf::Node& node = _model.nodes.at(index);
        const Matrix4 placement = above * PlacementOf(node);
        if (node.mesh >= 0)
            for (const tinygltf::Primitive& primitive : _model.meshes.at(node.mesh).primitives)
                if (primitive.mode == TINYGLTF_MODE_TRIANGLES)
                    _partsByMaterial[primitive.material].emplace_back(&primitive, placement);
        for (const int child : node.children)
            Visit(child, placement, depth + 1);
    }

    Color BaseColorOf(int material) const
    {
        if (material < 0)
            return Color::White;
        const std::vector<double>& factor = _model.materials.at(material).pbrMetallicRoughness.baseColorFactor;
        return Shown(factor.at(0), factor.at(1), factor.at(2), factor.at(3));
    }

    MeshData ReadPrimitive(const tinygltf::Primitive& primitive) const
    {
        const auto attribute = [&](const std::string& name) {
            const auto found = primitive.attributes.find(name);
            return ItemsOf(found == primitive.attributes.end() ? -1 : found->second);
        };
        MeshData data;
        for (const Item& item : attribute("POSITION"))
            data.Positions.push_back(ToVector(item));
        for (const Item& item : attribute("NORMAL"))
            data.Normals.push_back(ToVector(item));
        for (const Item& item : attribute("TEXCOORD_0"))
            data.Uvs.push_back({ToVector(item).X, 1 - ToVector(item).Y});
        for (const Item& item : attribute("COLOR_0"))
            data.Colors.push_back(Shown(item[0], item[1], item[2], item[3]));
        for (const Item& item : ItemsOf(primitive.indices))
            data.Indices.push_back(Math::TruncateToInt(item[0]));
        for (uint32_t i = 0; primitive.indices < 0 && i < data.Positions.size(); ++i)
            data.Indices.push_back(i);

        data.Validate();
        if (data.Normals.empty())
            data.RecalculateNormals();
        return data;
    }

    /// None for the index -1. A fourth number that is missing is 1.
    std::vector<Item> ItemsOf(int index) const
    {
        if (index < 0)
            return {};
        const tinygltf::Accessor& accessor = _model.accessors.at(index);
        const tinygltf::BufferView& view = _model.bufferViews.at(accessor.bufferView);
        const std::vector<unsigned char>& buffer = _model.buffers.at(view.buffer).data;
        const size_t numberSize = tinygltf::GetComponentSizeInBytes(accessor.componentType);
        const size_t numbers = tinygltf::GetNumComponentsInType(accessor.type);
        const int stride = accessor.ByteStride(view);
        const size_t size = buffer.size();
        if (accessor.sparse.isSparse || stride <= 0 || numbers > Item().size() || view.byteOffset > size ||
            accessor.byteOffset > size || accessor.count > size ||
            view.byteOffset + accessor.byteOffset + accessor.count * stride + numbers * numberSize > size + stride)
            throw std::invalid_argument(Format("the accessor {0} is no plain list inside its buffer", index));

        std::vector<Item> items(accessor.count, {0, 0, 0, 1});
        for (size_t i = 0; i < items.size(); ++i)
            for (size_t n = 0; n < numbers; ++n)
                items[i][n] =
                    NumberAt(&buffer[view.byteOffset + accessor.byteOffset + i * stride + n * numberSize], accessor);
        return items;
    }

    tinygltf::Model _model;
    std::unordered_set<int> _visited;
    std::map<int, std::vector<std::pair<const tinygltf::Primitive*, Matrix4>>> _partsByMaterial;
};

std::unique_ptr<Asset> ReadModel(std::string bytes)
{
    MeshData data = GltfReader(bytes).Read();
    if (!std::ranges::all_of(data.Positions, &Vector3::IsFinite))
        throw std::invalid_argument("expected finite numbers for the places of all vertices");
    return std::make_unique<Mesh>(std::move(data));
}

const Catalogue::FileFormat text(".gltf", ReadModel);
const Catalogue::FileFormat binary(".glb", ReadModel);
}
}
