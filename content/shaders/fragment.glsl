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

// So many times as far away as this lies what is shown there, or nothing.
float Farther(sampler2D depths, ivec2 pixel)
{
    float depth = texelFetch(depths, pixel, 0).r;
    return depth < 1.0 ? (1.0 - gl_FragCoord.z) / max(1.0 - depth, 1e-7) : 0.0;
}

float FromFace(float farther) { return distance(eye.xyz + (position - eye.xyz) * farther, face.xyz) / max(face.w, 1e-3); }

const uint forAll = 1u, forOwnCore = 3u;

// How deep behind this something lies that it makes way for.
float Behind(ivec2 pixel, uint cut)
{
    float farther = cut == forAll ? Farther(shownDepths, pixel) : Farther(coreDepths, pixel);
    bool isOnBrow = cut == forOwnCore && FromFace(farther) > 0.62; // Such as his cap.
    return isOnBrow ? 0.0 : (farther - 1.0) / gl_FragCoord.w;
}

// One sees by an outline that it isn't before this. What touches this has none.
float outlined = 0.0;
void FindOutline(ivec2 pixel, uint cut)
{
    float near = 0.0;
    for (int i = 0; i < 12; ++i) {
        float turn = float(i) * 2.39996323, away = outline.w * sqrt((float(i) + 0.5) / 12.0);
        near += Behind(pixel + ivec2(round(away * vec2(cos(turn), sin(turn)))), cut) > 0.05 ? 1.0 : 0.0;
    }
    outlined = smoothstep(0.0, 3.0, near);
}
vec3 Outlined(vec3 seen) { return mix(seen, outline.rgb, outlined); }

// Whether this is left out here, where something is shown that stands behind it, see Peepholes.h.
bool MakesWay()
{
    uint cut = bits.z >> 24;
    if (cut == 0u)
        return false;
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    if (Behind(pixel, cut) > (cut == forOwnCore ? 0.08 : 0.0)) // A cap stays on its brow.
        return true;
#ifndef SEE_THROUGH
    if (outline.w > 0.0 && cut == forAll) // Before a head alone it would be a bib.
        FindOutline(pixel, cut);
#endif
    return false;
}
