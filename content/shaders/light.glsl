struct Light
{
    vec4 position;  // w: 1 / range
    vec4 color;
    vec4 direction; // toward where it shines; w: softness of the beam's edge, 0 for a lamp
    vec4 beam;      // cosine of the outer angle, scale to the inner one, near plane of its shadow
    vec4 side;      // its own right; w: above 0 while it shines through a picture, how wide that is at distance 1
    vec4 shadow;    // its row in the shadow map, or -1; how much of each square it uses; soft edges or hard; strength
};
layout(std140) uniform Lights { Light lights[LIGHTS]; };

#if QUALITY > 0
uniform sampler2DShadow sunShadowMap;
uniform sampler2D sunDepths;
uniform sampler2DShadow lampShadowMap;
uniform sampler2D cookie;

const int shadowTaps = QUALITY > 1 ? 20 : 8;

// Points of a disc, evenly spread from its middle outward. They turn from pixel to pixel, so that no steps show.
const vec2 disc[20] = vec2[](
    vec2(0.1581, 0.0000), vec2(-0.2019, 0.1850), vec2(0.0309, -0.3522), vec2(0.2545, 0.3320), vec2(-0.4671, -0.0826),
    vec2(0.4425, -0.2815), vec2(-0.1480, 0.5505), vec2(-0.2822, -0.5434), vec2(0.6124, 0.2236), vec2(-0.6371, 0.2630),
    vec2(0.3071, -0.6563), vec2(0.2269, 0.7235), vec2(-0.6840, -0.3964), vec2(0.8024, -0.1764), vec2(-0.4897, 0.6966),
    vec2(-0.1131, -0.8730), vec2(0.6945, 0.5853), vec2(-0.9346, 0.0386), vec2(0.6817, -0.6784), vec2(-0.0456, 0.9864));
mat2 Turn()
{
    float angle = 6.2831853 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    float c = cos(angle), s = sin(angle);
    return mat2(c, s, -s, c);
}

// Percentage-closer soft shadows (PCSS): the farther the caster, the softer the edge.
float SunShadow(vec3 n, float facing)
{
    vec3 shifted = position + n * (sunShadow.z * sunShadow.y * 2.0);
    vec4 p = toSunShadow * vec4(shifted, 1);
    if (any(greaterThan(abs(p.xyz - 0.5), vec3(0.5))))
        return 1.0;
    if (fogRange.w > 0.0)
        return mix(1.0, texture(sunShadowMap, vec3(p.xy, p.z - 0.001 - 0.002 * (1.0 - facing))), sunShadow.x);
    mat2 turn = Turn();
    mat2 search = turn * (0.3 / sunShadow.z); // The inner eight points reach 0.19 units.
    float depth = 0.0, count = 0.0;
    for (int i = -1; i < 8; ++i) { // First straight ahead, as all others may miss a finger.
        float d = textureLod(sunDepths, i < 0 ? p.xy : p.xy + search * disc[i], 0.0).r;
        if (d < p.z - 0.0005) {
            depth += d;
            count += 1.0;
        }
    }
    if (count == 0.0)
        return 1.0;
    float gap = (p.z - depth / count) * sunShadow.w;
    float radius = clamp(gap * 0.18, 0.018, 0.22) / sunShadow.z;
    mat2 spread = turn * (radius * sqrt(20.0 / float(shadowTaps)));
    float bias = 0.0004 + radius * sunShadow.z / sunShadow.w * (1.0 - facing) * 0.8;
    // From the rim inward, where points count more and more: that leaves little grain at the shadow's edge.
    float seen = 0.0, weights = 0.0;
    for (int i = shadowTaps - 1; i >= 0; --i) {
        float weight = float(shadowTaps - i) - 0.5;
        seen += texture(sunShadowMap, vec3(p.xy + spread * disc[i], p.z - bias)) * weight;
        weights += weight;
        if (i == shadowTaps - 5 && seen == 0.0 && count == 9.0)
            break;
    }
    return mix(1.0, seen / weights, sunShadow.x);
}

// Six views of a lamp lie side by side, one row for each lamp.
float LampSeen(Light light, float side, vec2 p, float depth)
{
    vec2 inSquare = clamp(p, 0.004, 0.996) * light.shadow.y;
    return texture(lampShadowMap, vec3((vec2(side, light.shadow.x) + inSquare) / vec2(6.0, 4.0), depth));
}

