// The interface: pixels from the bottom left, colours as they are stored.
// A little sharper than the size asks for: small icons keep their edges.
#vertex
#include UI/Corner
void main() { place(); }
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 color;
void main() { color = texture(_MainTex, uv, -0.7) * tint; }
