// What only some surfaces have: emission and normal maps, stickers, and triplanar mapping.
flat in vec4 tiling;
flat in vec4 extra; // sticker tiling
in vec3 ownPosition;
in vec3 ownNormal;
in vec3 undyed;
uniform sampler2D emissionMap, bumpMap, stickerMap;

const uint sticker = 1u, byPosition = 2u, inWorld = 4u, dye = 16u;

vec4 FromThreeSides(vec3 p, vec3 n)
{
    vec3 weight = n * n;
    weight *= weight;
    weight /= weight.x + weight.y + weight.z;
    return texture(mainTexture, p.zy * tiling.xy + tiling.zw) * weight.x +
        texture(mainTexture, p.xz * tiling.xy + tiling.zw) * weight.y +
        texture(mainTexture, p.xy * tiling.xy + tiling.zw) * weight.z;
}

// Needs no tangents: the tangent frame follows from screen-space derivatives.
vec3 Bumped(vec3 n, vec2 at)
{
    vec3 px = dFdx(position), py = dFdy(position);
    vec2 ux = dFdx(at), uy = dFdy(at);
    vec3 a = cross(py, n), b = cross(n, px);
    vec3 t = a * ux.x + b * uy.x, s = a * ux.y + b * uy.y;
    float size = inversesqrt(max(max(dot(t, t), dot(s, s)), 1e-20));
    vec3 bump = texture(bumpMap, at).xyz * 2.0 - 1.0;
    return normalize(t * size * bump.x + s * size * bump.y + n * bump.z);
}

void AddDetails(inout vec4 color, inout vec3 glow, inout vec3 n)
{
    vec2 at = uv * tiling.xy + tiling.zw;
    vec4 seen;
    if ((bits.z & byPosition) != 0u)
        seen = (bits.z & inWorld) != 0u ? FromThreeSides(position, n)
                                        : FromThreeSides(ownPosition, normalize(ownNormal));
    else
        seen = texture(mainTexture, at);
    if ((bits.z & sticker) != 0u) {
        vec4 stuck = texture(stickerMap, (uv - 0.5) * extra.x + 0.5);
        seen.rgb = mix(seen.rgb, stuck.rgb, stuck.a);
    }
    if ((bits.z & bleach) != 0u)
        seen.rgb = Bleached(seen.rgb);
    if ((bits.z & dye) != 0u) {
        color.rgb = mix(undyed, color.rgb, seen.a);
        seen.a = 1.0;
    }
    color *= vec4(Linear(seen.rgb), seen.a);
    glow *= Linear(texture(emissionMap, at).rgb);
    n = Bumped(n, at);
}
