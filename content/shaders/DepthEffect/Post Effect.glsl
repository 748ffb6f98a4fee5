// Outlines (OUTLINE) or fills (FILL) what the camera's depth picture shows. _tThreshold = least step in depth, _tThick = width of lines in pixels.
#include Camera
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _CameraDepth;
uniform vec4 _tColor;
uniform float _tThreshold;
uniform float _tThick;
uniform vec4 size;
in vec2 uv;
out vec4 color;
float away(vec2 at)
{
    float near = camera_flags.y, far = camera_flags.z;
    return near * far / (far - texture(_CameraDepth, at).r * (far - near));
}
void main()
{
    vec4 here = texture(_MainTex, uv);
    float cover = 0.0;
#ifdef FILL
    cover = texture(_CameraDepth, uv).r < 1.0 ? 1.0 : 0.0;
#else
    vec2 step = size.zw * max(_tThick, 0.0);
    float a = away(uv), most = max(max(abs(away(uv + vec2(step.x, 0.0)) - a), abs(away(uv - vec2(step.x, 0.0)) - a)), max(abs(away(uv + vec2(0.0, step.y)) - a), abs(away(uv - vec2(0.0, step.y)) - a)));
    cover = most > _tThreshold ? 1.0 : 0.0;
#endif
    color = vec4(mix(here.rgb, _tColor.rgb, _tColor.a * cover), max(here.a, _tColor.a * cover));
}
