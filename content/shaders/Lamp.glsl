// The glow of a small lamp: a quad that faces the eye and adds light. _Color1 is its core, _Color2 the halo, _Color3 a level streak.
#object _Enable 1 0 0 0
#object _Color1 0 0 0 0
#object _Color2 0 0 0 0
#object _Color3 0 0 0 0
#include Camera
#vertex
#include Object
out vec2 place;
flat out vec3 core;
flat out vec3 halo;
flat out vec3 streak;
void main()
{
    vec3 middle = to_world(vec3(0.0)), to_eye = normalize(eye.xyz - middle);
    vec3 right = normalize(cross(to_eye, vec3(0.0, 1.0, 0.0001))), up = cross(right, to_eye);
    // Lamps shine backwards; from the side they fade.
    float seen = smoothstep(-0.1, 0.45, dot(normal_to_world(vec3(0.0, 0.0, -1.0)), to_eye));
    float size = length(to_world(vec3(1.0, 0.0, 0.0)) - middle) * _Enable.x;
    place = in_uv * 2.0 - 1.0;
    core = _Color1.rgb * seen;
    halo = _Color2.rgb * seen;
    streak = _Color3.rgb * seen;
    // A little nearer, or the body would cut the glow in two.
    gl_Position = world_to_clip * vec4(middle + (right * in_position.x + up * in_position.y + to_eye * 0.006) * size, 1.0);
}
#fragment
in vec2 place;
flat in vec3 core;
flat in vec3 halo;
flat in vec3 streak;
out vec4 color;
void main()
{
    float near = max(1.0 - length(place), 0.0);
    color = vec4(core * pow(near, 7.0) + halo * near * near + streak * near * exp(-90.0 * place.y * place.y), 0.0);
}