float LampShadow(Light light, vec3 fromLamp, vec3 n)
{
    fromLamp += n * 0.03;
    vec3 size = abs(fromLamp);
    float depth = max(size.x, max(size.y, size.z));
    vec2 p;
    float side;
    if (depth == size.x)
        side = fromLamp.x > 0.0 ? 0.0 : 1.0, p = fromLamp.zy * vec2(fromLamp.x > 0.0 ? -1.0 : 1.0, 1.0);
    else if (depth == size.y)
        side = fromLamp.y > 0.0 ? 2.0 : 3.0, p = fromLamp.xz * vec2(1.0, fromLamp.y > 0.0 ? -1.0 : 1.0);
    else
        side = fromLamp.z > 0.0 ? 4.0 : 5.0, p = fromLamp.xy * vec2(fromLamp.z > 0.0 ? 1.0 : -1.0, 1.0);
    float near = light.beam.z, far = 1.0 / light.position.w;
    float stored = (far + near) / (far - near) * 0.5 + 0.5 - far * near / ((far - near) * (depth - 0.02));
    p = p / depth * 0.5 + 0.5;
    if (light.shadow.z == 0.0)
        return mix(1.0, LampSeen(light, side, p, stored), light.shadow.w);
    mat2 spread = Turn() * (0.016 * sqrt(20.0 / float(shadowTaps)));
    float seen = 0.0, weights = 0.0;
    for (int i = shadowTaps - 1; i >= 0; --i) {
        float weight = float(shadowTaps - i) - 0.5;
        seen += LampSeen(light, side, p + spread * disc[i], stored) * weight;
        weights += weight;
        // Where the rim of the disc is all light or all dark, so is the rest.
        if (i == shadowTaps - 5 && (seen == 0.0 || seen == weights))
            break;
    }
    return mix(1.0, seen / weights, light.shadow.w);
}
#endif

#if QUALITY > 0
vec3 ThroughCookie(Light light, vec3 fromLamp)
{
    vec3 up = cross(light.direction.xyz, light.side.xyz);
    vec2 p = vec2(dot(fromLamp, light.side.xyz), dot(fromLamp, up)) / dot(fromLamp, light.direction.xyz);
    vec4 seen = texture(cookie, p / light.side.w * 0.5 + 0.5);
    return Linear(seen.rgb) * seen.a;
}
#endif

vec3 Ambient(vec3 direction)
{
    float up = direction.y;
    return mix(ambientEquator.rgb, up > 0.0 ? ambientSky.rgb : ambientGround.rgb, abs(up));
}

#ifdef REFLECTIONS
uniform sampler2D reflection; // All directions, as in a sky.
vec3 Mirrored(vec3 d)
{
    vec2 at = vec2(atan(d.x, d.z) / 6.2831853 + 0.5, asin(clamp(d.y, -1.0, 1.0)) / 3.14159265 + 0.5);
    return Linear(textureLod(reflection, at, (1.0 - surface.x) * 6.0).rgb);
}
#else
vec3 Mirrored(vec3 direction)
{
    float up = direction.y;
    return mix(mirroredEquator.rgb, up > 0.0 ? mirroredSky.rgb : mirroredGround.rgb, sqrt(abs(up)));
}
#endif

// Tone mapping: bright parts bend softly toward white instead of being cut off.
vec3 Toned(vec3 c)
{
    vec3 over = max(c - 0.55, 0.0);
    return min(c, 0.55) + 0.45 * over / (over + 0.45);
}

// However near a lamp is, what it lights keeps its colours, and darkens softly where it turns away.
vec3 Bounded(vec3 received, float cosine)
{
    vec3 over = max(received - 0.7, 0.0);
    return min(min(received, 0.7) + 0.8 * over / (over + 0.8), cosine * 3.0);
}

// Eyes make up for a light's colour where it would change that of a thing: by night wood would be grey and teal blue, by
// day a blue ceiling grey. Light of its own colour, and warm light on white, keeps all its mood.
vec3 Perceived(vec3 light, vec3 matte)
{
    const vec3 bright = vec3(0.21, 0.72, 0.07);
    float grey = dot(light, bright), own = dot(matte, bright);
    vec3 mood = light - grey, hue = (matte - own) / max(own, 0.0001);
    float change = length(hue) - dot(hue, mood) * inversesqrt(max(dot(mood, mood), 1e-8));
    // From blue to the pink of dusk; and a lamp that turns pale green to lime.
    float cool = max(mood.b - mood.r, 0.0) * 2.0 + max(min(mood.r, mood.b) - mood.g, 0.0) * 4.0;
    float onWhite = min(cool / max(grey, 0.0001), 1.0) * (0.8 - length(hue));
    float onGreen = min((hue.g - hue.r) * 5.0, 1.0) * 0.5;
    return mix(light, vec3(grey), clamp(max(change * 0.6, max(onWhite, onGreen)), 0.0, 0.8));
}

