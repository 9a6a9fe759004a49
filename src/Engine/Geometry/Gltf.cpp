// Reads ".gltf" and ".glb" files as meshes: all nodes of the first scene in one, with a section for each material and
// its base colour in the vertices. A model with a skin brings its skeleton along, and its vertices lie as that rests.
// Textures and animations are not read, and buffers must be inside the file.

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Geometry/MeshBuilder.h"
#include "Engine/Scene/Catalogue.h"

#include <tiny_gltf.h>

#include <cstring>

namespace Engine
{
namespace
{
// Copies the bytes out rather than casting the pointer, since numbers in a buffer need not lie at
// an address aligned for `T`.
template <class T>
T Load(const unsigned char* bytes)
{
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

// A double holds every 32-bit index exactly, while a float would round those above 2^24. Signed
// components reach the default case and are refused.
double NumberAt(const unsigned char* bytes, const tinygltf::Accessor& accessor)
{
    switch (accessor.componentType)
    {
    case TINYGLTF_COMPONENT_TYPE_FLOAT: return Load<float>(bytes);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return Load<uint32_t>(bytes);
    // With the flag 65535 becomes 1.0; without it a joint or index number stays as it is.
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return Load<uint16_t>(bytes) / (accessor.normalized ? 65535.0 : 1);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return *bytes / (accessor.normalized ? 255.0 : 1);
    default: throw std::invalid_argument(Format("numbers of the type {0} are not read", accessor.componentType));
    }
}

/// The format's colours are amounts of light.
Color Shown(double red, double green, double blue, double alpha)
{
    // The square root stands in for the curve of a display: light 0.25 is shown as 0.5. Negative
    // light is raised to 0 first, as its root would be no number. Alpha is no light and passes
    // unchanged.
    const auto root = [](double light) { return static_cast<float>(std::sqrt(std::max(light, 0.0))); };
    return {root(red), root(green), root(blue), static_cast<float>(alpha)};
}

Vector3 ToVector(std::span<const double> numbers, Vector3 fallback = {})
{
    if (numbers.size() < 3)
        return fallback;
    return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1]), static_cast<float>(numbers[2])};
}

// Takes 16 numbers, column after column: number 13 goes to row 1 of column 3, the y of the
// translation.
Matrix4 ToMatrix(std::span<const double> byColumns)
{
    Matrix4 matrix;
    for (int i = 0; i < 16; ++i)
        matrix.At(i % 4, i / 4) = static_cast<float>(byColumns[i]);
    return matrix;
}

// A node has either a whole matrix or separate parts, and parts that are absent are empty lists. A
// missing scale must become 1, or the node would shrink to a point. A missing rotation becomes (0,
// 0, 0, 1), which turns nothing.
Matrix4 PlacementOf(const tinygltf::Node& node)
{
    if (node.matrix.size() == 16)
        return ToMatrix(node.matrix);
    const auto [x, y, z] = ToVector(node.rotation);
    const float w = node.rotation.size() == 4 ? static_cast<float>(node.rotation[3]) : 1;
    return Matrix4::FromPose(ToVector(node.translation), {x, y, z, w}, ToVector(node.scale, Vector3::One));
}

/// The format is right-handed with +z forward too, so its x points to the left.
Matrix4 Mirror()
{
    // This matrix is its own inverse. On the left of a placement it brings points over to the
    // engine's space; on both sides it turns a transform within the format's space into the same
    // one within the engine's.
    return Matrix4::FromPose({}, {}, {-1, 1, 1});
}

// Splits a matrix into position, rotation and scale, the lengths of the columns being the scale. A
// rotation cannot mirror, so a mirrored placement gets a negative x scale: with the columns (-2,
// 0, 0), (0, 1, 0) and (0, 0, 1) the triple product is -2 and the scale becomes (-2, 1, 1).
RestingBone BoneAt(const Matrix4& placement)
{
    const Vector3 right = placement.Columns[0].XYZ();
    const Vector3 up = placement.Columns[1].XYZ();
    const Vector3 forward = placement.Columns[2].XYZ();
    const float side = Dot(Cross(right, up), forward) < 0 ? -1 : 1;
    return {.Position = placement.Position(),
            .Rotation = Quaternion::LookRotation(forward, up),
            .Scale = {side * right.Length(), up.Length(), forward.Length()}};
}

