// How surfaces answer light. A surface is (gloss, reflection, metal, translucency); a negative reflection glows with that brightness.
#picture _tEnv room
uniform sampler2D _tEnv;
uniform sampler2D sun_shadow;
in vec3 normal;
in vec3 to_eye;
in vec3 shade;
#ifdef SOFTWARE
// A processor that draws looks up each number of a uniform for each pixel. What comes with the corners costs it nothing.
flat in vec4 camera_light[5];
#define sun_direction camera_light[0]
#define sun_color camera_light[1]
#define sky_color camera_light[2]
#define ground_color camera_light[3]
#define haze camera_light[4]
#endif

// One tone curve for everything, then a little more colour. The curve is (x (2.51 x + 0.03) / (x (2.43 x + 0.59) + 0.14)) ^ (1 / 2.2) with
// x = 0.8 light; this fraction follows it within half a step of the screen and costs no powers.
vec3 finish(vec3 light)
{
    vec3 r = sqrt(max(light, 0.0));
    vec3 x = min(r * (0.5551 + r * (1.0781 + 5.2156 * r)) / (1.0 + r * r * (1.799 + 4.9901 * r)), 1.0);
    return mix(vec3(dot(x, vec3(0.30, 0.59, 0.11))), x, 1.16);
}

vec3 with_haze(vec3 light, float away)
{
    float t = max(away - sun_direction.w, 0.0) * haze.w;
    return mix(haze.rgb, light, exp(-t * sqrt(t)));
}

vec3 surroundings(vec3 d, float gloss)
{
    d /= abs(d.x) + abs(d.y) + abs(d.z);
    vec2 at = d.y >= 0.0 ? d.xz : (1.0 - abs(d.zx)) * vec2(d.x < 0.0 ? -1.0 : 1.0, d.z < 0.0 ? -1.0 : 1.0);
    vec3 e = textureLod(_tEnv, at * 0.5 + 0.5, 6.0 * (1.0 - gloss)).rgb;
    return 4.0 * e * e;
}

// 1 in the sun, LEAST_SUN in the shade. The picture holds the height of what the sun meets first.
#ifndef LEAST_SUN
#define LEAST_SUN 0.0
#endif
float sunlit(vec3 n)
{
    float covered = texture(sun_shadow, shade.xy).r;
    float height = min(shade.z, 0.7) + 0.0018 + 0.004 * n.y + 0.011 * (1.0 - abs(n.y));
    return clamp((covered * exp(120.0 * height) - 0.08) / 0.84, LEAST_SUN, 1.0);
}

vec3 lit(vec3 base, float ambient, vec4 surface)
{
    if (surface.y < 0.0) return base * -surface.y;
    float square = dot(to_eye, to_eye), over = inversesqrt(square), away = square * over;
    float gloss = surface.x, reflection = surface.y, metal = surface.z;
    vec3 n = normalize(normal), v = to_eye * over;
    float facing = dot(n, v), nv = clamp(facing, 0.0, 1.0), nl = dot(n, sun_direction.xyz), up = n.y * 0.5 + 0.5;
    float direct = clamp(nl, 0.0, 1.0) * sunlit(n);

    // A lamp above the camera, not far; black plastic shows its shape by the gloss.
    float raised = clamp(facing + 0.45 * n.y, 0.0, 1.1), lamp = raised * raised * raised * ambient * sun_color.w * clamp(1.0 - 2.5 * away, 0.0, 1.0);
    vec3 light = mix(ground_color.rgb, sky_color.rgb, up) * ambient
        + sun_color.rgb * (direct * (0.35 + 0.65 * ambient) + 0.35 * surface.w * ambient * max(0.3 - nl, 0.0)) + lamp;

    float f0 = mix(0.045, 1.0, metal), side = 1.0 - nv, side3 = side * side * side;
    float fresnel = f0 + (1.0 - f0) * gloss * side3 * side * side;
    // The square of the cosine between the surface's normal and the way half between eye and sun.
    float both = max(nl + facing, 0.0001), nh = both * both / max(2.0 + 2.0 * dot(v, sun_direction.xyz), 0.0001);
    float e = exp2(11.0 * gloss);
    vec3 shine = sun_color.rgb * (direct * exp2(log2(nh) * 0.5 * e) * (e + 8.0) * (0.16 / 25.0) * (4.0 * f0 + 0.3))
        + surroundings(2.0 * facing * n - v, gloss) * (fresnel * mix(ambient, 1.0, 0.15));
    vec3 sum = base * (1.0 - metal) * light + mix(vec3(1.0), base, metal) * reflection * shine
        + sky_color.rgb * (side3 * 0.22 * ambient * up) + 0.02 * lamp * reflection;
    return with_haze(sum, away);
}
