/*
 * Collects lines of the log while enabled, coloured by kind and cut to the history's length, and
 * draws them newest first below two buttons.
 */
#include "framework/debug/GuiLogConsole.h"
#include "engine/system/Screen.h"

namespace framework {

void GuiLogConsole::OnEnable()
{
    subscription = Log::Subscribe([this](const LogLine& line) { Add(line); });
}

void GuiLogConsole::Add(const LogLine& line)
{
    const std::string& color = line.kind == LogKind::Info ? defaultColorCode
        : line.kind == LogKind::Warning                   ? warningColorCode
                                                          : errorColorCode;
    logStrings.push_back("<color=" + color + ">" + line.message + "</color>");
    // A negative count is taken as 0, which keeps no lines.
    while (static_cast<int>(logStrings.size()) > std::max(historyCount, 0))
        logStrings.pop_front();
}

void GuiLogConsole::DrawDebugGUI()
{
    if (Button("Clear"))
        Clear();
    const bool isWide = labelWidth != defaultLabelWidth;
    // A topLeft.x of 20 on a screen 1920 wide gives labels of 1900.
    if (Button(isWide ? "Default Width" : "Max Width"))
        labelWidth = isWide ? defaultLabelWidth : static_cast<float>(Screen::Width()) - topLeft.x;
    // Testing before lowering keeps the unsigned index from wrapping: three lines give 2, 1, 0.
    for (size_t i = logStrings.size(); i-- > 0;) {
        NewLine();
        Label(logStrings[i]);
    }
}

}
