R"(
// Pictures, lights, lines and trails: blended, with colours multiplied by their alpha. What each vertex belongs to says how.
uniform mat4 uView;
uniform sampler2D uTexture0;

#ifdef VERTEX
layout(location=0) in vec3 aPoint;
layout(location=1) in vec2 aPlace;
layout(location=2) in vec4 aColour;
layout(location=3) in vec2 aKind;                        // which, and how full a warning is
out vec2 vPlace;
out vec4 vColour;
out vec2 vKind;
void main() {
    vPlace = aPlace, vColour = aColour, vKind = aKind;
    gl_Position = uView * vec4(aPoint, 1);
}
#else
in vec2 vPlace;
in vec4 vColour;
in vec2 vKind;
out vec4 pixel;
void main() {
    int kind = int(vKind.x + 0.5);
    if (kind == 0) {                                     // a picture
        pixel = texture(uTexture0, vPlace) * vColour;
    } else if (kind == 1) {                              // a soft light
        float near = clamp(1.0 - length(vPlace * 2.0 - 1.0), 0.0, 1.0);
        near = near * near * (3.0 - 2.0 * near);
        pixel = vColour * near * near;
    } else if (kind == 2) {                              // a round dot
        float off = length(vPlace * 2.0 - 1.0), soft = fwidth(off) + 0.02;
        pixel = vColour * (1.0 - smoothstep(1.0 - soft, 1.0, off));
    } else if (kind == 3) {                              // plain
        pixel = vColour;
    } else if (kind == 4) {                              // a ribbon: bright along one edge, gone at the other
        float across = vPlace.y;
        pixel = vColour * (0.35 * smoothstep(0.0, 0.6, across) + 0.65 * smoothstep(0.6, 0.9, across)) * (1.0 - 0.6 * smoothstep(0.96, 1.0, across));
    } else {                                             // a warning that fills up: the place counts from its middle, 1 at its edge
        float at = kind == 5 ? length(vPlace) : vPlace.y * 0.5 + 0.5, soft = fwidth(at) + 0.004;
        float edge = kind == 5 ? length(vPlace) : max(abs(vPlace.x), abs(vPlace.y));
        float full = 1.0 - smoothstep(vKind.y - soft, vKind.y + soft, at), front = smoothstep(0.12, 0.0, vKind.y - at) * full;
        float rim = smoothstep(0.93, 0.95, edge);
        // The colour alone would turn brown on grass, so what isn't full yet is paler.
        vec3 colour = mix(vColour.rgb / max(vColour.a, 0.001), vec3(1.0, 0.80, 0.72), 0.55 * (1.0 - max(full, rim)));
        float alpha = min(0.9, max(vColour.a, 0.25) * (1.3 + 1.2 * full + 0.9 * front) + 0.55 * rim);
        pixel = vec4(colour * alpha, alpha);
    }
    if (pixel.a + pixel.r + pixel.g + pixel.b < 0.002) discard;
}
#endif
)"
