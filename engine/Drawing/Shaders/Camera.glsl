layout(std140) uniform Camera
{
    mat4 world_to_clip;
    mat4 world_to_shadow;
    vec4 eye; // w = seconds
    vec4 sun_direction; // to the sun; w = metres without haze
    vec4 sun_color; // w = a lamp at the eye
    vec4 sky_color;
    vec4 ground_color;
    vec4 haze; // w = density
    vec4 picture; // width, height, one over each
    vec4 camera_flags; // x = has a sun shadow, yz = near and far plane, w = height where the shadow picture begins
};