// Eyes that are used to the dark see white as white, and pale walls as pale; beside a lamp that needs no help.
vec3 Whitened(vec3 light, vec3 matte, float lamplight)
{
    float least = min(matte.r, min(matte.g, matte.b)), most = max(matte.r, max(matte.g, matte.b));
    float white = smoothstep(0.5, 0.75, least / max(most, 0.0001)) * smoothstep(0.2, 0.6, most);
    white = max(white, 0.4 * smoothstep(0.25, 0.6, dot(matte, vec3(0.21, 0.72, 0.07))));
    return light * (1.0 + white * min(ambientSky.w * 0.8, 1.4) / (1.0 + lamplight * 2.0));
}

// However much light falls on skin, it keeps its colour: a hand beside a lamp would be white as bone.
vec3 Unbleached(vec3 shown, vec3 matte)
{
    const float knee = 0.85, room = 0.5;
    float rosy = smoothstep(0.3, 0.45, 1.0 - matte.g / max(matte.r, 0.0001));
    float most = max(shown.r, max(shown.g, shown.b)), over = max(most - knee, 0.0);
    float kept = (min(most, knee) + room * over / (over + room)) / max(most, 0.0001);
    return shown * mix(1.0, kept, rosy);
}

vec3 Lighted(vec3 color, vec3 n)
{
    vec3 toEye = normalize(eye.w > 0.0 ? eye.xyz - position : -viewForward.xyz);
    if (!gl_FrontFacing)
        n = -n;
    float shine = surface.x, metal = surface.y;
    // In a fold of bent cloth a normal can point away from whoever sees it, and the fold would glow.
    float toward = dot(n, toEye);
    n -= toEye * min(toward * 2.0, 0.0);
    float facing = min(abs(toward), 1.0);
    float edge = (1.0 - facing) * (1.0 - facing);
    vec3 matte = color * (1.0 - metal);
    vec3 mirror = mix(vec3(0.04), color, metal);

    vec3 ambient = Ambient(n);
    // Cloth shimmers where one looks along it, less in the dark; enamel mirrors what is around.
    vec3 light = ambient * (color * 0.7 + 0.08) * edge * edge * (1.0 - shine) * 0.9 / (1.0 + ambientSky.w);
    vec3 fresnel = mirror + (1.0 - mirror) * edge * edge * edge * shine;
#if QUALITY > 0
    light += Mirrored(reflect(-toEye, n)) * fresnel * shine * shine * fogRange.z;
#else
    light += ambient * fresnel * shine * shine * fogRange.z;
#endif

    // Two loops, as drawing in software pays for every branch in each turn.
    float sharpness = emission.w * 1.442695, strength = (emission.w + 8.0) * 0.125 * shine;
    vec3 all = vec3(0);
    int suns = int(viewForward.w);
    for (int i = 0; i < suns; ++i) {
        vec3 toLight = -lights[i].direction.xyz;
        float cosine = max(dot(n, toLight), 0.0);
        vec3 received = lights[i].color.rgb * cosine;
#if QUALITY > 0
        if (i == 0 && sunShadow.x > 0.0 && cosine > 0.0)
            received *= SunShadow(n, cosine);
#endif
        float gleam = exp2((dot(n, normalize(toLight + toEye)) - 1.0) * sharpness) * strength;
        light += received * fresnel * gleam;
        all += received;
    }
    float lamplight = 0.0;
    for (int i = 0; i < int(bits.w); ++i) {
        int which = int((i < 4 ? bits.x >> uint(i * 8) : bits.y >> uint((i - 4) * 8)) & 255u);
        vec3 way = lights[which].position.xyz - position;
        float squared = dot(way, way);
        vec3 toLight = way * inversesqrt(max(squared, 1e-8));
        float cosine = max(dot(n, toLight), 0.0);
        float share = squared * lights[which].position.w * lights[which].position.w;
        float fade = max(1.0 - share * share, 0.0);
        vec3 received = Bounded(lights[which].color.rgb * (cosine * fade * fade / max(squared, 0.3)), cosine);
        if (lights[which].direction.w > 0.0) {
            float inside = dot(-toLight, lights[which].direction.xyz) - lights[which].beam.x;
            received *= smoothstep(0.0, 1.0, inside * lights[which].beam.y);
#if QUALITY > 0
            if (lights[which].side.w > 0.0)
                received *= ThroughCookie(lights[which], -way);
#endif
        }
#if QUALITY > 0
        if (lights[which].shadow.x >= 0.0 && cosine > 0.0)
            received *= LampShadow(lights[which], -way, n);
        float gleam = exp2((dot(n, normalize(toLight + toEye)) - 1.0) * sharpness) * strength;
        light += received * fresnel * gleam;
#endif
        all += received;
        lamplight += received.r + received.g;
    }
    // Eyes that are used to a lamp hardly see the blue of the night beside its light.
    all += ambient / (1.0 + lamplight * ambientSky.w);
    return light + Unbleached(matte * Perceived(Whitened(all, matte, lamplight), matte), matte);
}
