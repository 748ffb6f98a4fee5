// Blurs along edges, where the four corners around a pixel differ in brightness.
#vertex
#include Picture/Corner
uniform vec2 texel;
flat out vec2 one;
void main()
{
    place();
    one = texel;
}
#fragment
uniform sampler2D picture;
in vec2 uv;
flat in vec2 one; // pixel of the picture
out vec4 color;
float brightness(vec4 c) { return dot(c.rgb, vec3(0.299, 0.587, 0.114)); }
float corner(ivec2 at) { return brightness(texelFetch(picture, at, 0)); }
void main()
{
    ivec2 at = ivec2(uv / one), low_at = max(at - 1, ivec2(0)), high_at = min(at + 1, textureSize(picture, 0) - 1);
    // The point half a pixel off lies between this pixel and its diagonal neighbour.
    float nw = corner(ivec2(low_at.x, high_at.y)), ne = corner(high_at), sw = corner(low_at), se = corner(ivec2(high_at.x, low_at.y));
    float low = min(min(nw, ne), min(sw, se)), high = max(max(nw, ne), max(sw, se));
    vec2 along = vec2(sw + se - nw - ne, nw + sw - ne - se);
    float ease = max((nw + ne + sw + se) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + ease), -8.0, 8.0) * one;
    // The pixel itself, two far points, then two near ones. A processor that draws skips no branch, but it ends a loop early: away from
    // edges after the first.
    vec4 point = vec4(0.0), sum = vec4(0.0), near;
    float way = 0.0;
    bool is_edge;
    do
    {
        near = point;
        point = textureLod(picture, uv + along * way, abs(way));
        near += point;
        if (way == 0.0)
        {
            low = min(low, brightness(point));
            high = max(high, brightness(point));
        }
        else sum += point;
        is_edge = high - low >= max(0.05, high * 0.125);
        way = way == 0.0 ? 0.5 : way > 0.0 ? -way : way == -0.5 ? 1.0 / 6.0 : 0.0;
    } while (is_edge && way != 0.0);
    float b = brightness(sum * 0.25);
    color = !is_edge ? point : b < low || b > high ? near * 0.5 : sum * 0.25;
}
