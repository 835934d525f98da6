#include "fragment.glsl"

void main()
{
    vec4 color = tint;
#ifdef MAIN_TEXTURE
    color *= texture(mainTexture, uv);
#endif
#ifdef HOLES
    if (color.a < surface.z)
        discard;
#endif
#ifdef SEE_THROUGH
    result = vec4(Fogged(color.rgb, position), color.a);
#else
    result = vec4(Fogged(color.rgb, position), 1);
#endif
}
