// Takes a share of the light from each grid point that this sample's picture shows hidden.
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _AOTex2;
uniform sampler2D _Vertex;
uniform vec4 _Vertex_Scale;
uniform vec4 _Offset;
uniform float _Count;
uniform mat4 _VP;
in vec2 uv;
out vec4 color;
void main()
{
    vec3 point = (texture(_Vertex, uv).rgb * 2.0 - 1.0) * _Vertex_Scale.xyz;
    point.y = 0.0;
    vec4 clip = _VP * vec4(point - _Offset.xyz, 1.0);
    vec2 at = clip.xy / clip.w * 0.5 + 0.5, step = 1.5 / vec2(textureSize(_MainTex, 0));
    float open = (texture(_MainTex, at + step).r + texture(_MainTex, at - step).r + texture(_MainTex, at + step * vec2(1.0, -1.0)).r + texture(_MainTex, at + step * vec2(-1.0, 1.0)).r) * 0.25;
    color = vec4(texture(_AOTex2, uv).rgb - (1.0 - open) / _Count, 1.0);
}
