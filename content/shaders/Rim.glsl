// A glow around the edges of what it is laid on. Black shows nothing.
#include "fragment.glsl"

void main()
{
    vec3 toEye = normalize(eye.w > 0.0 ? eye.xyz - position : -viewForward.xyz);
    float edge = 1.0 - clamp(dot(normalize(normal), toEye), 0.0, 1.0);
    result = vec4(tint.rgb * tint.a * edge * edge, 1);
}
