// Applies the ambient occlusion. Shade in a toy room is warm, never grey.
in vec2 at;
uniform sampler2D occlusion;
out vec4 result;

#ifdef EDGES
uniform sampler2D depths;
uniform vec4 view;  // near, far
uniform vec4 reach; // z: above 0 for a flat view

// It is half as large as the picture: of the four places around, those count that lie on the same surface.
float Open()
{
    float d = texelFetch(depths, ivec2(gl_FragCoord.xy), 0).r;
    float own = reach.z > 0.0 ? mix(view.x / view.y, 1.0, d) : view.x / (view.y - d * (view.y - view.x));
    ivec2 last = textureSize(occlusion, 0) - 1;
    vec2 place = gl_FragCoord.xy * 0.5 - 0.5, part = fract(place);
    float sum = 0.0, weights = 0.0;
    for (int i = 0; i < 4; ++i) {
        ivec2 step = ivec2(i & 1, i >> 1);
        vec4 found = texelFetch(occlusion, clamp(ivec2(floor(place)) + step, ivec2(0), last), 0);
        vec2 share = mix(1.0 - part, part, vec2(step));
        float weight = share.x * share.y * max(1.0 - abs((found.g + found.b / 255.0) / own - 1.0) * 20.0, 0.001);
        sum += found.r * weight;
        weights += weight;
    }
    return sum / weights;
}
#else
float Open() { return textureLod(occlusion, at, 0.0).r; }
#endif

void main() { result = vec4(mix(vec3(0.3, 0.16, 0.1), vec3(1), Open()), 1); }
