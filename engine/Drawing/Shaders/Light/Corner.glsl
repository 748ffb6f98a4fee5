// Vertex part of what Light shades.
#include Object
out vec3 normal;
out vec3 to_eye;
out vec3 shade; // place in the shadow picture, and the height above its floor
#ifdef SOFTWARE
flat out vec4 camera_light[5];
#endif

void place(vec3 p, vec3 n)
{
    normal = n;
    to_eye = eye.xyz - p;
    // Above everything where there is no picture.
    shade = vec3((world_to_shadow * vec4(p + n * 0.004, 1.0)).xy, camera_flags.x == 0.0 ? 1.0 : p.y - camera_flags.w);
#ifdef SOFTWARE
    camera_light = vec4[](sun_direction, sun_color, sky_color, ground_color, haze);
#endif
    gl_Position = world_to_clip * vec4(p, 1.0);
}
