// Depth only, for shadow maps, and for what others make way for.
#if defined HOLES || defined FACE
#include "fragment.glsl"
#endif
void main()
{
#ifdef FACE
    if (distance(position, face.xyz) > face.w && distance(position, crown.xyz) > crown.w)
        discard;
#endif
#ifdef HOLES
    float alpha = tint.a * texture(mainTexture, uv).a;
    if (alpha < surface.z || IsThrough(surface.w))
        discard;
#endif
}
