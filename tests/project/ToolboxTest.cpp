// Ready-made classes that nothing in play uses say so, so that nobody takes them for a part of what he sees.
#include "engine/data/SceneFile.h"
#include "tests/pilots/PlayGame.h"
#include <regex>
#include <sstream>

using namespace engine;

namespace {

using Words = std::set<std::string, std::less<>>;

// Takes each longest run of letters, digits and underscores: "Find<Duck>(a_1)" gives Find, Duck
// and a_1. Keywords and numbers come along too, but Live() drops words that name no piece.
void AddWords(std::string_view text, Words& words)
{
    const auto isPart = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (auto at = text.begin(); at != text.end();) {
        const auto begin = std::find_if(at, text.end(), isPart);
        at = std::find_if_not(begin, text.end(), isPart);
        // Punctuation at the end of the text leaves an empty run, which is no word.
        if (begin != at)
            words.emplace(begin, at);
    }
}

/// A class with its functions, or a function.
struct Piece
{
    Words words;
    std::string place; ///< Of a described class.
    bool isMarked = false;
};

/// All code of the framework and the game, and what is used in any case.
struct Code
{
    // By bare name: a class in its header, its members in a .cpp and the overloads of a function
    // gather under one key.
    std::map<std::string, Piece, std::less<>> pieces;
    Words roots;

    // Cuts a file into top-level declarations by counting brackets line by line, and hands each to
    // Add() with the comment above it.
    void Read(const std::string& path, const std::string& text)
    {
        std::istringstream lines(text);
        std::string piece, comment;
        int depth = 0;
        for (std::string line; std::getline(lines, line);) {
            // These lines part declarations only at depth 0. The braces of a namespace are skipped
            // uncounted, so that its content is at depth 0 as well. A blank line also cuts a
            // comment off from what follows.
            static const std::regex between("$|#|using |\\}|namespace( \\w+)? \\{");
            if (depth == 0 && std::regex_search(line, between, std::regex_constants::match_continuous)) {
                piece.clear();
                comment.clear();
                continue;
            }
            // A name in a comment is no use of it, so the comment is cut off before the line joins
            // the piece.
            if (const size_t note = line.find("//"); note != line.npos) {
                if (depth == 0)
                    comment += line.substr(note) + "\n";
                line.resize(note);
            }
            piece += line + "\n";
            // Parentheses count too, so a parameter list over several lines holds the piece open:
            // "void Feed(int a," leaves the depth at 1.
            depth += static_cast<int>(std::ranges::count(line, '{') + std::ranges::count(line, '(') -
                std::ranges::count(line, '}') - std::ranges::count(line, ')'));
            const size_t last = line.find_last_not_of(' ');
            // A head such as "class Duck : public Bird" is at depth 0 too, but ends in neither
            // sign, so the piece goes on to its body.
            if (depth == 0 && last != line.npos && (line[last] == '}' || line[last] == ';')) {
                Add(path, piece, comment);
                piece.clear();
                comment.clear();
            }
        }
    }

