// Only how far things are: for shadows.
#ifdef HOLES
#include "fragment.glsl"
#endif
void main()
{
#ifdef HOLES
    float alpha = tint.a;
#ifdef MAIN_TEXTURE
    alpha *= texture(mainTexture, uv).a;
#endif
    if (alpha < surface.z || IsThrough(surface.w))
        discard;
#endif
}
