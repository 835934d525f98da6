// How much of the surroundings is hidden from each place by what stands near it, at half the size.
in vec2 at;
uniform sampler2D depths;
uniform vec4 view;  // near, far, half width and half height at distance 1
uniform vec4 reach; // radius in units, height of a unit at distance 1 in picture heights, aspect, flat view
out vec4 result;

float DepthAt(vec2 p)
{
    float d = textureLod(depths, p, 0.0).r;
    return reach.w > 0.0 ? mix(view.x, view.y, d) : view.x * view.y / (view.y - d * (view.y - view.x));
}
vec3 PlaceAt(vec2 p, float depth)
{
    return vec3((p * 2.0 - 1.0) * view.zw * (reach.w > 0.0 ? 1.0 : depth), depth);
}

vec3 Slope(vec3 place, vec2 at, vec2 way)
{
    vec3 ahead = PlaceAt(at + way, DepthAt(at + way)) - place, behind = place - PlaceAt(at - way, DepthAt(at - way));
    return abs(ahead.z) < abs(behind.z) ? ahead : behind;
}

void main()
{
    vec2 step = 1.0 / vec2(textureSize(depths, 0));
    // Of the four depths that meet here one is taken, always the same; chance would draw streaks.
    vec2 at = (floor(gl_FragCoord.xy) * 2.0 + 0.5) * step;
    float depth = DepthAt(at);
    if (depth > view.y * 0.99) {
        result = vec4(1, 1, 0, 0);
        return;
    }
    vec3 place = PlaceAt(at, depth);
    // Across a corner or an edge the slope would be that of neither side, so the flatter neighbour tells it.
    vec3 x = Slope(place, at, vec2(step.x, 0)), y = Slope(place, at, vec2(0, step.y));
    vec3 n = normalize(cross(x, y));
    if (n.z > 0.0)
        n = -n;
    // Sixteen turns in a square of four by four, which is smoothed away afterwards.
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    float turn = float((cell.x * 4 + cell.y * 7 + (cell.x ^ cell.y) * 2) & 15) * 0.3926991;
    float radius = min(reach.x * reach.y / (reach.w > 0.0 ? 1.0 : depth), 0.25);
    float hidden = 0.0;
    for (int i = 0; i < TAPS; ++i) {
        float angle = float(i) * 2.39996323 + turn;
        float far = radius * (float(i) + 0.6) / float(TAPS);
        vec2 p = at + vec2(cos(angle) / reach.z, sin(angle)) * far;
        vec3 way = PlaceAt(p, DepthAt(p)) - place;
        float squared = dot(way, way);
        float near = max(1.0 - squared / (reach.x * reach.x), 0.0);
        hidden += near * max(dot(way, n) - 0.004 * depth, 0.0) * inversesqrt(squared + 0.0004);
    }
    float open = clamp(1.0 - hidden * 2.4 / float(TAPS), 0.0, 1.0);
    // The depth in two parts, as one of eight bits is too coarse.
    float fine = depth / view.y * 255.0;
    result = vec4(open, floor(fine) / 255.0, fract(fine), 0);
}
