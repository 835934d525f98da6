// Tone mapping: rounds off bright colours; black and white stay what they are.
#include "frame.glsl"
in vec2 at;
uniform sampler2D picture;
uniform vec4 reach; // how neutral, how filmic
out vec4 result;

vec3 Neutral(vec3 c)
{
    c *= 1.25;
    return c * (1.0 + c / 1.5625) / (1.0 + c);
}

vec3 Film(vec3 c) { return c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14); }

void main()
{
    vec4 center = textureLod(picture, at, 0.0);
    vec3 light = Linear(center.rgb);
    vec3 toned = mix(light, Neutral(light), reach.x);
    toned = mix(toned, Film(toned * 0.6) / Film(vec3(0.6)), reach.y);
    result = vec4(Seen(clamp(toned, 0.0, 1.0)), center.a);
}
