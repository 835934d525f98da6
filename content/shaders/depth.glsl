// Depth only, for shadow maps.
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
