// What holds for a whole picture, and how colours come and go.
layout(std140) uniform Frame
{
    mat4 toClip;
    vec4 eye;         // w: 0 for an orthographic view, whose rays are parallel
    vec4 viewForward; // w: how many directional lights there are
    vec4 ambientSky, ambientEquator, ambientGround; // w of the first: how much a lamp outshines them
    vec4 mirroredSky, mirroredEquator, mirroredGround;
    vec4 fogColor;    // w: 1 while there is fog
    vec4 fogRange;    // start, 1 / length; z: strength of reflections; w: 1 while the sun's shadows have hard edges
    mat4 toSunShadow;
    vec4 sunShadow;   // strength, size of a texel, units across, units deep
    vec4 outline;     // of what is seen through a peephole, see Peepholes.h: its colour, and its width in pixels
};

// Colours are given in gamma space; lighting is computed in linear space.
const uint bleach = 8u; // A flag of materials.
vec3 Bleached(vec3 c) { return vec3(0.3 + 0.7 * c.r); }

vec3 Linear(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }
vec3 Seen(vec3 c)
{
    c = max(c, 0.0); // At the edges of triangles it may be less, and one such sample would blacken the pixel.
    vec3 s = sqrt(c), t = sqrt(s), u = sqrt(t);
    return 0.662002687 * s + 0.684122060 * t - 0.323583601 * u - 0.0225411470 * c;
}

vec3 Fogged(vec3 seen, vec3 position)
{
    float depth = dot(position - eye.xyz, viewForward.xyz);
    return mix(seen, fogColor.rgb, fogColor.w * clamp((depth - fogRange.x) * fogRange.y, 0.0, 1.0));
}
