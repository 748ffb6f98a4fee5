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
void main() { color = vec4(0.0, 0.0, 0.0, 0.55 * (1.0 - texture(_Tex, uv).r)); }
