R"(
// Everything that stands in the world and the ground below it. One source for models with their ink outlines, GROUND, SHADOW
// for depth alone, and HIDDEN for what shows through. FADING ones may be partly gone and ground may have POOLS, which costs more.
uniform mat4 uView, uSunView;                            // to the screen, to the shadow map
uniform vec3 uEye, uToSun, uSun, uSky, uEarth, uRim, uFog, uFogRange;        // colours are linear; near, far, most
uniform vec4 uLamp;                                      // where, and how far it reaches
uniform vec3 uLampColour;
uniform vec2 uPixel;                                     // of the screen, in clip space
uniform float uLine, uShadowStep, uPoolGlow, uFlow, uTime;
uniform float uDither;                                   // 1 where a pixel has one sample, and is there or isn't
uniform highp sampler2D uTexture0;                       // three texels a node: the rows of its pose
uniform sampler2DShadow uTexture1;
uniform sampler2D uTexture2;                             // how the ground is painted, see paint.glsl

#ifdef VERTEX

#ifdef GROUND
layout(location=0) in vec2 aPoint;
layout(location=1) in vec2 aPlace;                       // in the painted picture
layout(location=2) in vec4 aGrass; layout(location=3) in vec4 aGrassLight; layout(location=4) in vec4 aGrassDark;
layout(location=5) in vec4 aPath; layout(location=6) in vec4 aPathEdge;
layout(location=7) in vec4 aPool; layout(location=8) in vec4 aPoolEdge; layout(location=9) in vec4 aBank;
out vec3 vGrass, vGrassLight, vGrassDark, vPath, vPathEdge, vPool, vPoolEdge, vBank;
out vec2 vPlace;
#else
layout(location=0) in vec3 aPoint; layout(location=1) in vec4 aNormal;
layout(location=2) in vec4 aHull;                        // the normal smoothed over hard edges; the outline goes that way
layout(location=3) in vec4 aColour;                      // and the baked shade
layout(location=4) in vec4 aSurface;                     // node, gloss, glow / 4, is a part of the outline
layout(location=5) in vec4 iPlace;                       // first node, 1 if its parts move, width of the outline, grey
layout(location=6) in vec4 iTint;                        // and how much of it is there
layout(location=7) in vec4 iLight;                       // added; and the strength of the band that wanders over it
layout(location=8) in vec4 iChange;                      // embers creeping over it, phase of the band, 1 / its height, its foot
#endif

out vec3 vPoint, vNormal, vSunPoint, vAdded;
out vec4 vColour, vSurface;                              // gloss, glow, is outline, how much of it is there
out vec4 vChange;

vec3 Linear(vec3 c) { return pow(c, vec3(2.2)); }

void main() {
#ifdef GROUND
    vPoint = vec3(aPoint.x, 0, aPoint.y);
    vNormal = vec3(0, 1, 0);
    vPlace = aPlace;
    vColour = vec4(1), vSurface = vec4(0, 0, 0, 1), vAdded = vec3(0), vChange = vec4(0);
    vGrass = Linear(aGrass.rgb), vGrassLight = Linear(aGrassLight.rgb), vGrassDark = Linear(aGrassDark.rgb);
    vPath = Linear(aPath.rgb), vPathEdge = Linear(aPathEdge.rgb);
    vPool = Linear(aPool.rgb), vPoolEdge = Linear(aPoolEdge.rgb), vBank = Linear(aBank.rgb);
#else
    int row = (int(iPlace.x) + int(aSurface.x * 255.0 + 0.5) * int(iPlace.y)) * 3;
    ivec2 at = ivec2(row % 768, row / 768);
    vec4 x = texelFetch(uTexture0, at, 0), y = texelFetch(uTexture0, at + ivec2(1, 0), 0), z = texelFetch(uTexture0, at + ivec2(2, 0), 0);
    vec4 point = vec4(aPoint, 1);
    vPoint = vec3(dot(x, point), dot(y, point), dot(z, point));
    vNormal = vec3(dot(x.xyz, aNormal.xyz), dot(y.xyz, aNormal.xyz), dot(z.xyz, aNormal.xyz));
    vec3 colour = Linear(aColour.rgb) * iTint.rgb;
    vColour = vec4(mix(colour, vec3(dot(colour, vec3(0.3, 0.55, 0.15))) * vec3(0.98, 0.97, 1.06), iPlace.w), aColour.a);
    vSurface = vec4(aSurface.y, aSurface.z * 4.0, aSurface.w, iTint.a);
    float band = fract(uFlow + iChange.y) * 4.0 - 1.5 - dot(aPoint, vec3(0.8, 1.0, 0.0)) * iChange.z;
    vAdded = iLight.rgb + iLight.a * smoothstep(0.3, 0.0, abs(band));
    vChange = vec4(iChange.x, aPoint);
    if (iChange.x < 0.0) {                               // a light that rises over it
        float height = (aPoint[int(iChange.y)] - iChange.w) * iChange.z;
        vSurface.w *= clamp(1.0 - height, 0.0, 1.0);
        vAdded = iLight.rgb;
        vColour.rgb = vec3(0);
    }
#endif

#ifdef SHADOW
    gl_Position = uSunView * vec4(vPoint, 1);
    vSunPoint = vec3(0);
#else
    gl_Position = uView * vec4(vPoint, 1);
    vSunPoint = (uSunView * vec4(vPoint + uToSun * 0.03 + vNormal * 0.02, 1)).xyz * 0.5 + 0.5;
#endif
#if !defined(GROUND) && !defined(SHADOW)
    if (aSurface.w > 0.5) {
        vec3 hull = vec3(dot(x.xyz, aHull.xyz), dot(y.xyz, aHull.xyz), dot(z.xyz, aHull.xyz));
        vec2 way = (mat3(uView) * hull).xy / uPixel;
        gl_Position.xy += way / max(length(way), 1e-4) * uPixel * uLine * iPlace.z * gl_Position.w;
        gl_Position.z += 0.0004 * gl_Position.w;
        if (iPlace.z <= 0.0) gl_Position = vec4(2, 2, 2, 1);                 // no outline: all its corners in one place outside
    }
#endif
}

