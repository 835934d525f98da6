// Shows what other things hide: faintly, in its own colours, and with a soft edge. Only where most of it is hidden: what covers
// a little of it stays solid, and whatever covers more begins to fade behind its own edge. Nothing shows through him.
in vec2 at;
uniform sampler2D picture;           // It alone, or the surroundings to blur,
uniform sampler2D ownDepths, depths; // how far away it is, and what is seen there,
uniform sampler2D shownDepths;       // how far away he is, and what others make way for,
uniform sampler2D surroundings;      // and, an eighth as large, how much of it is hidden or seen near by.
uniform vec4 view;                   // near, far; z: 1 for an orthographic view
uniform vec4 reach;                  // how strong it is; how wide its edge, in pixels; or the blur's step
out vec4 result;

float Distance(float depth)
{
    return view.z > 0.5 ? mix(view.x, view.y, depth) : view.x * view.y / mix(view.y, view.x, depth);
}

// A hand that sinks a little into what it lies on isn't hidden.
float Hidden(ivec2 pixel, float own)
{
    float him = texelFetch(shownDepths, pixel, 0).r; // 0 if nothing was drawn there.
    float behind = Distance(own) - Distance(texelFetch(depths, pixel, 0).r);
    return him > 0.0 && him < own ? 0.0 : smoothstep(0.03, 0.12, behind);
}

#if defined FIND
void main()
{
    ivec2 corner = ivec2(gl_FragCoord.xy) * 8 + 2, last = textureSize(ownDepths, 0) - 1;
    vec2 sum = vec2(0);
    for (int i = 0; i < 4; ++i) {
        ivec2 pixel = min(corner + ivec2(i & 1, i >> 1) * 4, last);
        float own = texelFetch(ownDepths, pixel, 0).r;
        if (own < 1.0) {
            float hidden = Hidden(pixel, own);
            sum += vec2(hidden, 1.0 - hidden);
        }
    }
    result = vec4(sum / 4.0, 0, 1);
}
#elif defined BLUR
void main()
{
    vec2 sum = vec2(0);
    for (int i = -6; i <= 6; ++i)
        sum += textureLod(picture, at + reach.xy * float(i), 0.0).rg * exp(-float(i * i) / 12.0);
    result = vec4(sum / 6.1, 0, 1);
}
#else
void main()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy), last = textureSize(ownDepths, 0) - 1;
    float own = texelFetch(ownDepths, pixel, 0).r;
    if (own == 1.0)
        discard;
    vec2 near = textureLod(surroundings, gl_FragCoord.xy / vec2(last + 1), 0.0).rg;
    float strength = reach.x * Hidden(pixel, own) * smoothstep(0.6, 1.0, near.r / max(near.r + near.g, 0.004));
    if (strength == 0.0)
        discard;
    float inside = 0.0;
    for (int i = 0; i < 12; ++i) {
        float turn = float(i) * 2.39996323, away = reach.y * sqrt((float(i) + 0.5) / 12.0);
        ivec2 place = clamp(pixel + ivec2(round(away * vec2(cos(turn), sin(turn)))), ivec2(0), last);
        inside += texelFetch(ownDepths, place, 0).r < 1.0 ? 1.0 : 0.0;
    }
    result = vec4(texelFetch(picture, pixel, 0).rgb, strength * smoothstep(5.0, 12.0, inside));
}
#endif
