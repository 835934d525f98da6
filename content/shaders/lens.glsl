// Lens distortion: bulges or pinches the picture; its corners never show what lies beyond it.
in vec2 at;
uniform sampler2D picture;
uniform vec4 reach; // how much, across and up
out vec4 result;

void main()
{
    vec2 away = at - 0.5;
    vec2 bend = (1.0 + reach.xy * dot(away, away)) / (1.0 + max(reach.xy, 0.0) * 0.5);
    result = textureLod(picture, 0.5 + away * bend, 0.0);
}
