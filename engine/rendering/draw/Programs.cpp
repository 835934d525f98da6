/*
 * Builds the shader programs from the files in the shaders folder and keeps them until the quality
 * changes or they are released. Surfaces and depth share one quick table and screen effects have
 * another; behind both, Build looks in a map by file and defines, so that the same pair is
 * compiled once. Build pastes included files in, compiles, links and then ties blocks and textures
 * to fixed places. Where a file can't be used, a plain program in one color takes its place.
 */
#include "engine/rendering/draw/Programs.h"
#include "engine/data/Asset.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

// The order must match ShaderId, whose value is the index here and the row in surfaces.
constexpr std::string_view names[] = {
    "Lit", "Toy", "Dither", "Rim", "Unlit", "Particle", "Sky", "Mirror", "Decal", "Ui", "UiRing"};
// Unmistakable, and free of anything that could be damaged.
constexpr const char* plainVertex = R"(#version 330 core
layout(std140) uniform Frame { mat4 toClip; };
struct Instance { vec4 x, y, z, color, emission, surface, tiling, extra; uvec4 bits; };
layout(std140) uniform Instances { Instance instances[100]; };
layout(location = 0) in vec3 vertexPosition;
void main()
{
    vec4 p = vec4(vertexPosition, 1);
    gl_Position = toClip * vec4(dot(instances[gl_InstanceID].x, p), dot(instances[gl_InstanceID].y, p),
        dot(instances[gl_InstanceID].z, p), 1);
})";
constexpr const char* plainFragment = R"(#version 330 core
out vec4 result;
void main() { result = vec4(1, 0, 1, 1); })";

// Entries of a map stay where they are when others are added, which the pointers in the two tables
// below rely on.
std::map<std::string, Program, std::less<>> programs;
// Two to the power of the five needs that DefinesOf knows; another need would double it.
constexpr int combinations = 32;                  ///< Of needs.
// A place is the row times 32 plus the needs: row 3 with needs 5 is at 101. The eleven names leave
// row 11 free for depth.
std::array<Program*, 12 * combinations> surfaces; ///< By shader; the last row is for depth.
int quality = 0;
struct ScreenProgram
{
    const char *file, *defines;
    const Program* program;
};
std::vector<ScreenProgram> screenPrograms;

std::string Folder() { return Files::Join(Assets::ContentFolder(), "shaders"); }

// Gives the source with everything that it includes, or says what is missing.
bool Include(const std::string& file, std::string& source, int depth = 0)
{
    const auto text = Files::ReadText(Files::Join(Folder(), file));
    // The limit stops files that include each other in a ring.
    if (!text || depth > 8) {
        Log::Error(LogContext(file), "This shader can't be read: {0}", text.message);
        return false;
    }
    constexpr std::string_view include = "#include \"";
    size_t at = 0;
    const std::string& all = text.content;
    while (at < all.size()) {
        // Without a last line break find gives npos, and the end falls on the last character
        // instead. An include is followed only if it stands at the very front of its line.
        const size_t end = std::min(all.find('\n', at), all.size() - 1);
        const std::string_view line = std::string_view(all).substr(at, end + 1 - at);
        if (!line.starts_with(include))
            source += line;
        else if (!Include(std::string(line.substr(include.size(), line.rfind('"') - include.size())), source,
                     depth + 1))
            return false;
        at = end + 1;
    }
    source += '\n';
    return true;
}

std::string FirstLine(const char* text)
{
    const std::string_view all(text);
    return std::string(all.substr(0, all.find('\n')));
}

GLuint Compile(GLenum stage, const char* source, const std::string& file)
{
    const GLuint shader = gl::CreateShader(stage);
    gl::ShaderSource(shader, 1, &source, nullptr);
    gl::CompileShader(shader);
    GLint isGood = 0;
    gl::GetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood)
        return shader;
    char text[1024] = "";
    gl::GetShaderInfoLog(shader, sizeof(text), nullptr, text);
    Log::Error(LogContext(file), "This shader is damaged: {0}", FirstLine(text));
    gl::DeleteShader(shader);
    return 0;
}

