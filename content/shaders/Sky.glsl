// A picture of all directions around the scene: left to right once round, below to above.
#include "frame.glsl"
in vec3 direction;
uniform sampler2D mainTexture;
uniform vec4 tint;     // w: exposure
uniform vec4 rotation; // cosine, sine
out vec4 result;

void main()
{
    vec3 d = normalize(direction);
    d.xz = vec2(d.x * rotation.x - d.z * rotation.y, d.x * rotation.y + d.z * rotation.x);
    vec2 at = vec2(atan(d.x, d.z) / 6.2831853 + 0.5, asin(clamp(d.y, -1.0, 1.0)) / 3.14159265 + 0.5);
    result = vec4(textureLod(mainTexture, at, 0.0).rgb * 2.0 * tint.rgb * tint.w, 1);
}
