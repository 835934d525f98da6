#pragma once
#include "engine/system/Screen.h"
#include "framework/values/NumberSync.h"

namespace framework {

/// A measure of the screen. Its static members give all of them to code, in pixels and inches.
class ScreenNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        Width = 0,
        Height = 1,
        AspectRatio = 2,
        MaxWidthHeight = 3,
        SafeAreaWidthPercentage = 4, ///< The share of the screen that nothing covers.
        SafeAreaHeightPercentage = 5,
        Dpi = 20,
        PixelToInche = 21,
        ScreenIncheWidth = 22,
        ScreenIncheHeight = 23
    };
    NumberType numberType = NumberType::AspectRatio;

    static int ScreenWidth() { return Screen::Width(); }
    static int ScreenHeight() { return Screen::Height(); }
    static float AspectRatio() { return float(ScreenWidth()) / float(ScreenHeight()); }
    /// As good a guess as can be where the screen doesn't tell.
    static float Dpi();
    static float PixelToInche() { return 1 / Dpi(); }
    static float IncheToPixel() { return Dpi(); }
    static float ScreenIncheWidth() { return float(ScreenWidth()) / Dpi(); }
    static float ScreenIncheHeight() { return float(ScreenHeight()) / Dpi(); }
    static int ScreenWidthOnLaunch();
    static int ScreenHeightOnLaunch();
    static bool IsRunningInEditorSimulator() { return false; }

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override;
    void LogScreen();

protected:
    float SyncValue() const override;

    DESCRIBE(ScreenNumberSync, NumberBehaviourSyncBase, (numberType), (LogScreen))
};
DESCRIBE_ENUM(ScreenNumberSync::NumberType, Width, Height, AspectRatio, MaxWidthHeight,
    SafeAreaWidthPercentage, SafeAreaHeightPercentage, Dpi, PixelToInche, ScreenIncheWidth, ScreenIncheHeight)

}