// Takes over both shaders and deletes them; a 0 from a failed Compile is ignored by OpenGL. An
// attached shader lives on as long as its program needs it, so it can go right after linking.
GLuint Link(GLuint vertex, GLuint fragment, const std::string& file)
{
    GLuint program = 0;
    if (vertex && fragment) {
        program = gl::CreateProgram();
        gl::AttachShader(program, vertex);
        gl::AttachShader(program, fragment);
        gl::LinkProgram(program);
        GLint isGood = 0;
        gl::GetProgramiv(program, GL_LINK_STATUS, &isGood);
        if (!isGood) {
            char text[1024] = "";
            gl::GetProgramInfoLog(program, sizeof(text), nullptr, text);
            Log::Error(LogContext(file), "This shader doesn't fit together: {0}", FirstLine(text));
            gl::DeleteProgram(program);
            program = 0;
        }
    }
    gl::DeleteShader(vertex);
    gl::DeleteShader(fragment);
    return program;
}

void Connect(Program& program)
{
    // Uniform1i sets values in the program in use, so this has to come first.
    gl::UseProgram(program.id);
    constexpr std::pair<const char*, int> blocks[] = {{"Frame", 0}, {"Lights", 1}, {"Instances", 2}};
    for (auto [name, place] : blocks)
        if (const GLuint index = gl::GetUniformBlockIndex(program.id, name); index != GL_INVALID_INDEX)
            gl::UniformBlockBinding(program.id, index, place);
    // Names that share a unit, such as mainTexture and picture, can't hold different textures in
    // one program.
    constexpr std::pair<const char*, int> textures[] = {{"mainTexture", MainUnit}, {"picture", MainUnit},
        {"occlusion", MainUnit}, {"emissionMap", EmissionUnit}, {"bumpMap", BumpUnit},
        {"stickerMap", StickerUnit}, {"sunShadowMap", SunShadowUnit}, {"sunDepths", SunDepthUnit},
        {"lampShadowMap", LampShadowUnit}, {"depths", DepthUnit}, {"cookie", CookieUnit},
        {"ownDepths", EmissionUnit}, {"surroundings", BumpUnit}, {"reflection", ReflectionUnit},
        {"shownDepths", ShownUnit}};
    for (auto [name, unit] : textures)
        if (const GLint place = gl::GetUniformLocation(program.id, name); place >= 0)
            gl::Uniform1i(place, unit);
    const std::pair<const char*, GLint*> uniforms[] = {{"clip", &program.clip}, {"texel", &program.texel},
        {"view", &program.view}, {"reach", &program.reach}, {"tint", &program.tint},
        {"rotation", &program.rotation}, {"viewRight", &program.viewRight}, {"viewUp", &program.viewUp},
        {"viewAhead", &program.viewAhead}};
    // A name that the program lacks gives -1, which glUniform calls ignore, so PostEffects can set
    // clip, view and reach without asking which of them a program has.
    for (auto [name, place] : uniforms)
        *place = gl::GetUniformLocation(program.id, name);
}

Program& Build(const std::string& vertexFile, const std::string& file, const std::string& defines)
{
    Program& program = programs[file + defines];
    if (program.id)
        return program;
    // The version has to be the first line, so the files go without one. The sizes are written in
    // so that arrays in the shaders can match the buffers filled from here.
    const std::string start = "#version 330 core\n#define QUALITY " + std::to_string(quality) +
        "\n#define LIGHTS " + std::to_string(Programs::mostLights) + "\n#define INSTANCES " +
        std::to_string(Programs::MostInstances()) + "\n" + defines;
    std::string vertex = start, fragment = start;
    if (Include(vertexFile, vertex) && Include(file, fragment))
        program.id = Link(Compile(GL_VERTEX_SHADER, vertex.c_str(), vertexFile),
            Compile(GL_FRAGMENT_SHADER, fragment.c_str(), file), file);
    if (!program.id)
        program.id = Link(Compile(GL_VERTEX_SHADER, plainVertex, "plain"),
            Compile(GL_FRAGMENT_SHADER, plainFragment, "plain"), "plain");
    Connect(program);
    return program;
}

