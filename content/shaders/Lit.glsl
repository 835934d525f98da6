// Surfaces that take light: cloth, wood, skin, enamel.
#include "fragment.glsl"
#include "light.glsl"
#ifdef DETAILS
#include "details.glsl"
#endif

void main()
{
    vec3 n = normal * inversesqrt(max(dot(normal, normal), 1e-8));
    vec4 color = tint;
    vec3 glow = emission.rgb;
#ifdef DETAILS
    AddDetails(color, glow, n);
#else
    vec4 seen = texture(mainTexture, uv);
    color *= vec4(Linear(seen.rgb), seen.a);
#endif
#ifdef HOLES
    if (color.a < surface.z || IsThrough(surface.w) || MakesWay())
        discard;
#endif
#ifdef PLAIN
    vec3 light = color.rgb * max(Ambient(n), 0.25) + glow; // Also by night he is found behind the sofa.
#else
    vec3 light = Lighted(color.rgb, n) + glow;
#endif
#ifdef SEE_THROUGH
    result = vec4(Fogged(Seen(Toned(light)), position), color.a);
#else
    result = vec4(Outlined(Fogged(Seen(Toned(light)), position)), 1);
#endif
}
