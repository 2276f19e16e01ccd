R"(
// Brings the finished world onto the screen, below a veil of one colour; towards the corners it gets a little darker and more violet.
uniform sampler2D uTexture0;
uniform vec4 uVeil;
uniform float uCorners;
#ifdef VERTEX
layout(location=0) in vec2 aPoint;
out vec2 vPlace;
void main() { vPlace = aPoint * 0.5 + 0.5; gl_Position = vec4(aPoint, 0, 1); }
#else
in vec2 vPlace;
out vec4 pixel;
void main() {
    vec2 off = (vPlace - 0.5) * 2.0;
    float dark = smoothstep(0.75, 1.5, length(off)) * uCorners;
    pixel = vec4(mix(texture(uTexture0, vPlace).rgb, uVeil.rgb, uVeil.a) * mix(vec3(1), vec3(0.70, 0.64, 0.80), dark), 1);
}
#endif
)"
