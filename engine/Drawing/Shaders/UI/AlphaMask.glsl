// An element under a mask: the mask's texture lies over a rectangle of its own.
#vertex
#include UI/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _AlphaMaskTex;
uniform vec4 _MaskRect; // width, height, pivot
uniform mat4 _MaskTrans; // from pixels to the rectangle's own coordinates
in vec2 uv;
in vec4 tint;
in vec2 at;
out vec4 color;
void main()
{
    vec2 local = (_MaskTrans * vec4(at, 0.0, 1.0)).xy / _MaskRect.xy + _MaskRect.zw;
    float inside = step(0.0, local.x) * step(0.0, local.y) * step(local.x, 1.0) * step(local.y, 1.0);
    color = texture(_MainTex, uv) * tint * texture(_AlphaMaskTex, local).a * inside;
}
