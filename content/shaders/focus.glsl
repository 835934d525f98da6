// Depth of field: blurs what lies far away.
in vec2 at;
uniform sampler2D picture, depths;
uniform vec4 clip;  // the part of the depths that the picture shows, in pixels
uniform vec4 view;  // near and far plane; where the blur begins; 1 / how much farther it is full
uniform vec4 reach; // how far a full blur reaches across and up; z: 1 for an orthographic view
out vec4 result;

float BlurAt(vec2 place)
{
    float depth = texelFetch(depths, ivec2(clip.xy + clamp(place, 0.0, 0.9999) * clip.zw), 0).r;
    float distance = reach.z > 0.5 ? mix(view.x, view.y, depth) : view.x * view.y / mix(view.y, view.x, depth);
    return clamp((distance - view.z) * view.w, 0.0, 1.0);
}

void main()
{
    vec4 center = textureLod(picture, at, 0.0);
    float blur = BlurAt(at);
    vec3 sum = center.rgb;
    float weights = 1.0;
    if (blur > 0.0)
        for (int i = 0; i < TAPS; ++i) {
            float turn = float(i) * 2.39996323, away = sqrt((float(i) + 0.5) / float(TAPS));
            vec2 place = at + blur * away * reach.xy * vec2(cos(turn), sin(turn));
            // What is sharp doesn't bleed into what is blurred behind it.
            float weight = min(BlurAt(place) / blur, 1.0) * exp(-2.0 * away * away);
            sum += textureLod(picture, place, 0.0).rgb * weight;
            weights += weight;
        }
    result = vec4(sum / weights, center.a);
}
