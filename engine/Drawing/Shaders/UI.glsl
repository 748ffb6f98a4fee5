// The interface: pixels from the bottom left, colours as they are stored.
#vertex
#include UI/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 color;
void main() { color = texture(_MainTex, uv) * tint; }
