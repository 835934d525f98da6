// A glow around the edges of what it is laid on. Black shows nothing.
#include "fragment.glsl"

void main()
{
    vec3 toEye = normalize(eye.w > 0.0 ? eye.xyz - position : -viewForward.xyz);
    vec3 n = normalize(normal);
    float edge = 1.0 - min(abs(dot(n, toEye)), 1.0);
    // A flat side that is seen from low down is no edge: there the surface bends away.
    vec3 bend = fwidth(n);
    vec3 pace = fwidth(position);
    float round = clamp(sqrt(dot(bend, bend) / max(dot(pace, pace), 1e-10)) * 0.5, 0.0, 1.0);
    result = vec4(MakesWay() ? vec3(0) : tint.rgb * tint.a * edge * edge * edge * round, 1);
}
