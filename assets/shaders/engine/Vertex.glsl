// The vertex stage of every surface.

layout(location = 0) in vec3 InPosition;
layout(location = 1) in vec3 InNormal;
layout(location = 2) in vec2 InUv;
layout(location = 3) in vec4 InColor;
layout(location = 6) in mat3x4 InRows;
layout(location = 9) in vec4 InTint;

#if SKINNED
layout(location = 4) in uvec4 InBones;
layout(location = 5) in vec4 InWeights;
GIVEN mat4 Matrices[MAX_BONES];
#endif

out vec3 Position;
out vec3 RawNormal;
out vec2 Uv;
out vec4 Tint;
out vec4 VertexColor;
out vec4 VisualTint;
out vec3 ShadowPosition;

void main()
{
#if SKINNED
    mat4x3 placement = mat4x3(Matrices[InBones.x] * InWeights.x + Matrices[InBones.y] * InWeights.y +
                              Matrices[InBones.z] * InWeights.z + Matrices[InBones.w] * InWeights.w);
#else
    mat4x3 placement = transpose(InRows);
#endif
    Position = placement * vec4(InPosition, 1.0);

#if DEPTH_ONLY
    gl_Position = WorldToShadow * vec4(Position, 1.0);
#else
    gl_Position = WorldToClip * vec4(Position, 1.0);

    // Dividing by the squared scale keeps normals upright where it is uneven.
    vec3 squares = vec3(dot(placement[0], placement[0]), dot(placement[1], placement[1]), dot(placement[2], placement[2]));
    RawNormal = normalize(mat3(placement) * (InNormal / max(squares, 1e-12)));
    Uv = InUv;
    Tint = InColor * InTint;
    VertexColor = InColor;
    VisualTint = InTint;

    // Looking the shadow up a little off the surface, on its sunny side, keeps it from shading itself.
    float offset = Shadow.y * (dot(RawNormal, ToSun.xyz) < 0.0 ? -1.5 : 1.5);
    ShadowPosition = (WorldToShadow * vec4(Position + RawNormal * offset, 1.0)).xyz * 0.5 + 0.5;
#endif
}
