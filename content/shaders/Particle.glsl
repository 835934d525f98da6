#include "fragment.glsl"

void main()
{
    result = tint;
#ifdef MAIN_TEXTURE
    result *= texture(mainTexture, uv);
#endif
}
