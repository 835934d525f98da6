/*
 * Checks which tree XMLParser makes of sound and of broken text, and that a derived class hears of
 * the declarations. Trees are compared as single lines written by Tree.
 */
#include "framework/wiring/text/XMLParser.h"
#include <gtest/gtest.h>

using namespace framework;

namespace {

/// Also writes down the declarations.
class Listener : public XMLParser
{
public:
    std::string heard;
    void DeclarationHandler(std::string_view text) override { heard += text; }
};

// Writes a node and all below it as one line, such as a x=1 (b) ('hi'): name, attributes, then
// each child in brackets, with texts in quotes.
std::string Tree(const XMLNode* node)
{
    if (!node)
        return "none";
    if (node->type == XMLNodeType::Text)
        return "'" + node->value + "'";
    const auto& element = static_cast<const XMLElement&>(*node);
    std::string text = element.value;
    for (const XMLAttribute& attribute : element.attributes)
        text += " " + attribute.name + "=" + attribute.value;
    for (const auto& child : element.children)
        text += " (" + Tree(child.get()) + ")";
    return text;
}

}

TEST(Xml, IsReadAsWellAsItGoes)
{
    // An end tag closes whatever is open, whatever its name, and a surplus one is passed over.
    // Elements after the root become its children, while text there is dropped, as is text of
    // blanks only. Attributes in single quotes are not read.
    const std::pair<const char*, const char*> cases[] = {
        {R"(<a x="1" y="2 = 2"><b/>hi &amp; bye</a> lost)", "a x=1 y=2 = 2 (b) ('hi & bye')"},
        {R"(<?xml version="1.0"?><!DOCTYPE a><a><b c="&lt;d" />x</a>)", "a (b c=<d) ('x')"},
        {"<a><b>1</c><b>2</b></a><d/>", "a (b ('1')) (b ('2')) (d)"},
        {"<a></a></a><b></b>", "a (b)"},
        {"<a x='1'></a>", "a"},
        {"<a>\n  <b>  </b>\n</a>", "a (b)"},
        {"<a>text<", "a ('text')"},
        {"no element", "none"},
        {"", "none"},
    };
    XMLParser parser("<a>as given</a>");
    EXPECT_EQ(Tree(parser.Parse()), "a ('as given')");
    // One parser reads all the cases, so nothing of an earlier tree may be left in a later one.
    for (auto [text, tree] : cases)
        EXPECT_EQ(Tree(parser.Parse(text)), tree) << text;
    // An unknown entity becomes one null character. The expected string is built with a length, as
    // a literal would end before it.
    EXPECT_EQ(parser.Parse("<a>&what;</a>")->children[0]->value, std::string(1, '\0'));
    EXPECT_EQ(XMLParser::GetEntityReference('<') + XMLParser::GetEntityReference('x'), "&lt;x");
}

TEST(Xml, TellsItsPartsToWhoDerives)
{
    Listener listener;
    listener.Parse(R"(<?xml version="1.0"?><a/>)");
    // The parts arrive one by one and without the blanks between them, so they run together here.
    EXPECT_EQ(listener.heard, R"(xmlversion="1.0"?)");
}
