#pragma once
#include "framework/Framework.h"

namespace framework {

struct XMLAttribute
{
    std::string name, value;

    const std::string& ToString() const { return value; }
};

enum class XMLNodeType
{
    Text = 0,
    Element = 1
};

class XMLElement;

/// A piece of an XML tree: a text, or an element by its name.
class XMLNode
{
public:
    XMLNode(XMLNodeType type, std::string value, XMLElement* parent)
        : type(type), value(std::move(value)), parent(parent)
    {}
    virtual ~XMLNode() = default;

    const XMLNodeType type;
    std::string value;
    XMLElement* const parent;
};

class XMLElement : public XMLNode
{
public:
    XMLElement(std::string name, XMLElement* parent) : XMLNode(XMLNodeType::Element, std::move(name), parent)
    {}

    std::vector<XMLAttribute> attributes;
    std::vector<std::unique_ptr<XMLNode>> children;
};

/// Reads XML of any quality, and makes of it what it can. It checks nothing and reports no errors: an end tag
/// ends the innermost element whatever it says, and only a space ends a tag's name. Who derives from it may
/// listen to the parts.
class XMLParser
{
public:
    XMLParser() = default;
    explicit XMLParser(std::string xmlText) : xmlString(std::move(xmlText)) {}
    virtual ~XMLParser() = default;

    const std::string& XMLString() const { return xmlString; }
    void XMLString(std::string value) { xmlString = std::move(value); }

    /// None if the text holds no element. The tree is the parser's, and lasts until the next call.
    virtual XMLElement* Parse();
    XMLElement* Parse(std::string xmlText)
    {
        XMLString(std::move(xmlText));
        return Parse();
    }
    XMLElement* XMLRootElement() const { return rootElement.get(); }

    /// "lt" is '<'; the character 0 for a name that nobody knows.
    static char ParseEntityReference(std::string_view name);
    /// '<' is "&lt;"; other characters stand for themselves.
    static std::string GetEntityReference(char character);

protected:
    virtual void DeclarationHandler(std::string_view) {}
    virtual void EntityHandler(std::string_view) {}
    virtual void StartElementHandler(std::string_view name);
    virtual void EndElementHandler(std::string_view name);
    virtual void AttributeHandler(std::string_view name, std::string_view value);
    virtual void TextHandler(std::string_view text);

private:
    enum class Token
    {
        None,
        Declaration,
        EntityElement,
        StartElement,
        EndElement,
        Attribute,
        Text,
        Entity
    };
    enum class AttributeMode
    {
        Name,
        Assignment,
        Value
    };
    void Read(char character, char before);
    void ReadSpace();
    void ReadQuote();
    void ReadEquals();
    void BeginTag(char next);
    void EndTag(bool isClosed);

    std::string xmlString;
    std::unique_ptr<XMLElement> rootElement;
    XMLElement* currentElement = nullptr;
    std::vector<XMLAttribute> attributeList;

    Token state = Token::None, stateBefore = Token::None;
    AttributeMode mode = AttributeMode::Name;
    std::string buffer, bufferBefore, elementName, attributeName;
};

}
