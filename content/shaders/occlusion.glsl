// Screen-space ambient occlusion (SSAO), at half resolution.
uniform sampler2D depths;
uniform vec4 view;  // near, far, half width and half height at distance 1
uniform vec4 reach; // radius in units, height of a unit at distance 1 in picture heights, flat view
out vec4 result;

// Where the surface is that one sees in a pixel. Between pixels it isn't known, and guesses would leave stains.
vec3 PlaceAt(ivec2 pixel)
{
    ivec2 size = textureSize(depths, 0);
    pixel = clamp(pixel, ivec2(0), size - 1);
    float d = texelFetch(depths, pixel, 0).r;
    float depth = reach.z > 0.0 ? mix(view.x, view.y, d) : view.x * view.y / (view.y - d * (view.y - view.x));
    vec2 p = (vec2(pixel) * 2.0 + 1.0) / vec2(size) - 1.0;
    return vec3(p * view.zw * (reach.z > 0.0 ? 1.0 : depth), depth);
}

// Across a corner or an edge the slope would be that of neither side, so the flatter neighbour tells it.
vec3 Slope(vec3 place, ivec2 pixel, ivec2 way)
{
    vec3 ahead = PlaceAt(pixel + way) - place, behind = place - PlaceAt(pixel - way);
    return abs(ahead.z) < abs(behind.z) ? ahead : behind;
}

void main()
{
    ivec2 pixel = ivec2(gl_FragCoord.xy) * 2;
    vec3 place = PlaceAt(pixel);
    float depth = place.z;
    if (depth > view.y * 0.99) {
        result = vec4(1, 1, 0, 0);
        return;
    }
    vec3 n = normalize(cross(Slope(place, pixel, ivec2(1, 0)), Slope(place, pixel, ivec2(0, 1))));
    if (n.z > 0.0)
        n = -n;
    // Sixteen turns in a square of four by four, which is smoothed away afterwards.
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    float turn = float((cell.x * 4 + cell.y * 7 + (cell.x ^ cell.y) * 2) & 15) * 0.3926991;
    float radius = min(reach.x * reach.y / (reach.z > 0.0 ? 1.0 : depth), 0.25) * float(textureSize(depths, 0).y);
    // The more it slants away, the less exactly the surface is known, and it would look smudged.
    float unsure = 0.004 * depth / max(-dot(n, normalize(place)), 0.1);
    float hidden = 0.0;
    for (int i = 0; i < TAPS; ++i) {
        float angle = float(i) * 2.39996323 + turn;
        float far = radius * (float(i) + 0.6) / float(TAPS);
        vec3 way = PlaceAt(pixel + ivec2(vec2(cos(angle), sin(angle)) * far)) - place;
        float squared = dot(way, way);
        float near = max(1.0 - squared / (reach.x * reach.x), 0.0);
        hidden += near * max(dot(way, n) - unsure, 0.0) * inversesqrt(squared + 0.0004);
    }
    float open = clamp(1.0 - hidden * 2.4 / float(TAPS), 0.0, 1.0);
    // The depth in two parts, as one of eight bits is too coarse.
    float fine = depth / view.y * 255.0;
    result = vec4(open, floor(fine) / 255.0, fract(fine), 0);
}
