// A whole piece of track in one flat colour, for maps of speed and damage. It is matt: a paler red would be another value.
#object _AlbedoColor 1 1 1 1
#include Camera
#vertex
#include Light/Corner
out vec4 own;
void main()
{
    place(to_world(in_position), normal_to_world(in_normal.xyz));
    own = vec4(to_linear(mix(vec3(0.8), _AlbedoColor.rgb, 0.85)), float(in_extras.x) / 255.0);
}
#fragment
#include Light
in vec4 own;
out vec4 color;
void main() { color = vec4(finish(lit(own.rgb, own.a, vec4(0.5, 0.0, 0.0, 0.4))), 1.0); }
