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

// How much is left of what stands before something that is shown, see Peepholes.h.
float Left()
{
    uint opening = bits.z >> 26, what = bits.z >> 24 & 3u;
    if (opening == 0u)
        return 1.0;
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    float depth = (what == 0u ? texelFetch(shownDepths, pixel, 0) : texelFetch(coreDepths, pixel, 0)).r;
    float gap = ((1.0 - gl_FragCoord.z) / max(1.0 - depth, 1e-7) - 1.0) / gl_FragCoord.w; // In metres.
    float brim = what == 2u ? 0.05 : 0.0; // The cap on his own head is no thicker.
    return depth < 1.0 && gap > brim ? 1.0 - float(opening) / 63.0 : 1.0;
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