#else

in vec3 vPoint, vNormal, vSunPoint, vAdded;
in vec4 vColour, vSurface, vChange;
out vec4 pixel;

// A thing that fades loses its samples one by one: it needs no order, and its shadow fades with it.
float Threshold() {
    ivec2 p = ivec2(gl_FragCoord.xy) & 3;
    int i = p.x + p.y * 4;
    float rank[16] = float[16](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);
    return (rank[i] + 0.5) / 16.0;
}

float Hash(vec3 p) { p = fract(p * 0.3183 + 0.1); p *= 17.0; return fract(p.x * p.y * p.z * (p.x + p.y + p.z)); }
float Noise(vec3 p) {
    vec3 i = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(mix(Hash(i), Hash(i + vec3(1, 0, 0)), f.x), mix(Hash(i + vec3(0, 1, 0)), Hash(i + vec3(1, 1, 0)), f.x), f.y),
               mix(mix(Hash(i + vec3(0, 0, 1)), Hash(i + vec3(1, 0, 1)), f.x), mix(Hash(i + vec3(0, 1, 1)), Hash(i + vec3(1, 1, 1)), f.x), f.y), f.z);
}

#ifdef GROUND
in vec3 vGrass, vGrassLight, vGrassDark, vPath, vPathEdge, vPool, vPoolEdge, vBank;
in vec2 vPlace;
vec3 Painted(out vec3 glow, out float shade) {
    vec4 m = texture(uTexture2, vPlace);
    float path = (m.r - 0.5) * 0.5;                      // metres inside
    const float soft = 0.012;
    vec3 c = mix(mix(vGrass, vGrassLight, smoothstep(0.58, 0.61, m.g)), vGrassDark, smoothstep(0.34, 0.31, m.g));
    c = mix(c, vGrassDark * 0.82, smoothstep(-0.09 - soft, -0.09 + soft, path) * 0.75);                // the lip of the grass
    vec3 way = mix(vPath, vPath * vec3(0.93, 0.90, 0.90), smoothstep(0.52, 0.55, m.g));
    c = mix(c, mix(vPathEdge, way, smoothstep(0.0, 0.15, path)), smoothstep(-soft, soft, path));
    shade = m.a;
    glow = vec3(0);
#ifdef POOLS
    float pool = m.b - 0.5;
    if (pool < -0.49) return c;
    float inside = smoothstep(-soft, soft, pool);
    vec2 wave = vPoint.xz * 2.1 + vec2(uTime * 0.3, uTime * 0.17);
    float ripple = smoothstep(0.52, 0.58, sin(wave.x + sin(wave.y * 0.7)) * sin(wave.y * 1.3 + sin(wave.x * 0.6)));
    vec3 water = mix(vPoolEdge, mix(vPool, vPoolEdge, ripple * 0.35), smoothstep(0.05, 0.09, pool));
    glow = uPoolGlow * (water * inside * 0.6 + vPoolEdge * 0.4 * smoothstep(-0.5, -0.05, pool) * (1.0 - inside));
    c = mix(mix(c, vBank, smoothstep(-0.13 - soft, -0.13 + soft, pool)), water, inside);
#endif
    return c;
}
#endif

