// The triangles of the interface.

#if VERTEX_STAGE

layout(location = 0) in vec3 InPosition;
layout(location = 1) in vec2 InUv;
layout(location = 2) in vec4 InColor;
GIVEN mat4 Matrices[1];
// A pixel that a letter only touches would else look up what lies beside that letter in the sheet.
centroid out vec2 Uv;
out vec4 Tint;

void main()
{
    gl_Position = Matrices[0] * vec4(InPosition, 1.0);
    Uv = InUv;
    Tint = InColor;
}

#else

uniform sampler2D Picture;
centroid in vec2 Uv;
in vec4 Tint;
out vec4 Result;

void main()
{
    Result = texture(Picture, Uv) * Tint;
}

#endif
