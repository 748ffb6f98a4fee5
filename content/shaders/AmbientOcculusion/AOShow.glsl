// Darkens the ground where the course hides the sky; white in _Tex is open.
#include Camera
#vertex
#include Object
out vec2 uv;
void main()
{
    uv = in_uv;
    gl_Position = world_to_clip * vec4(to_world(in_position), 1.0);
}
#fragment
uniform sampler2D _Tex;
in vec2 uv;
out vec4 color;
void main()
{
    vec2 step = 1.0 / vec2(textureSize(_Tex, 0));
    float open = texture(_Tex, uv).r * 0.36 + (texture(_Tex, uv + step).r + texture(_Tex, uv - step).r + texture(_Tex, uv + step * vec2(1.0, -1.0)).r + texture(_Tex, uv + step * vec2(-1.0, 1.0)).r) * 0.16;
    color = vec4(0.0, 0.0, 0.0, 0.62 * (1.0 - open));
}
