#include "frame.glsl"
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 tint;
flat in vec4 emission;
flat in vec4 surface; // shininess, metallic, cutoff, opacity
flat in uvec4 bits;
uniform sampler2D mainTexture;
uniform sampler2D shownDepths; // Of what others make way for.
out vec4 result;

// Screen-door transparency by a 4 by 4 ordered dither.
bool IsThrough(float opacity)
{
    ivec2 p = ivec2(gl_FragCoord.xy) & 3;
    int place = (((p.x ^ p.y) & 1) << 3) | ((p.y & 1) << 2) | (((p.x ^ p.y) & 2)) | ((p.y & 2) >> 1);
    return opacity * 16.0 <= float(place) + 0.5;
}

// How deep behind this something lies that it makes way for.
float Behind(ivec2 pixel)
{
    float depth = texelFetch(shownDepths, pixel, 0).r;
    float farther = depth < 1.0 ? (1.0 - gl_FragCoord.z) / max(1.0 - depth, 1e-7) : 0.0;
    return (farther - 1.0) / gl_FragCoord.w;
}

// One sees by an outline that it isn't before this. What touches this has none.
float outlined = 0.0;
void FindOutline(ivec2 pixel)
{
    float near = 0.0;
    for (int i = 0; i < 12; ++i) {
        float turn = float(i) * 2.39996323, away = outline.w * sqrt((float(i) + 0.5) / 12.0);
        near += Behind(pixel + ivec2(round(away * vec2(cos(turn), sin(turn))))) > 0.05 ? 1.0 : 0.0;
    }
    outlined = smoothstep(0.0, 3.0, near);
}
vec3 Outlined(vec3 seen) { return mix(seen, outline.rgb, outlined); }

// Whether this is left out here, where something is shown that stands behind it, see Peepholes.h.
bool MakesWay()
{
    if (bits.z >> 24 == 0u)
        return false;
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    if (Behind(pixel) > 0.0)
        return true;
#ifndef SEE_THROUGH
    if (outline.w > 0.0)
        FindOutline(pixel);
#endif
    return false;
}
