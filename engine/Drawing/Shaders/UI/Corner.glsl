layout(location = 0) in vec2 in_position;
layout(location = 1) in vec2 in_uv;
layout(location = 2) in vec4 in_color;
uniform vec2 pixels; // 2 / size of the picture
uniform vec3 canvas; // middle of the picture in pixels, canvas units a pixel
out vec2 uv;
out vec4 tint;
out vec2 at; // in pixels

void place()
{
    at = in_position;
    uv = in_uv;
    tint = vec4(in_color.rgb * in_color.a, in_color.a);
    gl_Position = vec4(in_position * pixels - 1.0, 0.0, 1.0);
}

vec2 to_canvas() { return (in_position - canvas.xy) * canvas.z; }
