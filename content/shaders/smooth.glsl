// A bilateral blur: takes the noise out of the ambient occlusion where neighbours lie on the same surface.
in vec2 at;
uniform sampler2D picture;
out vec4 result;

float DepthOf(vec4 found) { return found.g + found.b / 255.0; }

void main()
{
    ivec2 corner = ivec2(gl_FragCoord.xy) - 2, last = textureSize(picture, 0) - 1;
    vec4 own = texelFetch(picture, corner + 2, 0);
    float depth = DepthOf(own);
    float sum = 0.0, weights = 0.0;
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) {
            vec4 other = texelFetch(picture, clamp(corner + ivec2(x, y), ivec2(0), last), 0);
            float weight = max(1.0 - abs(DepthOf(other) / depth - 1.0) * 20.0, 0.001);
            sum += other.r * weight;
            weights += weight;
        }
    result = vec4(sum / weights, own.gb, 0);
}
