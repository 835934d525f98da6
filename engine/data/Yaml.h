#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A piece of an authored file, with the line on which it stands.
struct YamlNode
{
    enum class Kind : uint8_t
    {
        Scalar,
        List,
        Map
    };

    Kind kind = Kind::Scalar;
    bool isQuoted = false;
    int line = 0;
    std::string key;  ///< Within a mapping.
    std::string text; ///< Of a scalar.
    std::vector<YamlNode> children;

    bool IsMap() const { return kind == Kind::Map; }
    bool IsList() const { return kind == Kind::List; }
    bool IsScalar() const { return kind == Kind::Scalar; }
    /// Nothing at all: `key:` without a value.
    bool IsEmpty() const { return IsScalar() && text.empty() && !isQuoted; }
    const YamlNode* Find(std::string_view wanted) const;
};

/// What is wrong in an authored file, all of it, each with its line.
class FileErrors
{
public:
    explicit FileErrors(std::string path) : path(std::move(path)) {}
    void Add(const YamlNode& where, std::string_view message) { Add(where.line, message); }
    void Add(int line, std::string_view message);
    bool IsEmpty() const { return messages.empty(); }
    const std::vector<std::string>& Messages() const { return messages; }
    void Log() const;
    const std::string path;

private:
    std::vector<std::string> messages;
};

/// Reads plain YAML: mappings, sequences and scalars. What can't be read is added to the errors.
YamlNode ReadYaml(std::string_view text, FileErrors& errors);

}
