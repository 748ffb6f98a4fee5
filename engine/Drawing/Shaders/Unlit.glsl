// Shows its colour and picture as they are, in the tone of the scene.
#object _Color 1 1 1 1
#include Camera
#vertex
#include Object
out vec2 uv;
out vec4 tint;
void main()
{
    uv = in_uv;
    tint = _Color * vec4(in_color.rgb, 1.0);
    gl_Position = world_to_clip * vec4(to_world(in_position), 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 color;
void main()
{
    vec4 base = texture(_MainTex, uv);
    color = vec4(pow(base.rgb, vec3(1.0 / 2.2)) * tint.rgb, base.a) * tint.a;
}
