// The one way from a mesh to the screen, so that several passes over a surface lie exactly on each other.
#include "frame.glsl"

struct Instance
{
    vec4 x, y, z; // rows of the matrix into the world
    vec4 color, emission, surface, tiling, extra;
    uvec4 bits;   // eight lights, flags, how many lights
};
layout(std140) uniform Instances { Instance instances[INSTANCES]; };

layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;

out vec3 position;
out vec3 normal;
out vec2 uv;
out vec4 tint;
flat out vec4 emission;
flat out vec4 surface;
flat out uvec4 bits;
#ifdef DETAILS
flat out vec4 tiling;
flat out vec4 extra;
out vec3 ownPosition;
out vec3 ownNormal;
out vec3 undyed;
#endif
#ifdef UI
flat out vec4 extra;
out vec2 ownPlace;
#endif
#ifdef DECAL
flat out mat3 intoBox;
flat out vec3 middle;
flat out vec4 tiling;
#endif
invariant gl_Position;

void main()
{
    vec4 x = instances[gl_InstanceID].x, y = instances[gl_InstanceID].y, z = instances[gl_InstanceID].z;
    vec4 place = vec4(vertexPosition, 1);
    position = vec3(dot(x, place), dot(y, place), dot(z, place));
    gl_Position = toClip * vec4(position, 1);

    // Right also where the scale differs by axis.
    vec3 a = cross(y.xyz, z.xyz), b = cross(z.xyz, x.xyz), c = cross(x.xyz, y.xyz);
    normal = vec3(dot(a, vertexNormal), dot(b, vertexNormal), dot(c, vertexNormal));
    normal *= inversesqrt(max(dot(normal, normal), 1e-20)) * (dot(a, x.xyz) < 0.0 ? -1.0 : 1.0);

    vec4 shift = instances[gl_InstanceID].tiling;
    uv = vertexUv * shift.xy + shift.zw;
    tint = instances[gl_InstanceID].color;
#ifdef LIT
    // Paint over a mesh's own colours leaves only how bright they were.
    vec3 own = vertexColor.rgb;
    if ((instances[gl_InstanceID].bits.z & bleach) != 0u)
        own = Bleached(vec3(sqrt(max(max(own.r, own.g), own.b))));
    tint *= vec4(Linear(own), vertexColor.a);
#else
    tint *= vertexColor;
#endif
    emission = instances[gl_InstanceID].emission;
    surface = instances[gl_InstanceID].surface;
    bits = instances[gl_InstanceID].bits;
#ifdef DETAILS
    tiling = shift;
    extra = instances[gl_InstanceID].extra;
    ownPosition = vertexPosition;
    ownNormal = vertexNormal;
    undyed = Linear(vertexColor.rgb);
    uv = vertexUv;
#endif
#ifdef DECAL
    intoBox = mat3(a, b, c) / dot(a, x.xyz);
    middle = vec3(x.w, y.w, z.w);
    tiling = shift;
#endif
#ifdef UI
    extra = instances[gl_InstanceID].extra;
    ownPlace = vertexPosition.xy;
#endif
}