std::string DefinesOf(int needs)
{
    std::string defines;
    if (needs & Programs::Details)
        defines += "#define DETAILS\n";
    if (needs & Programs::Holes)
        defines += "#define HOLES\n";
    if (needs & Programs::SeeThrough)
        defines += "#define SEE_THROUGH\n";
    if (needs & Programs::Reflections)
        defines += "#define REFLECTIONS\n";
    if (needs & Programs::Plain)
        defines += "#define PLAIN\n";
    return defines;
}

// The files are there to be read by the graphics card; as assets they are only names for materials.
const AssetReader reader{".glsl", [](const std::string& file, Assets::Parts& parts) -> std::string {
                             // A path without a slash works too, since npos + 1 is 0. For
                             // shaders/Lit.glsl the name is Lit; bloom.glsl isn't among the names
                             // and adds no part.
                             const size_t start = file.rfind('/') + 1;
                             const std::string name = file.substr(start, file.rfind('.') - start);
                             if (std::find(std::begin(names), std::end(names), name) != std::end(names))
                                 parts.push_back({"", Create<Shader>(name)});
                             return {};
                         }};

}

int Programs::MostInstances()
{
    // Asked once, at the first call, when an OpenGL context must be there. 16384 bytes is the
    // least that OpenGL promises, and it stays if the query gives nothing.
    static const int most = [] {
        GLint size = 16384;
        gl::GetIntegerv(GL_MAX_UNIFORM_BLOCK_SIZE, &size);
        return std::min(size, 65536) / instanceSize;
    }();
    return most;
}

const Program& Programs::OfSurface(ShaderId shader, int needs)
{
    Program*& program = surfaces[static_cast<int>(shader) * combinations + needs];
    if (!program) {
        // Shaders up to Dither share Lit.glsl, and with equal needs the same program.
        const bool isLit = shader <= ShaderId::Dither, is2D = shader >= ShaderId::Ui;
        program =
            &Build("vertex.glsl", std::string(isLit ? names[0] : names[static_cast<int>(shader)]) + ".glsl",
                DefinesOf(needs) +
                    (isLit                              ? "#define LIT\n"
                            : is2D                      ? "#define UI\n"
                            : shader == ShaderId::Decal ? "#define DECAL\n"
                                                        : ""));
    }
    return *program;
}

const Program& Programs::OfDepth(int needs)
{
    // Only holes change the depth program, so entries that differ in other needs point to the same
    // one.
    Program*& program = surfaces[11 * combinations + needs];
    if (!program)
        program = &Build("vertex.glsl", "depth.glsl", DefinesOf(needs & Holes));
    return *program;
}

const Program& Programs::OfSky() { return OfScreen("Sky.glsl"); }

const Program& Programs::OfScreen(const char* file, const char* defines)
{
    // Compares addresses, not text, so the strings have to outlive the table, as literals do. The
    // same text at another address only adds an entry, since Build finds the program that it has.
    for (const ScreenProgram& known : screenPrograms)
        if (known.file == file && known.defines == defines)
            return *known.program;
    screenPrograms.push_back({file, defines, &Build("screen.glsl", file, defines)});
    return *screenPrograms.back().program;
}

void Programs::Quality(int level)
{
    // The level is written into each source, so programs of another level can't be kept.
    if (level != quality)
        Release();
    quality = level;
}

void Programs::Release()
{
    // The tables point into the map and must be emptied with it. References handed out before are
    // dead after this.
    for (const auto& [name, program] : programs)
        gl::DeleteProgram(program.id);
    programs.clear();
    surfaces = {};
    screenPrograms.clear();
}

}