    /// What content and live code lead to, however many steps away.
    Words Live() const
    {
        Words live;
        std::vector<std::string> rest(roots.begin(), roots.end());
        while (!rest.empty()) {
            const auto piece = pieces.find(rest.back());
            rest.pop_back();
            // Insertion succeeds once per piece, so classes that name each other don't keep the
            // loop going: if a root names A, A names B and B names A, the result is A and B. A
            // piece named only in its own text is not reached.
            if (piece != pieces.end() && live.insert(piece->first).second)
                rest.insert(rest.end(), piece->second.words.begin(), piece->second.words.end());
        }
        return live;
    }

private:
    void Add(const std::string& path, const std::string& text, const std::string& comment)
    {
        // Bound to the start of a line, so that the T of "template<class T>" isn't taken for a
        // class.
        static const std::regex type("(?:^|\n)(?:class|struct) (\\w+)");
        static const std::regex member("(\\w+)(?:<[^<>]*>)?::~?(?:operator\\W+|\\w+)\\s*\\(");
        static const std::regex function("(\\w+)\\s*\\(");
        // Kept in a variable because the match in name points into it. Without a brace it is the
        // whole text.
        const std::string head = text.substr(0, text.find('{'));
        std::smatch name;
        // Such a piece goes neither into pieces nor into roots, so its words make nothing live.
        if (head.starts_with("DESCRIBE_ENUM"))
            return;
        // The order matters: the last pattern alone would file "void Duck::Quack()" under Quack
        // instead of Duck.
        if (!std::regex_search(head, name, type) && !std::regex_search(head, name, member) &&
            !std::regex_search(head, name, function))
            return AddWords(text, roots); // An object that acts by being there.
        Piece& piece = pieces[name[1]];
        AddWords(text, piece.words);
        static const std::regex described("DESCRIBE\\(\\s*(\\w+),\\s*(\\w+)");
        // Only a description of the piece's own class, with a base other than void, gives it a
        // place; the test passes over pieces without one.
        for (std::sregex_iterator each(text.begin(), text.end(), described), end; each != end; ++each)
            if ((*each)[1] == name[1] && (*each)[2] != "void") {
                piece.place = path;
                piece.isMarked = comment.starts_with("/// Toolbox");
            }
    }
};

}

TEST(Toolbox, WhatNothingInPlayUsesSaysSo)
{
    Code code;
    for (const std::string layer : {"engine", "app", "framework", "game", "content"})
        for (const std::string& path : Files::List(Files::InWorkingFolder(layer))) {
            const std::string place = layer + "/" + path;
            if (!path.ends_with(layer == "content" ? ".yaml" : ".h") && !path.ends_with(".cpp"))
                continue;
            // Use in a demo doesn't count as use in play.
            if (path.starts_with("scenes/demos/") || path.starts_with("demos/"))
                continue;
            const std::string text = Files::ReadText(Files::InWorkingFolder(place)).content;
            // Only these two layers are judged, so they are kept in pieces; whatever the others
            // mention is a root.
            if (layer == "framework" || layer == "game")
                code.Read(place, text);
            else
                AddWords(std::regex_replace(text, std::regex("//.*"), ""), code.roots);
        }
    const Words live = code.Live();
    int marked = 0;
    for (const auto& [name, piece] : code.pieces)
        if (!piece.place.empty()) {
            marked += piece.isMarked;
            if (piece.isMarked)
                EXPECT_FALSE(live.contains(name))
                    << piece.place << ": " << name
                    << " is in use, so its comment shouldn't begin with Toolbox";
            else
                EXPECT_TRUE(live.contains(name))
                    << piece.place << ": nothing in play uses " << name
                    << ". Until something does, its comment begins with \"Toolbox:\"";
        }
    // If no mark were recognised, the check for marked classes in use would pass without having
    // looked at one.
    EXPECT_GT(marked, 0);
}

TEST(Toolbox, SamplesPlayWithoutAComplaint)
{
    int samples = 0;
    std::set<std::string> complaints; // A fault of the content comes with every scene.
    for (const std::string& scene : SceneFile::Names()) {
        const std::string path = Files::InWorkingFolder("content/scenes/" + scene + ".yaml");
        if (Files::ReadText(path).content.find("demos/samples/") == scene.npos)
            continue;
        // Made before the game, so it outlives it. The lines are read while the game still stands,
        // so what its end logs isn't judged.
        const LogRecorder log;
        PlayGame game(path);
        game.Seconds(5);
        for (const LogLine& line : log.Lines())
            if (line.kind != LogKind::Info && complaints.insert(line.message).second)
                ADD_FAILURE() << scene << ": " << line.message;
        ++samples;
    }
    // Keeps the test from passing when no scene matched and nothing was played.
    EXPECT_GT(samples, 0);
}
