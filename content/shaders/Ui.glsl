#include "fragment.glsl"
uniform vec4 clip; // lower left and upper right corner, in the canvas's own space
in vec2 ownPlace;

void main()
{
    if (any(lessThan(ownPlace, clip.xy)) || any(greaterThan(ownPlace, clip.zw)))
        discard;
    result = tint * texture(mainTexture, uv);
    if (MakesWay())
        result.a = 0.0;
}
