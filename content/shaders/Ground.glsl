// The floor that a course stands on: one tile, the sun with its shadows, no mirror.
#include Camera
#vertex
#include Light/Corner
out vec2 uv;
void main()
{
    uv = in_uv;
    place(to_world(in_position), vec3(0.0, 1.0, 0.0));
}
#fragment
#include Light
uniform sampler2D _MainTex;
in vec2 uv;
out vec4 color;
void main()
{
    float away = length(to_eye), side = 1.0 - clamp(to_eye.y / away, 0.0, 1.0);
    vec3 light = sky_color.rgb + sun_color.rgb * sun_direction.y * sunlit(normal);
    vec3 sum = texture(_MainTex, uv).rgb * light + sky_color.rgb * (side * side * side * 0.22);
    color = vec4(finish(with_haze(sum, away)), 1.0);
}
