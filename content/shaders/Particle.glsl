#include "fragment.glsl"
uniform sampler2D depths;

// How much is seen of a particle's middle. That is where `uv` leads, as a particle faces the camera.
float MiddleSeen()
{
    mat2 intoPixels = inverse(mat2(dFdx(uv), dFdy(uv)));
    vec2 middle = gl_FragCoord.xy + intoPixels * (0.5 - uv);
    // It may lie on a thing's surface.
    vec4 place = toClip * vec4(position - viewForward.xyz * 0.05, 1);
    float depth = place.z / place.w * 0.5 + 0.5, seen = 0.0;
    ivec2 last = textureSize(depths, 0) - 1;
    for (int i = 0; i < 4; ++i) {
        vec2 aside = intoPixels * vec2((i & 1) * 0.2 - 0.1, (i >> 1) * 0.2 - 0.1);
        seen += step(depth, texelFetch(depths, clamp(ivec2(middle + aside), ivec2(0), last), 0).r);
    }
    return seen * 0.25;
}

// How many units behind this place of it the next surface is.
float RoomBehind()
{
    float depth = texelFetch(depths, ivec2(gl_FragCoord.xy), 0).r * 2.0 - 1.0;
    vec3 way = eye.w > 0.0 ? normalize(position - eye.xyz) : viewForward.xyz;
    vec4 a = toClip * vec4(position, 1), b = toClip * vec4(way, 0);
    return (a.z - depth * a.w) / (depth * b.w - b.z);
}

void main()
{
    result = tint * texture(mainTexture, uv);
    if (surface.x > 0.0)
        result.a *= MiddleSeen();
    if (surface.y > 0.0)
        result.a *= smoothstep(0.0, surface.y, RoomBehind());
}
