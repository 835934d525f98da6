#pragma once
#include "engine/rendering/Shader.h"
#include "engine/rendering/Texture.h"

namespace engine {

enum class Blend
{
    Opaque,
    Alpha,
    Additive
};
DESCRIBE_ENUM(Blend, Opaque, Alpha, Additive)

enum class Cull
{
    Back,
    Front,
    Off
};
DESCRIBE_ENUM(Cull, Back, Front, Off)

enum class DepthTest
{
    LessEqual,
    Always,
    Greater
};
DESCRIBE_ENUM(DepthTest, LessEqual, Always, Greater)

/// What a surface is made of: a shader and the values of its properties, by name.
class Material : public Asset
{
public:
    static Material* Make(Shader* shader, std::string name = {});
    static Material* Make(std::string_view shader, std::string name = {})
    {
        return Make(Shader::Named(shader), std::move(name));
    }

    struct NamedColor
    {
        std::string name;
        engine::Color value;
        DESCRIBE(NamedColor, void, (name, value))
    };
    struct NamedFloat
    {
        std::string name;
        float value = 0;
        DESCRIBE(NamedFloat, void, (name, value))
    };
    struct NamedVector
    {
        std::string name;
        Vec4 value;
        DESCRIBE(NamedVector, void, (name, value))
    };
    struct NamedTexture
    {
        std::string name;
        Ref<engine::Texture> texture;
        Vec2 scale{1, 1}, offset;
        DESCRIBE(NamedTexture, void, (name, texture, scale, offset))
    };

    // What files store. Running code uses the operations below, which know when something has changed.
    Ref<engine::Shader> shader;
    std::vector<NamedColor> colors;
    std::vector<NamedFloat> floats;
    std::vector<NamedVector> vectors;
    std::vector<NamedTexture> textures;
    std::vector<std::string> keywords;
    int renderQueue = -1; ///< -1: the shader's own.
    Blend blend = Blend::Opaque;
    Cull cull = Cull::Back;
    DepthTest depthTest = DepthTest::LessEqual;
    bool depthWrite = true;

    engine::Shader* Shader() const { return shader; }
    void Shader(engine::Shader* value);
    int RenderQueue() const;
    void RenderQueue(int value);

    /// Whether the shader declares the name. Unknown names read 0, white or none, and writing them does
    /// nothing.
    bool HasProperty(std::string_view name) const;
    float Float(std::string_view name) const;
    void Float(std::string_view name, float value);
    int Int(std::string_view name) const { return static_cast<int>(Float(name)); }
    void Int(std::string_view name, int value) { Float(name, static_cast<float>(value)); }
    engine::Color Color(std::string_view name) const;
    void Color(std::string_view name, engine::Color value);
    Vec4 Vector(std::string_view name) const;
    void Vector(std::string_view name, Vec4 value);
    /// None when nobody set one.
    engine::Texture* Texture(std::string_view name) const;
    void Texture(std::string_view name, engine::Texture* value);
    Vec2 TextureScale(std::string_view name) const;
    void TextureScale(std::string_view name, Vec2 value);
    Vec2 TextureOffset(std::string_view name) const;
    void TextureOffset(std::string_view name, Vec2 value);

    /// The main colour and texture, whatever the shader calls them.
    engine::Color Color() const { return Color(Shader::mainColor); }
    void Color(engine::Color value) { Color(Shader::mainColor, value); }
    engine::Texture* MainTexture() const { return Texture(Shader::mainTexture); }
    void MainTexture(engine::Texture* value) { Texture(Shader::mainTexture, value); }
    Vec2 MainTextureScale() const { return TextureScale(Shader::mainTexture); }
    void MainTextureScale(Vec2 value) { TextureScale(Shader::mainTexture, value); }
    Vec2 MainTextureOffset() const { return TextureOffset(Shader::mainTexture); }
    void MainTextureOffset(Vec2 value) { TextureOffset(Shader::mainTexture, value); }

    bool HasKeyword(std::string_view keyword) const;
    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);
    const std::vector<std::string>& Keywords() const { return keywords; }

    void OnEnable() override;
    void Check(const YamlNode& file, FileErrors& errors) const override;

    /// For the drawing code: the values as shaders take them, worked out after changes.
    const struct MaterialValues& Values() const;
    /// The renderer that made this material as its own copy.
    Ref<class Renderer> owner;

private:
    bool Knows(std::string_view name) const;
    mutable std::shared_ptr<MaterialValues> values;
    mutable uint32_t globalsVersion = 0;
    mutable bool isStale = true;

    DESCRIBE(Material, Asset,
        (shader, colors, floats, vectors, textures, keywords, renderQueue, blend, cull, depthTest,
            depthWrite),
        ((void(engine::Color))Color, (void(int))RenderQueue, EnableKeyword, DisableKeyword))
};

}