// Serves for one model: the constructor parses it and `Read` then walks the nodes, builds the mesh
// and moves the skeleton out, so `Read` is to be called once.
class GltfReader
{
public:
    explicit GltfReader(const std::string& bytes)
    {
        tinygltf::TinyGLTF parser;
        parser.SetFsCallbacks({}); // a model names no other file that is then opened
        // Reports success without decoding anything, so that a picture in the model cannot make
        // the parser fail.
        parser.SetImageLoader([](auto...) { return true; }, nullptr);
        std::string error, warning;
        const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        // The first four bytes decide between the two forms, not the file's ending.
        const bool isRead = bytes.starts_with("glTF")
                                ? parser.LoadBinaryFromMemory(&_model, &error, &warning, data, bytes.size())
                                : parser.LoadASCIIFromString(&_model, &error, &warning, bytes.data(), bytes.size(), "");
        // The parser accepts a model without scenes, but `Read` takes the first one unchecked.
        if (!isRead || _model.scenes.empty())
            throw std::invalid_argument("expected a glTF model with a scene and embedded buffers: " + error);
    }

    MeshData Read()
    {
        // All nodes are placed before any part is added, since a skin may name joints in a branch
        // that is visited later.
        for (const int node : _model.scenes[0].nodes)
            Visit(node, std::nullopt);

        MeshBuilder builder;
        for (const auto& [material, parts] : _partsByMaterial)
        {
            // A mesh has its first section from the start, so only later materials begin one. The
            // map sorts them: with the materials -1 (none), 0 and 2 there are three sections in
            // this order and two section starts.
            if (material != _partsByMaterial.begin()->first)
                builder.BeginSection();
            // The builder multiplies this with the colours that the vertices bring themselves.
            builder.Colored(BaseColorOf(material));
            for (const Part& part : parts)
                AddPart(builder, part);
        }
        MeshData data = builder.Take();
        data.BindPoses = std::move(_bindPoses);
        data.Skeleton = std::move(_skeleton);
        return data;
    }

private:
    template <size_t Size>
    using Item = std::array<double, Size>;

    // The pointer leads into `_model`, which must not change once the nodes are visited.
    struct Part
    {
        const tinygltf::Primitive* Primitive;
        int Node;
    };

    struct PlacedNode
    {
        std::optional<int> Parent;
        /// To the model's space, which is still the format's.
        Matrix4 Placement;
        std::optional<uint8_t> Bone;
    };

    // Walks the tree depth first and enters each node before its children, so that a parent's
    // placement is there when a child needs it. A node that is reached again is refused, which
    // also ends a loop of nodes, and the limit on depth bounds the recursion.
    void Visit(int index, std::optional<int> parent, int depth = 0)
    {
        constexpr int DeepestTree = 256;
        if (depth > DeepestTree)
            throw std::invalid_argument(Format("expected nodes at most {0} deep", DeepestTree));
        const tinygltf::Node& node = _model.nodes.at(index);
        const Matrix4 placement = (parent ? Placed(*parent).Placement : Matrix4::Identity) * PlacementOf(node);
        if (!_nodes.try_emplace(index, parent, placement).second)
            throw std::invalid_argument(Format("the node {0} is in the tree twice", index));
        // A mesh that several nodes use gives one part for each of them. Points, lines, strips and
        // fans are passed over without an error.
        if (node.mesh >= 0)
            for (const tinygltf::Primitive& primitive : _model.meshes.at(node.mesh).primitives)
                if (primitive.mode == TINYGLTF_MODE_TRIANGLES)
                    _partsByMaterial[primitive.material].push_back({&primitive, index});
        for (const int child : node.children)
            Visit(child, index, depth + 1);
    }

    // Throws for a node that `Visit` did not reach, such as a joint outside the first scene.
    PlacedNode& Placed(int index)
    {
        const auto found = _nodes.find(index);
        if (found == _nodes.end())
            throw std::invalid_argument(Format("expected the node {0} in the first scene", index));
        return found->second;
    }

    void AddPart(MeshBuilder& builder, Part part)
    {
        MeshData data = ReadPrimitive(*part.Primitive);
        if (const int skin = _model.nodes[part.Node].skin; skin >= 0)
        {
            BindToSkin(data, *part.Primitive, _model.skins.at(skin));
            // Bone 0 only makes the builder keep weights at all: `AddMesh` then puts each vertex's
            // own from `data.Skin` in its place.
            return builder.OnBone(0).At(Mirror()).AddMesh(data); // only its joints place it
        }
        // Weights must be there for all vertices or for none. So once the model has a skin, a
        // rigid part hangs wholly on a bone made from its node.
        if (!_model.skins.empty())
            builder.OnBone(BoneOf(part.Node));
        // The mirroring also makes the builder swap two corners of each triangle, which turns the
        // format's counterclockwise fronts into clockwise ones.
        builder.At(Mirror() * Placed(part.Node).Placement).AddMesh(data);
    }

