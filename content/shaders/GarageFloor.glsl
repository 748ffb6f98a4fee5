// The garage's floor: dark glass over the mirrored machine, brighter under the lamp and towards the wall, with two rings of light.
#include Camera
#vertex
#include Object
out vec2 place;
out vec3 to_eye;
void main()
{
    vec3 at = to_world(in_position);
    place = in_position.xz;
    to_eye = eye.xyz - at;
    gl_Position = world_to_clip * vec4(at, 1.0);
}
#fragment
in vec2 place;
in vec3 to_eye;
out vec4 color;
// How much of this pixel the ring covers: as triangles, rings this fine break into dashes.
float ring(float radius, float at, float half_width)
{
    float pixel = length(vec2(dFdx(radius), dFdy(radius))) + 1e-6, away = abs(radius - at);
    return (min(away + 0.75 * pixel, half_width) - clamp(away - 0.75 * pixel, -half_width, half_width)) / (1.5 * pixel);
}
void main()
{
    float radius = length(place), flat_view = 1.0 - abs(normalize(to_eye).y);
    float sheen = 0.55 * flat_view * flat_view * flat_view + 0.35 * exp(-radius * radius * 22.0);
    vec3 glass = mix(vec3(0.16, 0.19, 0.26), vec3(0.44, 0.46, 0.54), sheen);
    float lit = ring(radius, 0.120, 0.0008) + ring(radius, 0.135, 0.0003);
    color = mix(vec4(glass, 1.0) * 0.8, vec4(1.0, 0.81, 0.14, 1.0), lit);
}
