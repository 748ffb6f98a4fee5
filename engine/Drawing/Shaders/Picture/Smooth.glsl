// Blurs along edges, where the four corners around a pixel differ in brightness.
#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D picture;
uniform vec2 texel;
in vec2 uv;
out vec4 color;
float brightness(vec4 c) { return dot(c.rgb, vec3(0.299, 0.587, 0.114)); }
void main()
{
    vec4 here = texture(picture, uv);
    float nw = brightness(texture(picture, uv + vec2(-0.5, 0.5) * texel)), ne = brightness(texture(picture, uv + vec2(0.5, 0.5) * texel));
    float sw = brightness(texture(picture, uv + vec2(-0.5, -0.5) * texel)), se = brightness(texture(picture, uv + vec2(0.5, -0.5) * texel)), m = brightness(here);
    float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
    color = here;
    if (high - low < max(0.03, high * 0.10)) return;
    vec2 along = vec2(sw + se - nw - ne, nw + sw - ne - se);
    float ease = max((nw + ne + sw + se) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + ease), -8.0, 8.0) * texel;
    vec4 near = 0.5 * (texture(picture, uv - along / 6.0) + texture(picture, uv + along / 6.0));
    vec4 wide = near * 0.5 + 0.25 * (texture(picture, uv - along * 0.5) + texture(picture, uv + along * 0.5));
    float b = brightness(wide);
    color = b < low || b > high ? near : wide;
}
