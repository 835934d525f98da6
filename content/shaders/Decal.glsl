// A picture that falls on whatever stands in its box. The far sides of the box are drawn; what is seen before
// them says where the picture lies, and is lighted there.
#include "fragment.glsl"
flat in mat3 intoBox;
flat in vec3 middle;
flat in vec4 tiling;
uniform sampler2D depths;
uniform sampler2D emissionMap; // For light: what is seen so far.

vec3 FarSide() { return position; }
vec3 place;
#define position place
#include "light.glsl"

vec3 ray;
// What is seen so far from this pixel, whose ray through the box ends that much aside.
vec3 SeenAt(vec3 aside, float depth)
{
    vec3 start = eye.w > 0.0 ? eye.xyz : FarSide() + aside, way = eye.w > 0.0 ? ray + aside : ray;
    vec4 a = toClip * vec4(start, 1), b = toClip * vec4(way, 0);
    return start + way * ((a.z - depth * a.w) / (depth * b.w - b.z));
}
float DepthAt(int x, int y) { return texelFetch(depths, ivec2(gl_FragCoord.xy) + ivec2(x, y), 0).r * 2.0 - 1.0; }

// How the place changes from pixel to pixel, toward the neighbour that is more likely to lie on the same surface.
vec3 Along(vec3 aside, float depth, float before, float after)
{
    return abs(before - depth) < abs(after - depth) ? place - SeenAt(-aside, before) : SeenAt(aside, after) - place;
}

// The same over so many pixels both ways, as far as the surface goes on there: what bends away sharply is another one.
vec3 Widely(vec3 narrow, vec3 aside, ivec2 step)
{
    float count = float(step.x + step.y);
    vec3 ahead = narrow * count;
    vec3 after = SeenAt(aside * count, DepthAt(step.x, step.y)) - place;
    vec3 before = place - SeenAt(-aside * count, DepthAt(-step.x, -step.y));
    vec3 bendAfter = after - ahead, bendBefore = before - ahead;
    float bend = max(dot(bendAfter, bendAfter), dot(bendBefore, bendBefore)) / max(dot(ahead, ahead), 1e-12);
    return mix(ahead, (after + before) * 0.5, clamp(1.5 - bend * 0.5, 0.0, 1.0)) / count;
}

// How much brighter a colour gets by light on it. Near white that is less and less, and as much for its strongest
// part as for the others, so that a hand keeps its form and doesn't turn yellow.
vec3 Gain(vec3 light)
{
    const float soft = 0.7;
    vec3 before = texelFetch(emissionMap, ivec2(gl_FragCoord.xy), 0).rgb, full = before * (1.0 + light);
    vec3 bent = min(full, soft) + (1.0 - soft) * (1.0 - exp(-max(full - soft, 0.0) / (1.0 - soft)));
    float most = max(max(full.r, full.g), full.b), kept = max(max(bent.r, bent.g), bent.b) / max(most, 0.001);
    return max(mix(full * kept, bent, 0.65) / max(before, 0.001) - 1.0, 0.0);
}

void main()
{
    vec3 right = dFdx(FarSide()), up = dFdy(FarSide());
    ray = eye.w > 0.0 ? FarSide() - eye.xyz : viewForward.xyz;
    float left = DepthAt(-1, 0), next = DepthAt(1, 0), below = DepthAt(0, -1), above = DepthAt(0, 1);
    float depth = DepthAt(0, 0);
    place = SeenAt(vec3(0), depth);
    vec3 inBox = intoBox * (place - middle);
    if (any(greaterThan(abs(inBox), vec3(0.5))))
        discard;

    vec3 rightAside = right, upAside = up;
    right = Along(right, depth, left, next);
    up = Along(up, depth, below, above);
    vec3 n = cross(right, up);
    n *= inversesqrt(max(dot(n, n), 1e-20)) * (dot(n, ray) > 0.0 ? -1.0 : 1.0);
    vec4 color = tint;
    color *= textureGrad(mainTexture, (inBox.xy + 0.5) * tiling.xy + tiling.zw, (intoBox * right).xy * tiling.xy,
        (intoBox * up).xy * tiling.xy);
    vec3 way = vec3(intoBox[0].z, intoBox[1].z, intoBox[2].z);
    if (surface.w > 0.0) { // So far before the ends of the box it fades, at most from its middle.
        float reach = 0.5 / length(way);
        color.a *= smoothstep(0.0, min(surface.w, reach), reach * (1.0 - 2.0 * abs(inBox.z)));
    }
    way = normalize(way);
    if (color.a <= 0.0)
        discard;
    // It would smear over sides along which it falls. On a round body it fades over some centimetres, not from triangle
    // to triangle; a finger is narrower than that.
    vec3 wideRight = right, wideUp = up;
    float pixels = inversesqrt(max(min(dot(right, right), dot(up, up)), 1e-12));
    for (float reach = 0.012; reach < 0.04; reach *= 3.0) {
        int count = int(clamp(reach * pixels, 1.0, 24.0));
        wideRight = Widely(wideRight, rightAside, ivec2(count, 0));
        wideUp = Widely(wideUp, upAside, ivec2(0, count));
    }
    vec3 wide = cross(wideRight, wideUp);
    wide *= inversesqrt(max(dot(wide, wide), 1e-20)) * (dot(wide, ray) > 0.0 ? -1.0 : 1.0);
    color.a *= smoothstep(0.0, 0.6, -dot(wide, way));
    if (color.a <= 0.0)
        discard;
    // Lights turn the normals of sides that are seen from behind, as those of the box are.
    vec3 seen = Fogged(Seen(Toned(Lighted(Linear(color.rgb), -n) + emission.rgb)), place);
    seen = min(seen, 1.0) * color.a;
    result = vec4(surface.z > 0.0 ? Gain(seen) : seen, color.a);
}