float Sunlit() {
    float t = uShadowStep;
#ifdef SOFT
    t *= 1.1;
    return 0.25 * (texture(uTexture1, vSunPoint + vec3(-t, -0.4 * t, 0)) + texture(uTexture1, vSunPoint + vec3(0.4 * t, -t, 0)) +
                   texture(uTexture1, vSunPoint + vec3(t, 0.4 * t, 0)) + texture(uTexture1, vSunPoint + vec3(-0.4 * t, t, 0)));
#else
    t *= 0.8;
    return 0.5 * (texture(uTexture1, vSunPoint + vec3(t, -t, 0)) + texture(uTexture1, vSunPoint + vec3(-t, t, 0)));
#endif
}

// The power of 1 / 2.2, for less; wrong by half a step of 255 at most.
vec3 Shown(vec3 linear) {
    linear = clamp(linear, 0.0, 1.0);
    vec3 root = sqrt(linear);
    return 1.00818 * root + 0.06973 * sqrt(root) - 0.07981 * linear;
}

void main() {
#if defined(SHADOW) && defined(FADING)
    if (min(vSurface.w, vChange.x > 0.0 ? vChange.x : 1.0) < Threshold()) discard;
#endif
#ifdef HIDDEN
    pixel = vec4(vAdded, 0.55);
#elif !defined(SHADOW)
    float presence = 1.0;
#ifdef FADING
    if (vSurface.w < (vSurface.z > 0.5 ? 0.999 : Threshold()) * uDither) discard;                // a fading outline would be dashed
    if (vSurface.w < 0.999) presence = vSurface.w + (Threshold() - 0.5) * 0.25;
#endif
    vec3 toEye = uEye - vPoint;
    float far = length(toEye);
    toEye /= far;
    float fog = smoothstep(uFogRange.x, uFogRange.y, far) * uFogRange.z;
    vec3 albedo = vColour.rgb, normal = normalize(vNormal), glow = vAdded;
    float shade = vColour.a;

#ifdef GROUND
    albedo = Painted(glow, shade);
#else
#ifdef FADING
    if (vChange.x > 0.0) {                               // embers: first the dark crust, at its edge the fire
        float here = vChange.x * 1.15 - Noise(vChange.yzw * 9.0) * 0.7 - Noise(vChange.yzw * 23.0) * 0.3;
        if (here < 0.0) discard;
        float burning = smoothstep(0.16, 0.0, here);
        albedo = vec3(0.05, 0.03, 0.05);
        glow += mix(vec3(0.30, 0.02, 0.03) * Noise(vChange.yzw * 14.0 + uTime), vec3(1.6, 0.55, 0.10), burning);
    }
#endif
    if (vSurface.z > 0.5) {
        pixel = vec4(Shown(mix(albedo * vec3(0.10, 0.08, 0.13) + glow * 0.5, uFog, fog * 0.6)), presence);
        return;
    }
#endif

    float lit = clamp(dot(normal, uToSun) * 0.88 + 0.12, 0.0, 1.0) * Sunlit();
    vec3 c = albedo * (uSun * lit * mix(0.55, 1.0, shade) + mix(uEarth, uSky, normal.y * 0.5 + 0.5) * shade);
    vec3 toLamp = uLamp.xyz - vPoint;
    float lampFar = length(toLamp), near = clamp(1.0 - lampFar / max(uLamp.w, 0.001), 0.0, 1.0);
    c += albedo * uLampColour * near * near * clamp(dot(normal, toLamp / max(lampFar, 0.001)) * 0.7 + 0.3, 0.0, 1.0) * shade;

#ifndef GROUND
    float edge = 1.0 - max(dot(normal, toEye), 0.0);
    c += uRim * edge * edge * edge * clamp(normal.y + 0.35, 0.0, 1.0) * shade * (0.35 + albedo);
    float spark = pow(max(dot(normal, normalize(toEye + uToSun)), 0.0), 40.0) * 0.8;
    c += vSurface.x * (spark * lit * uSun + albedo * uSky * 0.9 * smoothstep(0.1, 0.9, reflect(-toEye, normal).y));
    c = mix(c, albedo, min(vSurface.y, 1.0)) + albedo * max(vSurface.y - 1.0, 0.0);
#endif
    pixel = vec4(Shown(mix(c + glow, uFog, fog)), presence);
#endif
}

#endif
)"
