// Depth only, for shadow maps, and for what others make way for.
#ifdef HOLES
#include "fragment.glsl"
#endif
void main()
{
#ifdef HOLES
    float alpha = tint.a * texture(mainTexture, uv).a;
    if (alpha < surface.z || IsThrough(surface.w))
        discard;
#endif
}
