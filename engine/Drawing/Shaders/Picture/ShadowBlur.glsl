#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D picture;
uniform vec2 along; // 1, 0 or 0, 1
uniform vec2 shift; // from a pixel here to its place in the picture
out vec4 color;
void main()
{
    ivec2 at = ivec2(gl_FragCoord.xy + shift), last = textureSize(picture, 0) - 1;
    float sum = 0.0;
    for (int i = -3; i <= 3; i++) sum += texelFetch(picture, clamp(at + i * ivec2(along), ivec2(0), last), 0).r * (4.0 - abs(float(i)));
    color = vec4(sum / 16.0);
}
