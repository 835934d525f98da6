#include "frame.glsl"
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 tint;
flat in vec4 emission;
flat in vec4 surface; // shininess, metallic, cutoff, opacity
flat in uvec4 bits;
uniform sampler2D mainTexture;
out vec4 result;

// Screen-door transparency by a 4 by 4 ordered dither.
bool IsThrough(float opacity)
{
    ivec2 p = ivec2(gl_FragCoord.xy) & 3;
    int place = (((p.x ^ p.y) & 1) << 3) | ((p.y & 1) << 2) | (((p.x ^ p.y) & 2)) | ((p.y & 2) >> 1);
    return opacity * 16.0 <= float(place) + 0.5;
}

// How much is left of what stands before the middle of a peephole, see Peepholes.h.
float Left()
{
    const float edge = 0.5;
    float opening = float(bits.z >> 24) / 255.0, left = 1.0;
    if (opening == 0.0)
        return left;
    for (int i = 0; i < 4 && peepholes[i].w > 0.0; ++i) {
        vec3 way = peepholes[i].xyz - eye.xyz, here = position - eye.xyz;
        float share = dot(here, way) / dot(way, way), radius = peepholes[i].w;
        float aside = smoothstep(radius - edge, radius, length(here / share - way));
        float behind = smoothstep(0.1, 0.4, (share - 1.0) * length(way)); // Of a leg that he touches, the rim would be left.
        left = min(left, 1.0 - opening * (1.0 - aside) * (1.0 - behind));
    }
    return left;
}

// Their soft edges are drawn by themselves, once all that lies behind them is there.
void CutPeepholes(inout float alpha)
{
    if (bits.z >> 24 == 0u)
        return;
    float left = Left();
#ifdef SEE_THROUGH
    if (left == 0.0 || left == 1.0)
        discard;
    alpha *= left;
#else
    if (left < 1.0)
        discard;
#endif
}
