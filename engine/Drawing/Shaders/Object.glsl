// Vertex part of everything that stands in the world: each corner knows the number of its object.
layout(location = 0) in vec3 in_position;
layout(location = 1) in vec4 in_normal;
layout(location = 2) in vec2 in_uv;
layout(location = 3) in vec4 in_color;
layout(location = 4) in uvec4 in_extras; // baked ambient light, mark, number of the object
uniform samplerBuffer objects;

int object_row() { return int(in_extras.z + in_extras.w * 256u) * 8; }
vec4 object_value(int index) { return texelFetch(objects, object_row() + 3 + index); }

vec3 to_world(vec3 p)
{
    int row = object_row();
    vec4 at = vec4(p, 1.0);
    return vec3(dot(texelFetch(objects, row), at), dot(texelFetch(objects, row + 1), at), dot(texelFetch(objects, row + 2), at));
}

// Right also under uneven and negative scales; no scale at all gives no direction, never a broken one.
vec3 normal_to_world(vec3 n)
{
    int row = object_row();
    vec3 a = texelFetch(objects, row).xyz, b = texelFetch(objects, row + 1).xyz, c = texelFetch(objects, row + 2).xyz;
    vec3 turned = vec3(dot(cross(b, c), n), dot(cross(c, a), n), dot(cross(a, b), n)) * sign(dot(a, cross(b, c)));
    return turned * inversesqrt(max(dot(turned, turned), 1e-36));
}

vec3 to_linear(vec3 c) { return pow(c, vec3(2.2)); }
