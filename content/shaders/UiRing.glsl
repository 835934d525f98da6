// A ring that fills clockwise from the top.
#include "fragment.glsl"
flat in vec4 extra;
in vec2 ownPlace;
uniform vec4 clip;

void main()
{
    vec2 way = uv - 0.5;
    float share = atan(way.x, way.y) / 6.2831853;
    if (fract(share) >= extra.y || any(lessThan(ownPlace, clip.xy)) || any(greaterThan(ownPlace, clip.zw)))
        discard;
    result = tint * texture(mainTexture, uv);
}
