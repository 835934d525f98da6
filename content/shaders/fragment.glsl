#include "frame.glsl"
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 tint;
flat in vec4 emission;
flat in vec4 surface; // shininess, metallic, cutoff, opacity
flat in uvec4 bits;
uniform sampler2D mainTexture;
uniform sampler2D shownDepths, coreDepths; // Of what others make way for.
out vec4 result;

// Screen-door transparency by a 4 by 4 ordered dither.
bool IsThrough(float opacity)
{
    ivec2 p = ivec2(gl_FragCoord.xy) & 3;
    int place = (((p.x ^ p.y) & 1) << 3) | ((p.y & 1) << 2) | (((p.x ^ p.y) & 2)) | ((p.y & 2) >> 1);
    return opacity * 16.0 <= float(place) + 0.5;
}

// How open a peephole is where something that is shown lies so deep behind this; the rest of him less, the farther it is from his
// head: one sees that he is behind it.
float Opening(float depth, bool isCore, bool isOwn)
{
    float farther = (1.0 - gl_FragCoord.z) / max(1.0 - depth, 1e-7); // So many times as far away as this.
    if (depth == 1.0 || farther <= 1.0)
        return 0.0;
    float away = distance(eye.xyz + (position - eye.xyz) * farther, face.xyz) / max(face.w, 1e-3);
    if (isOwn) // The brim of his cap stays on his brow.
        return away < 0.35 && (farther - 1.0) / gl_FragCoord.w > 0.08 ? 1.0 : 0.0;
    return isCore ? 1.0 : 1.0 - 0.5 * smoothstep(0.9, 1.6, away);
}

// How much is left of what stands before something that is shown, see Peepholes.h.
float Left()
{
    uint open = bits.z >> 26, what = bits.z >> 24 & 3u;
    if (open == 0u)
        return 1.0;
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    float opening = Opening(texelFetch(coreDepths, pixel, 0).r, true, what == 2u);
    if (what == 0u)
        opening = max(opening, Opening(texelFetch(shownDepths, pixel, 0).r, false, false));
    return 1.0 - opening * float(open) / 63.0;
}

// While they open, what is left is drawn by itself, once all that lies behind it is there.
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
