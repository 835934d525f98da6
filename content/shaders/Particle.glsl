#include "fragment.glsl"

void main()
{
    result = tint * texture(mainTexture, uv);
}
