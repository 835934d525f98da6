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
