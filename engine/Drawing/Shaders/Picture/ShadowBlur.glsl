#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D picture;
uniform vec2 texel;
in vec2 uv;
out vec4 color;
void main()
{
    float sum = 0.0;
    for (int i = -3; i <= 3; i++) sum += texture(picture, uv + texel * float(i)).r * (4.0 - abs(float(i)));
    color = vec4(sum / 16.0);
}
