#pragma once
#include "framework/debug/EasyDebugGui.h"

namespace framework {

/// Toolbox: Shows the latest lines of the log over the game, the newest on top.
class GuiLogConsole : public EasyDebugGui
{
public:
    int historyCount = 20;
    std::string defaultColorCode = "white", warningColorCode = "yellow", errorColorCode = "red";

    const std::deque<std::string>& LogStrings() const { return logStrings; }
    void Clear() { logStrings.clear(); }

    void OnCreate() override { defaultLabelWidth = labelWidth; }
    void OnEnable() override;
    void OnDisable() override { subscription.reset(); }

protected:
    void DrawDebugGUI() override;

private:
    void Add(const LogLine& line);

    std::deque<std::string> logStrings; ///< The oldest first.
    std::shared_ptr<void> subscription;
    float defaultLabelWidth = 100;

    DESCRIBE(GuiLogConsole, EasyDebugGui, (historyCount, defaultColorCode, warningColorCode, errorColorCode),
        (Clear))
};

}
