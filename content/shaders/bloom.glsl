// Bloom: finds bright things, gives them a separable blur, and adds them to the picture.
in vec2 at;
uniform sampler2D picture, emissionMap;
uniform vec4 reach; // the blur's step, or how strong the glow is
out vec4 result;

void main()
{
#if defined FIND
    vec2 texel = 1.0 / vec2(textureSize(picture, 0));
    vec3 sum = vec3(0);
    for (int i = 0; i < 4; ++i) {
        vec3 c = textureLod(picture, at + texel * vec2((i & 1) * 2 - 1, (i & 2) - 1), 0.0).rgb;
        sum += c * smoothstep(0.7, 1.0, dot(c, vec3(0.299, 0.587, 0.114)));
    }
    result = vec4(sum / 4.0, 1);
#elif defined BLUR
    vec3 sum = vec3(0);
    float weights = 0.0;
    for (int i = -6; i <= 6; ++i) {
        float weight = exp(-float(i * i) / 12.0);
        sum += textureLod(picture, at + reach.xy * float(i), 0.0).rgb * weight;
        weights += weight;
    }
    result = vec4(sum / weights, 1);
#else
    vec4 center = textureLod(picture, at, 0.0);
    vec3 glow = min(textureLod(emissionMap, at, 0.0).rgb * reach.x, 1.0);
    result = vec4(center.rgb + glow * (1.0 - center.rgb), center.a);
#endif
}
