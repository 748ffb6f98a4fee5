// Outlines (OUTLINE) or fills (FILL) what _tMarked shows. _tThreshold = least step at an edge, _tThick = width of lines in pixels.
#picture _tMarked clear
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _tMarked;
uniform vec4 _tColor;
uniform float _tThreshold;
uniform float _tThick;
uniform vec4 size;
in vec2 uv;
out vec4 color;
float marked(vec2 away) { return texture(_tMarked, uv + away).a; }
void main()
{
    vec4 here = texture(_MainTex, uv);
    float cover = marked(vec2(0.0));
#ifndef FILL
    vec2 right = vec2(size.z, 0.0) * _tThick, up = vec2(0.0, size.w) * _tThick;
    float most = max(max(marked(right), marked(-right)), max(marked(up), marked(-up)));
    cover = most - cover > _tThreshold ? 1.0 : 0.0;
#endif
    color = vec4(mix(here.rgb, _tColor.rgb, _tColor.a * cover), max(here.a, _tColor.a * cover));
}
