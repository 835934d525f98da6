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

// How much is left of what stands before something that is shown, see Peepholes.h.
float Left()
{
    float opening = float(bits.z >> 24) / 255.0;
    if (opening == 0.0)
        return 1.0;
    float depth = texelFetch(shownDepths, ivec2(gl_FragCoord.xy), 0).r;
    return depth < 1.0 && gl_FragCoord.z < depth ? 1.0 - opening : 1.0;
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
