#vertex
#include Picture/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
out vec4 color;
void main() { color = texture(_MainTex, uv); }
