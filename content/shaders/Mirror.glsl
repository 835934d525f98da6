// Shows the picture that was drawn as seen in it, at the same place of the screen.
#include "fragment.glsl"
uniform sampler2D reflection;

void main()
{
    vec4 place = toClip * vec4(position, 1);
    vec4 color = tint;
    color *= texture(mainTexture, uv);
    color.rgb *= textureLod(reflection, place.xy / place.w * 0.5 + 0.5, 0.0).rgb;
#ifdef SEE_THROUGH
    result = color;
#else
    result = vec4(color.rgb, 1);
#endif
}
