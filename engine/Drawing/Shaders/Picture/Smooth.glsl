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
float corner(ivec2 at) { return brightness(texelFetch(picture, at, 0)); }
void main()
{
    ivec2 last = textureSize(picture, 0) - 1, at = ivec2(uv / texel), low_at = max(at - 1, ivec2(0)), high_at = min(at + 1, last);
    vec4 here = texture(picture, uv);
    // The point half a pixel off lies between this pixel and its diagonal neighbour.
    float m = brightness(here), nw = corner(ivec2(low_at.x, high_at.y)), ne = corner(high_at), sw = corner(low_at), se = corner(ivec2(high_at.x, low_at.y));
    float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
    vec2 along = vec2(sw + se - nw - ne, nw + sw - ne - se);
    float ease = max((nw + ne + sw + se) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + ease), -8.0, 8.0) * texel;
    vec4 near = 0.5 * (texture(picture, uv - along / 6.0) + texture(picture, uv + along / 6.0));
    vec4 wide = near * 0.5 + 0.25 * (texture(picture, uv - along * 0.5) + texture(picture, uv + along * 0.5));
    float b = brightness(wide);
    color = high - low < max(0.05, high * 0.125) ? here : b < low || b > high ? near : wide;
}
