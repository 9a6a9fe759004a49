// The triangles of the interface.

#if VERTEX_STAGE

layout(location = 0) in vec3 InPosition;
layout(location = 1) in vec2 InUv;
layout(location = 2) in vec4 InColor;
GIVEN mat4 Matrices[1];
out vec2 Uv;
out vec4 Tint;

void main()
{
    gl_Position = Matrices[0] * vec4(InPosition, 1.0);
    Uv = InUv;
    Tint = InColor;
}

#else

uniform sampler2D Picture;
in vec2 Uv;
in vec4 Tint;
out vec4 Result;

void main()
{
    Result = texture(Picture, Uv) * Tint;
}

#endif
