#include "fragment.glsl"

void main()
{
    vec4 color = tint * texture(mainTexture, uv);
#ifdef HOLES
    if (color.a < surface.z || MakesWay())
        discard;
#endif
#ifdef SEE_THROUGH
    result = vec4(Fogged(color.rgb, position), color.a);
#else
    result = vec4(Outlined(Fogged(color.rgb, position)), 1);
#endif
}
