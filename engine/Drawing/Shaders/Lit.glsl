// A lit surface of one colour or picture. _Surface = gloss, reflection, metal, translucency.
#object _Color 1 1 1 1
#object _Surface 0.55 0.6 0 0
#include Camera
#vertex
#include Light/Corner
out vec2 uv;
flat out vec4 tint;
flat out vec4 surface;
out vec4 own; // vertex colour, baked ambient light
void main()
{
    place(to_world(in_position), normal_to_world(in_normal.xyz));
    uv = in_uv;
    tint = vec4(to_linear(_Color.rgb), _Color.a);
    own = vec4(to_linear(in_color.rgb), float(in_extras.x) / 255.0);
    surface = _Surface;
}
#fragment
#include Light
uniform sampler2D _MainTex;
in vec2 uv;
flat in vec4 tint;
flat in vec4 surface;
in vec4 own;
out vec4 color;
void main()
{
    vec4 base = texture(_MainTex, uv) * tint.a;
    if (base.a < 0.004) discard;
    color = vec4(finish(lit(base.rgb / base.a * tint.rgb * own.rgb, own.a, surface)) * base.a, base.a);
}
