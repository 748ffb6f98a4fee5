// Nine soft taps; _BlurRadius widens them with each pass.
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
uniform float _BlurRadius;
uniform vec4 size;
in vec2 uv;
out vec4 color;
void main()
{
    vec2 step = size.zw * 3.0 * max(_BlurRadius, 1.0);
    vec4 sum = texture(_MainTex, uv) * 4.0;
    sum += (texture(_MainTex, uv + step * vec2(1.0, 0.0)) + texture(_MainTex, uv - step * vec2(1.0, 0.0)) + texture(_MainTex, uv + step * vec2(0.0, 1.0)) + texture(_MainTex, uv - step * vec2(0.0, 1.0))) * 2.0;
    sum += texture(_MainTex, uv + step) + texture(_MainTex, uv - step) + texture(_MainTex, uv + step * vec2(1.0, -1.0)) + texture(_MainTex, uv + step * vec2(-1.0, 1.0));
    color = sum / 16.0;
}