    /// Adds the node to the skeleton, with all above it.
    uint8_t BoneOf(int index)
    {
        PlacedNode& placed = Placed(index);
        // Parts and skins that share a node thus share its bone.
        if (placed.Bone)
            return *placed.Bone;
        const tinygltf::Node& node = _model.nodes[index];
        // Mirrored on both sides, a translation of (2, 0, 0) becomes (-2, 0, 0), while an identity
        // stays one.
        RestingBone bone = BoneAt(Mirror() * PlacementOf(node) * Mirror());
        // The parent enters the list first and gets the lower number, as `MeshData::Validate`
        // demands. This has to happen before the size of the list is read below.
        if (placed.Parent)
            bone.Parent = BoneOf(*placed.Parent);
        // Clips find a bone by its name, or by a path of names.
        bone.Name = Text::Replace(node.name, "/", "_");
        // A second "Arm" at node 7 becomes "ArmNode7", and a bone without a name "Node7".
        if (bone.Name.empty() || std::ranges::count(_skeleton, bone.Name, &RestingBone::Name) > 0)
            bone.Name += Format("Node{0}", index);
        // Bone numbers are bytes: the 256th bone still gets number 255, and the next one is
        // refused.
        if (_skeleton.size() > UINT8_MAX)
            throw std::invalid_argument(Format("expected at most {0} bones", _skeleton.size()));
        placed.Bone = static_cast<uint8_t>(_skeleton.size());
        _skeleton.push_back(std::move(bone));
        // Added in step with `_skeleton`, so that one number finds both a bone and its bind pose.
        _bindPoses.push_back((Mirror() * placed.Placement * Mirror()).Inverse());
        return *placed.Bone;
    }

    /// Gives the vertices their weights and moves them to where the joints rest. After that one bind pose for each
    /// bone serves all skins.
    void BindToSkin(MeshData& data, const tinygltf::Primitive& primitive, const tinygltf::Skin& skin)
    {
        const std::vector<Item<16>> inverseBinds = ItemsOf<16>(skin.inverseBindMatrices);
        std::vector<uint8_t> bones;
        std::vector<Matrix4> toRest;
        for (const int joint : skin.joints)
        {
            // One matrix is added for each joint, so the size of `toRest` is the number of the
            // current joint. A skin without inverse binds has its mesh modelled in the joints' own
            // spaces.
            const Matrix4 bind = inverseBinds.empty() ? Matrix4::Identity : ToMatrix(inverseBinds.at(toRest.size()));
            bones.push_back(BoneOf(joint));
            // From the mesh to the joint as it was bound, then to the model as the joint rests. If
            // the joint rests where it was bound, the vertices do not move.
            toRest.push_back(Placed(joint).Placement * bind);
        }

        const std::vector<Item<4>> joints = AttributeOf(primitive, "JOINTS_0");
        const std::vector<Item<4>> weights = AttributeOf(primitive, "WEIGHTS_0");
        if (joints.size() != data.Positions.size() || weights.size() != joints.size())
            throw std::invalid_argument("expected joints and weights for every vertex of a skinned mesh");
        for (size_t i = 0; i < joints.size(); ++i)
        {
            // Dividing by the sum makes the weights add up to 1: 2, 1, 1, 0 become 0.5, 0.25,
            // 0.25, 0.
            const double sum = weights[i][0] + weights[i][1] + weights[i][2] + weights[i][3];
            BoneWeights& vertex = data.Skin.emplace_back();
            Matrix4 blended{{{}, {}, {}, {}}};
            for (int n = 0; n < 4; ++n)
            {
                const int joint = Math::TruncateToInt(joints[i][n]);
                // Translates the skin's joint number to the skeleton's bone number. `at` also
                // checks the number before `toRest` is read with it unchecked.
                vertex.Bones[n] = bones.at(joint);
                vertex.Weights[n] = static_cast<float>(weights[i][n] / sum);
                for (int column = 0; column < 4; ++column)
                    blended.Columns[column] += toRest[joint].Columns[column] * vertex.Weights[n];
            }
            data.Positions[i] = blended.TransformPoint(data.Positions[i]);
            // The inverse transpose keeps the normal upright on its surface under an uneven scale.
            // Its length is put right in `MeshBuilder::AddVertex`.
            data.Normals[i] = blended.Inverse().Transposed().TransformVector(data.Normals[i]);
        }
    }

    Color BaseColorOf(int material) const
    {
        if (material < 0)
            return Color::White;
        const std::vector<double>& factor = _model.materials.at(material).pbrMetallicRoughness.baseColorFactor;
        return Shown(factor.at(0), factor.at(1), factor.at(2), factor.at(3));
    }

