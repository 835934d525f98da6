/*
 * Builds a tree of YamlNode from libyaml's stream of events and gathers errors with their lines.
 * Document pulls events through Next and hands them to Take, which calls itself for what lies
 * inside lists and maps. They all share one current event, which the next call of Next frees, so
 * its content must be copied out before. Once hasFailed is set Next yields nothing more, and the
 * calls unwind with the tree as far as it got.
 */
#include "engine/data/Yaml.h"
#include "engine/system/Log.h"
#include <algorithm>
#include <yaml.h>

namespace engine {

const YamlNode* YamlNode::Find(std::string_view wanted) const
{
    if (IsMap())
        for (const YamlNode& child : children)
            if (child.key == wanted)
                return &child;
    return nullptr;
}

void FileErrors::Add(int line, std::string_view message)
{
    std::string told = path + ":" + std::to_string(line) + ": " + std::string(message);
    // The same message for the same line is kept once, which matters as TreeReader::Fill can read
    // all fields twice.
    if (std::ranges::find(messages, told) == messages.end())
        messages.push_back(std::move(told));
}

void FileErrors::Log() const
{
    for (const std::string& message : messages)
        Log::Error(message);
}

namespace {

// Take calls itself for each level, so without a limit a deeply nested text could use up the
// stack. The root has depth 0; 200 is still read, 201 ends the reading.
constexpr int deepest = 200;

class Parser
{
public:
    Parser(std::string_view text, FileErrors& errors) : errors(errors)
    {
        yaml_parser_initialize(&parser);
        // libyaml doesn't copy the text, so it must outlive the parser.
        yaml_parser_set_input_string(
            &parser, reinterpret_cast<const unsigned char*>(text.data()), text.size());
    }
    ~Parser()
    {
        yaml_event_delete(&event);
        yaml_parser_delete(&parser);
    }

    YamlNode Document()
    {
        YamlNode root;
        while (Next() && event.type != YAML_STREAM_END_EVENT) {
            if (event.type == YAML_STREAM_START_EVENT || event.type == YAML_DOCUMENT_START_EVENT ||
                event.type == YAML_DOCUMENT_END_EVENT)
                continue;
            // Lines count from 1, so a line other than 0 means that the root has been taken and
            // this event begins a second one.
            if (root.line) {
                errors.Add(Line(), "only one document may stand in a file");
                break;
            }
            Take(root, 0);
        }
        return root;
    }

private:
    // libyaml counts lines from 0.
    int Line() const { return static_cast<int>(event.start_mark.line) + 1; }

    bool Next()
    {
        if (hasFailed)
            return false;
        yaml_event_delete(&event);
        if (yaml_parser_parse(&parser, &event))
            return true;
        // An event of zeros is none to libyaml, so the next yaml_event_delete, at the latest in
        // the destructor, has nothing to free.
        event = {};
        hasFailed = true;
        errors.Add(static_cast<int>(parser.problem_mark.line) + 1,
            parser.problem ? parser.problem : "can't be read");
        return false;
    }

    // The event under way begins the node.
    void Take(YamlNode& node, int depth)
    {
        node.line = Line();
        if (depth > deepest) {
            errors.Add(Line(), "too many things lie within each other");
            hasFailed = true;
            return;
        }
        switch (event.type) {
        case YAML_SCALAR_EVENT:
            TakeScalar(node);
            break;
        case YAML_SEQUENCE_START_EVENT: {
            CheckPlain(event.data.sequence_start.anchor, event.data.sequence_start.tag);
            node.kind = YamlNode::Kind::List;
            // The reference to the new child holds during Take, as nothing else is added to this
            // list until it returns.
            while (Next() && event.type != YAML_SEQUENCE_END_EVENT)
                Take(node.children.emplace_back(), depth + 1);
            break;
        }
        case YAML_MAPPING_START_EVENT:
            CheckPlain(event.data.mapping_start.anchor, event.data.mapping_start.tag);
            node.kind = YamlNode::Kind::Map;
            while (Next() && event.type != YAML_MAPPING_END_EVENT)
                TakeEntry(node, depth);
            CheckKeys(node);
            break;
        default:
            // An alias ends up here. It is a single event, so the node stays empty and reading
            // goes on.
            errors.Add(Line(), "anchors and aliases are not used in our files");
            break;
        }
    }

    void TakeScalar(YamlNode& node)
    {
        const auto& scalar = event.data.scalar;
        CheckPlain(scalar.anchor, scalar.tag);
        node.text.assign(reinterpret_cast<const char*>(scalar.value), scalar.length);
        // Keeps the text "12" in quotes apart from a plain 12.
        node.isQuoted = scalar.style != YAML_PLAIN_SCALAR_STYLE;
    }

    void TakeEntry(YamlNode& map, int depth)
    {
        YamlNode& child = map.children.emplace_back();
        if (event.type != YAML_SCALAR_EVENT) {
            errors.Add(Line(), "a key must be a plain word");
            // A list or map as a key would bring events of its own that nothing here consumes, so
            // reading ends.
            hasFailed = true;
            return;
        }
        child.key.assign(reinterpret_cast<const char*>(event.data.scalar.value), event.data.scalar.length);
        const int line = Line();
        if (Next())
            Take(child, depth + 1);
        child.line = line;
    }

    // One error, as all keys of a list's entry come twice when the line is lost that begins it.
    void CheckKeys(const YamlNode& map)
    {
        constexpr size_t most = 200; // Larger maps are tables, and comparing all their keys would take long.
        const auto& keys = map.children;
        const YamlNode* first = nullptr;
        std::string twice;
        // Each key is compared with those before it, so the error stands at the repetition: a, b,
        // a, b gives "given twice: a, b" at the second a. Maps with 200 keys or more aren't
        // checked.
        for (auto key = keys.begin(); key != keys.end() && keys.size() < most; ++key)
            if (std::any_of(
                    keys.begin(), key, [&](const YamlNode& before) { return before.key == key->key; })) {
                twice.append(first ? ", " : "").append(key->key);
                first = first ? first : &*key;
            }
        if (first)
            errors.Add(*first, "given twice: " + twice);
    }

    void CheckPlain(const void* anchor, const void* tag)
    {
        if (anchor || tag)
            errors.Add(Line(), "anchors and tags are not used in our files");
    }

    FileErrors& errors;
    yaml_parser_t parser{};
    yaml_event_t event{};
    bool hasFailed = false;
};

}

YamlNode ReadYaml(std::string_view text, FileErrors& errors) { return Parser(text, errors).Document(); }

}
