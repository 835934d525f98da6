// Projects one cube face into an equirectangular panorama, such as skies are.
in vec2 at;
uniform sampler2D picture;
uniform vec4 viewRight, viewUp, viewAhead;
out vec4 result;

void main()
{
    float turn = (at.x - 0.5) * 6.2831853, rise = (at.y - 0.5) * 3.14159265;
    vec3 d = vec3(sin(turn) * cos(rise), sin(rise), cos(turn) * cos(rise));
    float ahead = dot(d, viewAhead.xyz);
    vec2 p = vec2(dot(d, viewRight.xyz), dot(d, viewUp.xyz)) / ahead;
    if (ahead <= 0.0 || max(abs(p.x), abs(p.y)) > 1.001)
        discard;
    result = vec4(textureLod(picture, p * 0.5 + 0.5, 0.0).rgb, 1);
}
