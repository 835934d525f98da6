// A picture that falls on whatever stands in its box. The far sides of the box are drawn; what is seen before
// them says where the picture lies, and is lighted there.
#include "fragment.glsl"
flat in mat3 intoBox;
flat in vec3 middle;
flat in vec4 tiling;
uniform sampler2D depths;

vec3 FarSide() { return position; }
vec3 place;
#define position place
#include "light.glsl"

void main()
{
    vec3 start = eye.w > 0.0 ? eye.xyz : FarSide();
    vec3 ray = eye.w > 0.0 ? FarSide() - eye.xyz : viewForward.xyz;
    float depth = texelFetch(depths, ivec2(gl_FragCoord.xy), 0).r * 2.0 - 1.0;
    vec4 a = toClip * vec4(start, 1), b = toClip * vec4(ray, 0);
    place = start + ray * ((a.z - depth * a.w) / (depth * b.w - b.z));

    vec3 n = cross(dFdx(place), dFdy(place));
    n *= inversesqrt(max(dot(n, n), 1e-20)) * (dot(n, ray) > 0.0 ? -1.0 : 1.0);
    vec3 inBox = intoBox * (place - middle);
    vec4 color = tint;
    color *= texture(mainTexture, (inBox.xy + 0.5) * tiling.xy + tiling.zw);
    // It would smear over sides along which it falls.
    vec3 way = normalize(vec3(intoBox[0].z, intoBox[1].z, intoBox[2].z));
    color.a *= smoothstep(0.0, 0.3, -dot(n, way));
    if (any(greaterThan(abs(inBox), vec3(0.5))) || color.a <= 0.0)
        discard;
    // Lights turn the normals of sides that are seen from behind, as those of the box are.
    result = vec4(Fogged(Seen(Toned(Lighted(Linear(color.rgb), -n) + emission.rgb)), place), color.a);
}
