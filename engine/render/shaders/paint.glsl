R"(
// Paints the map of a piece of ground. Red: 0.5 + 2 x metres inside a path; blue: 0.5 + metres inside a pool; green: patches of
// tone; alpha: light that reaches the ground under what stands there. Drawn with the largest value of red and blue, and with
// alpha multiplied.
uniform vec4 uMap;                                       // lower corner, 1 / size
uniform float uKind;                                     // 0 tones, 1 path, 2 pool, 3 contact shade

#ifdef VERTEX
layout(location=0) in vec2 aPoint;                       // on the ground
layout(location=1) in vec4 aStroke;                      // from, to
layout(location=2) in float aRadius;
out vec2 vPoint;
flat out vec4 vStroke;
flat out float vRadius;
void main() {
    vPoint = aPoint, vStroke = aStroke, vRadius = aRadius;
    gl_Position = vec4((aPoint - uMap.xy) * uMap.zw * 2.0 - 1.0, 0, 1);
}
#else
in vec2 vPoint;
flat in vec4 vStroke;
flat in float vRadius;
out vec4 pixel;

float Hash(vec2 p) {
    uint n = uint(int(p.x) + 4096) * 1973u + uint(int(p.y) + 4096) * 9277u + 26699u;
    n = (n << 13u) ^ n;
    n = n * (n * n * 15731u + 789221u) + 1376312589u;
    return float(n & 0x7fffffffu) / 2147483647.0;
}
float Noise(vec2 p) {
    vec2 i = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(Hash(i), Hash(i + vec2(1, 0)), f.x), mix(Hash(i + vec2(0, 1)), Hash(i + vec2(1, 1)), f.x), f.y);
}

void main() {
    if (uKind < 0.5) {
        vec2 p = vPoint * 0.55 + 40.0;
        float tone = 0.55 * Noise(p) + 0.3 * Noise(p * 2.1 + 7.0) + 0.15 * Noise(p * 4.3 + 3.0);
        pixel = vec4(0, clamp((tone - 0.25) * 2.0, 0.0, 1.0), 0, 1);
        return;
    }
    vec2 way = vStroke.zw - vStroke.xy, from = vPoint - vStroke.xy;
    float off = length(from - way * clamp(dot(from, way) / max(dot(way, way), 1e-6), 0.0, 1.0));
    if (uKind > 2.5) {
        float near = clamp(1.0 - off / vRadius, 0.0, 1.0);
        pixel = vec4(1, 1, 1, 1.0 - 0.5 * near * near * (3.0 - 2.0 * near));
        return;
    }
    // A hand that draws never draws a straight edge.
    float edge = off - vRadius + (Noise(vPoint * 1.5) - 0.5) * 0.34 + (Noise(vPoint * 3.6 + 9.0) - 0.5) * 0.10;
    pixel = uKind < 1.5 ? vec4(clamp(0.5 - edge * 2.0, 0.0, 1.0), 0, 0, 0) : vec4(0, 0, clamp(0.5 - edge, 0.0, 1.0), 0);
}
#endif
)"
