// The garage's floor: dark glass over the mirrored room, more of a mirror the flatter one looks at it, bright under the lamp, with two
// rings of light.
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
    float mirror = 0.10 + 0.55 * flat_view * flat_view * flat_view;
    vec3 glass = mix(vec3(0.05, 0.10, 0.13), vec3(0.26, 0.34, 0.38), exp(-radius * radius * 40.0));
    float lit = ring(radius, 0.120, 0.0008) + ring(radius, 0.135, 0.0003);
    color = mix(vec4(glass, 1.0) * (1.0 - mirror), vec4(1.0, 0.81, 0.14, 1.0), lit);
}
