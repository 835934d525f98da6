/*
 * Builds a tree from XML text in a single pass, one character at a time. `BeginTag` takes each '<'
 * and `Read` the rest; characters gather in `buffer`, while `state` and `mode` tell what they
 * belong to. When a part ends, the buffer goes to a handler and starts afresh. The handlers build
 * the tree around `currentElement`, the innermost open element. Attributes are handled before the
 * element they belong to, and wait in `attributeList` until `StartElementHandler` takes them.
 */
#include "framework/wiring/text/XMLParser.h"

namespace framework {

// Serves both directions, so a pair added here is read and written alike.
static constexpr std::pair<std::string_view, char> entities[] = {
    {"lt", '<'}, {"gt", '>'}, {"quot", '"'}, {"apos", '\''}, {"amp", '&'}};

char XMLParser::ParseEntityReference(std::string_view name)
{
    for (auto [known, character] : entities)
        if (known == name)
            return character;
    return 0;
}

std::string XMLParser::GetEntityReference(char character)
{
    for (auto [name, known] : entities)
        if (known == character)
            return "&" + std::string(name) + ";";
    return std::string(1, character);
}

XMLElement* XMLParser::Parse()
{
    // A view into `xmlString`, so a handler must not replace the text while parsing runs.
    const std::string_view text = xmlString;
    // Frees the former tree. The fields below are reset with it, or a text that broke off inside a
    // tag would leak into the next parse.
    rootElement.reset();
    currentElement = nullptr;
    attributeList.clear();
    state = stateBefore = Token::None;
    mode = AttributeMode::Name;
    for (std::string* part : {&buffer, &bufferBefore, &elementName, &attributeName})
        part->clear();

    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '<') {
            Read(text[i], i > 0 ? text[i - 1] : 0);
            continue;
        }
        const char next = i + 1 < text.size() ? text[i + 1] : 0;
        BeginTag(next);
        // Skips the mark after '<', as `BeginTag` has already judged it. For "</a>" the buffer
        // then holds "a" and not "/a".
        if (next == '!' || next == '/' || next == '?')
            ++i;
    }
    return rootElement.get();
}

void XMLParser::Read(char character, char before)
{
    switch (character) {
    case ' ':
        ReadSpace();
        break;
    case '"':
        ReadQuote();
        break;
    case '=':
        ReadEquals();
        break;
    case '&':
        // Puts the text so far aside, so that the buffer can gather the name of the entity. For
        // "a&lt;b" it keeps "a" while "lt" is read; at ';' the buffer becomes "a<" and the former
        // state goes on.
        bufferBefore = std::exchange(buffer, {});
        stateBefore = std::exchange(state, Token::Entity);
        break;
    case ';':
        if (state == Token::Entity) {
            buffer = bufferBefore + ParseEntityReference(buffer);
            state = stateBefore;
        } else {
            buffer += character;
        }
        break;
    case '>':
        // A '/' just before '>' marks an element that closes itself.
        EndTag(before == '/');
        break;
    default:
        buffer += character;
    }
}

void XMLParser::ReadSpace()
{
    if (state == Token::Text || (state == Token::Attribute && mode == AttributeMode::Value)) {
        buffer += ' ';
    } else if (state == Token::StartElement) {
        // The first space ends the element's name, and attributes are read from here on. Later
        // spaces between attributes are dropped, while those in values and text are kept.
        elementName = std::exchange(buffer, {});
        mode = AttributeMode::Name;
        state = Token::Attribute;
    }
}

// Outside attributes a quote is an ordinary character. After '=' it opens the value, and the next
// one hands name and value over. For b="x=1" the modes run Name, Assignment, Value and back to
// Name.
void XMLParser::ReadQuote()
{
    if (state != Token::Attribute) {
        buffer += '"';
    } else if (mode == AttributeMode::Assignment) {
        mode = AttributeMode::Value;
    } else if (mode == AttributeMode::Value) {
        AttributeHandler(attributeName, buffer);
        buffer.clear();
        mode = AttributeMode::Name;
    }
}

void XMLParser::ReadEquals()
{
    // Within a value or a text the sign belongs to the content, so "x=1" stays whole.
    if (state != Token::Attribute || mode == AttributeMode::Value) {
        buffer += '=';
    } else if (mode == AttributeMode::Name) {
        attributeName = Strings::Trim(std::exchange(buffer, {}));
        mode = AttributeMode::Assignment;
    }
}

void XMLParser::BeginTag(char next)
{
    // Text is complete once the next tag begins, and has to be handed over before the buffer is
    // cleared. Text before the first tag has no state yet and is dropped.
    if (state == Token::Text)
        TextHandler(buffer);
    else if (state == Token::Entity)
        EntityHandler(buffer);
    buffer.clear();
    if (next == '!')
        state = Token::EntityElement;
    else if (next == '/')
        state = Token::EndElement;
    else if (next == '?')
        state = Token::Declaration;
    else if (state != Token::Declaration && state != Token::EntityElement)
        state = Token::StartElement;
}

void XMLParser::EndTag(bool isClosed)
{
    if (state == Token::Declaration)
        DeclarationHandler(buffer);
    else if (state == Token::EntityElement)
        EntityHandler(buffer);
    else if (state == Token::EndElement)
        EndElementHandler(buffer);
    else if (state == Token::StartElement || state == Token::Attribute) {
        // Without a space the name is still in the buffer, with the '/' of a self-closing tag at
        // its end. For "br/" one of three characters is cut off, which leaves "br". After a space
        // `ReadSpace` has already taken the name.
        if (state == Token::StartElement)
            elementName = buffer.substr(0, buffer.size() - isClosed);
        StartElementHandler(elementName);
        // The start has made the element current, so it must be ended at once, or what follows
        // would become its children.
        if (isClosed)
            EndElementHandler(elementName);
    }
    buffer.clear();
    state = Token::Text;
}

void XMLParser::StartElementHandler(std::string_view name)
{
    auto element = std::make_unique<XMLElement>(Strings::Trim(name), currentElement);
    // Takes the attributes and leaves the list empty for the next element.
    element->attributes = std::exchange(attributeList, {});
    // The raw pointer is taken before ownership moves to the parent, or to `rootElement` if there
    // is none.
    XMLElement* parent = std::exchange(currentElement, element.get());
    if (parent)
        parent->children.push_back(std::move(element));
    else
        rootElement = std::move(element);
}

void XMLParser::EndElementHandler(std::string_view)
{
    // The root has no parent and stays current, so a further element after it becomes its child
    // and does not replace it.
    if (currentElement && currentElement->parent)
        currentElement = currentElement->parent;
}

void XMLParser::AttributeHandler(std::string_view name, std::string_view value)
{
    attributeList.push_back({Strings::Trim(name), std::string(value)});
}

void XMLParser::TextHandler(std::string_view text)
{
    // Drops the blank text between tags, and text without an element to hold it. Text that is kept
    // goes in untrimmed.
    if (!currentElement || Strings::Trim(text).empty())
        return;
    auto& children = currentElement->children;
    // Joins text that something other than an element had parted: "a<!--c-->b" becomes one node
    // "ab".
    if (!children.empty() && children.back()->type == XMLNodeType::Text)
        children.back()->value += text;
    else
        children.push_back(std::make_unique<XMLNode>(XMLNodeType::Text, std::string(text), currentElement));
}

}
