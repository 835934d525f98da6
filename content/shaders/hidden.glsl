// Shows what other things hide: faintly, in its own colours, and with a soft edge.
uniform sampler2D picture;           // It alone,
uniform sampler2D ownDepths, depths; // how far away it is, and what is seen there.
uniform vec4 view;                   // near, far; z: 1 for an orthographic view
uniform vec4 reach;                  // how strong it is; how wide its edge, in pixels
out vec4 result;

float Distance(float depth)
{
    return view.z > 0.5 ? mix(view.x, view.y, depth) : view.x * view.y / mix(view.y, view.x, depth);
}

void main()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy), last = textureSize(ownDepths, 0) - 1;
    float own = texelFetch(ownDepths, pixel, 0).r;
    if (own == 1.0)
        discard;
    // A hand that sinks a little into what it lies on isn't hidden.
    float hidden = smoothstep(0.03, 0.12, Distance(own) - Distance(texelFetch(depths, pixel, 0).r));
    if (hidden == 0.0)
        discard;
    float inside = 0.0;
    for (int i = 0; i < 12; ++i) {
        float turn = float(i) * 2.39996323, away = reach.y * sqrt((float(i) + 0.5) / 12.0);
        ivec2 place = clamp(pixel + ivec2(round(away * vec2(cos(turn), sin(turn)))), ivec2(0), last);
        inside += texelFetch(ownDepths, place, 0).r < 1.0 ? 1.0 : 0.0;
    }
    result = vec4(texelFetch(picture, pixel, 0).rgb, reach.x * hidden * smoothstep(5.0, 12.0, inside));
}
