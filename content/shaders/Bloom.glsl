// Glow in five passes: threshold, cross blur, blur across, blur along, and all together. _Radius widens the blurs.
#include Camera
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _CameraDepth;
uniform float _Threshold;
in vec2 uv;
out vec4 color;
void main()
{
    vec4 here = texture(_MainTex, uv);
    float light = max(here.r, max(here.g, here.b));
    color = here * clamp((light - _Threshold) / max(1.0 - _Threshold, 0.001), 0.0, 1.0);
#ifdef DEPTH_THRESHOLD
    if (texture(_CameraDepth, uv).r >= 1.0) color = vec4(0.0);
#endif
}
#fragment
uniform sampler2D _MainTex;
uniform float _Radius;
uniform vec4 size;
in vec2 uv;
out vec4 color;
void main()
{
    vec2 step = size.zw * max(_Radius, 1.0) * 0.5;
    color = texture(_MainTex, uv) * 0.4;
#ifdef FOR_QUALITY_LOW
    step *= 2.0;
#endif
    color += (texture(_MainTex, uv + step) + texture(_MainTex, uv - step) + texture(_MainTex, uv + step * vec2(1.0, -1.0)) + texture(_MainTex, uv + step * vec2(-1.0, 1.0))) * 0.15;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 size;
in vec2 uv;
out vec4 color;
void main()
{
    vec2 step = vec2(size.z, 0.0);
    color = texture(_MainTex, uv) * 0.227 + (texture(_MainTex, uv + step * 1.385) + texture(_MainTex, uv - step * 1.385)) * 0.316 + (texture(_MainTex, uv + step * 3.231) + texture(_MainTex, uv - step * 3.231)) * 0.0703;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 size;
in vec2 uv;
out vec4 color;
void main()
{
    vec2 step = vec2(0.0, size.w);
    color = texture(_MainTex, uv) * 0.227 + (texture(_MainTex, uv + step * 1.385) + texture(_MainTex, uv - step * 1.385)) * 0.316 + (texture(_MainTex, uv + step * 3.231) + texture(_MainTex, uv - step * 3.231)) * 0.0703;
}
#fragment
#picture _BloomSource1 clear
#picture _BloomSource2 clear
uniform sampler2D _MainTex;
uniform sampler2D _BloomSource1;
uniform sampler2D _BloomSource2;
uniform float _Intencity1;
uniform float _Intencity2;
in vec2 uv;
out vec4 color;
void main()
{
    color = texture(_MainTex, uv);
    color.rgb += texture(_BloomSource1, uv).rgb * _Intencity1;
#ifdef USE_TWO_BUFFER
    color.rgb += texture(_BloomSource2, uv).rgb * _Intencity2;
#endif
}