    // The result is still in the format's space and order of corners; `AddPart` mirrors it. It has
    // a normal for each position, on which `BindToSkin` relies.
    MeshData ReadPrimitive(const tinygltf::Primitive& primitive) const
    {
        MeshData data;
        for (const Item<4>& item : AttributeOf(primitive, "POSITION"))
            data.Positions.push_back(ToVector(item));
        for (const Item<4>& item : AttributeOf(primitive, "NORMAL"))
            data.Normals.push_back(ToVector(item));
        // The format counts v from the top of a picture and a mesh from the bottom, so 0.25
        // becomes 0.75.
        for (const Item<4>& item : AttributeOf(primitive, "TEXCOORD_0"))
            data.Uvs.push_back({ToVector(item).X, 1 - ToVector(item).Y});
        for (const Item<4>& item : AttributeOf(primitive, "COLOR_0"))
            data.Colors.push_back(Shown(item[0], item[1], item[2], item[3]));
        for (const Item<1>& item : ItemsOf<1>(primitive.indices))
            data.Indices.push_back(Math::TruncateToInt(item[0]));
        // Without indices the vertices are used in their order: six positions give 0 to 5, two
        // triangles.
        for (uint32_t i = 0; primitive.indices < 0 && i < data.Positions.size(); ++i)
            data.Indices.push_back(i);

        data.Validate();
        if (data.Normals.empty())
            data.RecalculateNormals();
        return data;
    }

    // A missing attribute gives the same empty list as the index -1, so callers need no case for
    // it.
    std::vector<Item<4>> AttributeOf(const tinygltf::Primitive& primitive, const std::string& name) const
    {
        const auto found = primitive.attributes.find(name);
        return ItemsOf<4>(found == primitive.attributes.end() ? -1 : found->second);
    }

    /// None for the index -1. Numbers that are missing are 0, but the last is 1.
    template <size_t Size>
    std::vector<Item<Size>> ItemsOf(int index) const
    {
        if (index < 0)
            return {};
        // `at` also refuses an accessor without a view, whose index is -1.
        const tinygltf::Accessor& accessor = _model.accessors.at(index);
        const tinygltf::BufferView& view = _model.bufferViews.at(accessor.bufferView);
        const std::vector<unsigned char>& buffer = _model.buffers.at(view.buffer).data;
        const size_t numberSize = tinygltf::GetComponentSizeInBytes(accessor.componentType);
        const size_t numbers = tinygltf::GetNumComponentsInType(accessor.type);
        const int stride = accessor.ByteStride(view);
        const size_t size = buffer.size();
        // The offsets and the count are held to the buffer's size first, which keeps the sum from
        // wrapping around. The last item needs only its numbers, not a whole stride: three float
        // triples at a stride of 16 need 2 * 16 + 12 = 44 bytes, and 48 + 12 > size + 16 lets 44
        // pass but not 43.
        if (accessor.sparse.isSparse || stride <= 0 || numbers > Size || view.byteOffset > size ||
            accessor.byteOffset > size || accessor.count > size ||
            view.byteOffset + accessor.byteOffset + accessor.count * stride + numbers * numberSize > size + stride)
            throw std::invalid_argument(Format("the accessor {0} is no plain list inside its buffer", index));

        Item<Size> blank{};
        // A colour of three numbers thus gets alpha 1.
        blank.back() = 1;
        std::vector<Item<Size>> items(accessor.count, blank);
        for (size_t i = 0; i < items.size(); ++i)
            for (size_t n = 0; n < numbers; ++n)
                items[i][n] =
                    NumberAt(&buffer[view.byteOffset + accessor.byteOffset + i * stride + n * numberSize], accessor);
        return items;
    }

    tinygltf::Model _model;
    std::map<int, PlacedNode> _nodes;
    std::map<int, std::vector<Part>> _partsByMaterial;
    std::vector<RestingBone> _skeleton;
    std::vector<Matrix4> _bindPoses;
};

std::unique_ptr<Asset> ReadModel(std::string bytes)
{
    MeshData data = GltfReader(bytes).Read();
    // `Validate` looks only at how the lists fit together. Places that are no numbers, as from
    // weights that add up to 0, are caught here.
    if (!std::ranges::all_of(data.Positions, &Vector3::IsFinite))
        throw std::invalid_argument("expected finite numbers for the places of all vertices");
    return std::make_unique<Mesh>(std::move(data));
}

const Catalogue::FileFormat text(".gltf", ReadModel);
const Catalogue::FileFormat binary(".glb", ReadModel);
}
}
