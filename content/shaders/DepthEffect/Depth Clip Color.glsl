// Lays a colour over everything that lies farther than _Threshold metres away, in full from twice that on.
#include Camera
#object _Color 0 0 0 1
#vertex
#include Object
out vec2 uv;
flat out vec4 tint;
void main()
{
    uv = in_position.xy * 0.5 + 0.5;
    tint = _Color;
    gl_Position = vec4(in_position.xy, 0.0, 1.0);
}
#fragment
uniform sampler2D _CameraDepth;
uniform float _Threshold;
in vec2 uv;
flat in vec4 tint;
out vec4 color;
void main()
{
    float near = camera_flags.y, far = camera_flags.z, depth = texture(_CameraDepth, uv).r;
    float away = near * far / (far - depth * (far - near));
    color = vec4(tint.rgb, 1.0) * tint.a * smoothstep(_Threshold, 2.0 * _Threshold, away);
}
