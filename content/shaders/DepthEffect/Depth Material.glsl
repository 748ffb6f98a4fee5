// Lights up an object that takes part in the depth effect: a soft rim in _Color. The second pass draws its bare shape.
#object _Color 1 0.8 0.2 0.45
#include Camera
#vertex
#include Object
out vec3 at;
out vec3 normal;
flat out vec4 tint;
void main()
{
    tint = _Color;
    at = to_world(in_position);
    normal = normal_to_world(in_normal.xyz);
    gl_Position = world_to_clip * vec4(at, 1.0);
    gl_Position.z -= 0.0002 * gl_Position.w;
}
#fragment
in vec3 at;
in vec3 normal;
flat in vec4 tint;
out vec4 color;
void main()
{
    float rim = 1.0 - abs(dot(normalize(normal), normalize(eye.xyz - at)));
    float a = min(1.0, tint.a * (0.35 + 0.65 * rim * rim) * (0.8 + 0.2 * sin(eye.w * 5.0)));
    color = vec4(tint.rgb * a, a);
}
#fragment
out vec4 color;
void main() { color = vec4(1.0); }
