#pragma once
#include <string>

namespace engine {

/// The OpenGL context, in the open window or without any display.
class Context
{
public:
    /// An empty text, or why it can't be had.
    static std::string Begin(bool inWindow);
    static void End();
    static bool IsThere() { return generation > 0; }
    /// Things made under another context are gone and mustn't be deleted.
    static int Generation() { return generation; }

private:
    static inline int generation = 0, last = 0;
};

}
