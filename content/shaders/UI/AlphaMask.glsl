// Shows the interface only where a mask, laid over a rectangle, is opaque. _MaskRect = width, height, pivot; _MaskTrans = from the world to the rectangle.
#vertex
#include UI/Corner
uniform vec4 _MaskRect;
uniform mat4 _MaskTrans;
out vec2 mask;
void main()
{
    place();
    mask = (_MaskTrans * vec4(to_canvas(), 0.0, 1.0)).xy / _MaskRect.xy + _MaskRect.zw;
}
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _AlphaMaskTex;
in vec2 uv;
in vec2 mask;
in vec4 tint;
out vec4 color;
void main()
{
    vec2 inside = step(vec2(0.0), mask) * step(mask, vec2(1.0));
    color = texture(_MainTex, uv) * tint * texture(_AlphaMaskTex, mask).a * inside.x * inside.y;
}
