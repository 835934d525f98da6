struct Light
{
    vec4 position;  // w: 1 / range
    vec4 color;     // w: its place among the lamps with shadows, or -1
    vec4 direction; // toward where it shines; w: softness of the beam's edge, 0 for a lamp
    vec4 beam;      // cosine of the outer angle, scale to the inner one, shadow strength, near plane
};
layout(std140) uniform Lights { Light lights[LIGHTS]; };

#if QUALITY > 0
uniform sampler2DShadow sunShadowMap;
uniform sampler2D sunDepths;
uniform sampler2DShadow lampShadowMap;

const int shadowTaps = QUALITY > 1 ? 20 : 8;

// Points of a disc, evenly spread, turned differently from pixel to pixel.
vec2 OnDisc(int i, int count, float turn)
{
    float angle = float(i) * 2.39996323 + turn;
    return vec2(cos(angle), sin(angle)) * sqrt((float(i) + 0.5) / float(count));
}
float Turn() { return 6.2831853 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))); }

// The farther the thing that casts a shadow, the softer its edge, as under a large window.
float SunShadow(vec3 n, float facing)
{
    vec3 shifted = position + n * (sunShadow.z * sunShadow.y * 2.0);
    vec4 p = toSunShadow * vec4(shifted, 1);
    if (any(greaterThan(abs(p.xyz - 0.5), vec3(0.5))))
        return 1.0;
    float turn = Turn();
    float reach = 0.12 * 1.6 / sunShadow.z;
    float depth = 0.0, count = 0.0;
    for (int i = 0; i < 8; ++i) {
        float d = textureLod(sunDepths, p.xy + OnDisc(i, 8, turn) * reach, 0.0).r;
        if (d < p.z - 0.0005) {
            depth += d;
            count += 1.0;
        }
    }
    if (count == 0.0)
        return 1.0;
    float gap = (p.z - depth / count) * sunShadow.w;
    float radius = clamp(gap * 0.14, 0.014, 0.19) / sunShadow.z;
    float seen = 0.0;
    float bias = 0.0004 + radius * sunShadow.z / sunShadow.w * (1.0 - facing) * 0.8;
    for (int i = 0; i < shadowTaps; ++i)
        seen += texture(sunShadowMap, vec3(p.xy + OnDisc(i, shadowTaps, turn) * radius, p.z - bias));
    return mix(1.0, seen / float(shadowTaps), sunShadow.x);
}

// Six views of a lamp lie side by side, one row for each lamp.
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
    float near = light.beam.w, far = 1.0 / light.position.w;
    float stored = (far + near) / (far - near) * 0.5 + 0.5 - far * near / ((far - near) * (depth - 0.02));
    float turn = Turn(), seen = 0.0;
    for (int i = 0; i < shadowTaps; ++i) {
        vec2 q = clamp(p / depth * 0.5 + 0.5 + OnDisc(i, shadowTaps, turn) * 0.013, 0.003, 0.997);
        seen += texture(lampShadowMap, vec3((vec2(side, light.color.w) + q) / vec2(6.0, 4.0), stored));
    }
    return mix(1.0, seen / float(shadowTaps), light.beam.z);
}
#endif

vec3 Ambient(vec3 direction)
{
    float up = direction.y;
    return mix(ambientEquator.rgb, up > 0.0 ? ambientSky.rgb : ambientGround.rgb, abs(up));
}

vec3 Mirrored(vec3 direction)
{
    float up = direction.y;
    return mix(mirroredEquator.rgb, up > 0.0 ? mirroredSky.rgb : mirroredGround.rgb, sqrt(abs(up)));
}

// Bright parts bend softly toward white instead of being cut off.
vec3 Toned(vec3 c)
{
    vec3 over = max(c - 0.55, 0.0);
    return min(c, 0.55) + 0.45 * over / (over + 0.45);
}

vec3 Lighted(vec3 color, vec3 n)
{
    vec3 toEye = normalize(eye.w > 0.0 ? eye.xyz - position : -viewForward.xyz);
    if (!gl_FrontFacing)
        n = -n;
    float shine = surface.x, metal = surface.y;
    float facing = clamp(dot(n, toEye), 0.0, 1.0);
    float edge = (1.0 - facing) * (1.0 - facing);
    vec3 matte = color * (1.0 - metal);
    vec3 mirror = mix(vec3(0.04), color, metal);

    vec3 ambient = Ambient(n);
    vec3 light = matte * ambient;
    // Cloth shimmers where one looks along it; enamel mirrors what is around.
    light += ambient * (color * 0.7 + 0.08) * edge * edge * (1.0 - shine) * 0.9;
    vec3 fresnel = mirror + (1.0 - mirror) * edge * edge * edge * shine;
#if QUALITY > 0
    light += Mirrored(reflect(-toEye, n)) * fresnel * shine * shine * fogRange.z;
#else
    light += ambient * fresnel * shine * shine * fogRange.z;
#endif

    float sharpness = emission.w, strength = (sharpness + 8.0) * 0.125 * shine;
    int suns = int(viewForward.w);
    int count = suns + int(bits.w);
    for (int i = 0; i < count; ++i) {
        int which = i;
        if (i >= suns) {
            int k = i - suns;
            which = int((k < 4 ? bits.x >> uint(k * 8) : bits.y >> uint((k - 4) * 8)) & 255u);
        }
        vec3 toLight, received = lights[which].color.rgb;
        if (i < suns) {
            toLight = -lights[which].direction.xyz;
        } else {
            vec3 way = lights[which].position.xyz - position;
            float squared = dot(way, way);
            toLight = way * inversesqrt(max(squared, 1e-8));
            float share = squared * lights[which].position.w * lights[which].position.w;
            float fade = max(1.0 - share * share, 0.0);
            received *= fade * fade / max(squared, 0.01);
            if (lights[which].direction.w > 0.0) {
                float inside = dot(-toLight, lights[which].direction.xyz) - lights[which].beam.x;
                received *= smoothstep(0.0, 1.0, inside * lights[which].beam.y);
            }
        }
        float cosine = dot(n, toLight);
        if (cosine <= 0.0)
            continue;
#if QUALITY > 0
        if (i == 0 && sunShadow.x > 0.0)
            received *= SunShadow(n, cosine);
        else if (i >= suns && lights[which].color.w >= 0.0)
            received *= LampShadow(lights[which], position - lights[which].position.xyz, n);
#endif
        light += received * cosine * matte;
#if QUALITY == 0
        if (i >= suns)
            continue;
#endif
        vec3 halfway = normalize(toLight + toEye);
        float gleam = exp2((dot(n, halfway) - 1.0) * sharpness * 1.442695) * strength;
        light += received * cosine * fresnel * gleam;
    }
    return light;
}
