// Brings the drawn picture to the screen's, with FXAA where it is asked for.
in vec2 at;
uniform sampler2D picture;
uniform vec4 texel;
out vec4 result;

float Bright(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }

void main()
{
    vec4 center = textureLod(picture, at, 0.0);
#ifdef SMOOTH
    float nw = Bright(textureLod(picture, at + vec2(-0.5, 0.5) * texel.xy, 0.0).rgb);
    float ne = Bright(textureLod(picture, at + vec2(0.5, 0.5) * texel.xy, 0.0).rgb);
    float sw = Bright(textureLod(picture, at + vec2(-0.5, -0.5) * texel.xy, 0.0).rgb);
    float se = Bright(textureLod(picture, at + vec2(0.5, -0.5) * texel.xy, 0.0).rgb);
    float m = Bright(center.rgb);
    float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
    if (high - low > max(0.04, high * 0.1)) {
        vec2 along = vec2((sw + se) - (nw + ne), (nw + sw) - (ne + se));
        along.x = -along.x;
        along /= max(min(abs(along.x), abs(along.y)) + (nw + ne + sw + se) * 0.03, 0.008);
        along = clamp(along, -6.0, 6.0) * texel.xy;
        vec4 near = 0.5 * (textureLod(picture, at - along / 6.0, 0.0) + textureLod(picture, at + along / 6.0, 0.0));
        vec4 wide = near * 0.5 +
            0.25 * (textureLod(picture, at - along * 0.5, 0.0) + textureLod(picture, at + along * 0.5, 0.0));
        float b = Bright(wide.rgb);
        center = b < low || b > high ? near : wide;
    }
#endif
    result = center;
}
