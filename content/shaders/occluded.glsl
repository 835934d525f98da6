// Applies the ambient occlusion. Shade in a toy room is warm, never grey.
in vec2 at;
uniform sampler2D occlusion;
out vec4 result;

void main() { result = vec4(mix(vec3(0.3, 0.16, 0.1), vec3(1), textureLod(occlusion, at, 0.0).r), 1); }
