// One triangle over the whole target.
uniform vec4 size; // of the target, and one over that of the source
out vec2 uv;
void place()
{
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
