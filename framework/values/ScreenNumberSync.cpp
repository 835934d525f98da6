/*
 * Reads one chosen measure of the screen as a number, and works out pixel density where the
 * system's answer is missing or has to be scaled. The size at launch is taken once, before the
 * first scene, and serves as the reference for later changes of resolution. Values written to this
 * number have no effect of their own, as the source is simply read again.
 */
#include "framework/values/ScreenNumberSync.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"

namespace framework {

// These sizes stand until the start-up work below has run.
static int screenWidthOnLaunch = 1920, screenHeightOnLaunch = 1080;

static const StartUpWork measure{StartUpWork::BeforeFirstScene, [] {
                                     screenWidthOnLaunch = Screen::Width();
                                     screenHeightOnLaunch = Screen::Height();
                                 }};

int ScreenNumberSync::ScreenWidthOnLaunch() { return screenWidthOnLaunch; }
int ScreenNumberSync::ScreenHeightOnLaunch() { return screenHeightOnLaunch; }

// A phone that tells 400 and was launched at 1440 pixels wide, but now draws 720, gets 400 * 720 /
// 1440 = 200, so lengths in inches stay the same.
float ScreenNumberSync::Dpi()
{
    // In the editor the density is fixed, whatever the monitor reports.
    if (App::IsEditor())
        return 326;
    const float told = Screen::DotsPerInch();
    // Without a usable report a guess by kind of device steps in. It is above 0, which matters
    // because the inch measures divide by it.
    if (told <= 0)
        return Device::IsMobile() ? 300 : Device::IsConsole() ? 60 : 100;
    // Phones may draw fewer pixels than they have, on the same glass.
    return Device::IsMobile() ? told * float(ScreenWidth()) / float(screenWidthOnLaunch) : told;
}

float ScreenNumberSync::MaxValueAsFloat() const
{
    const bool isShare = numberType == NumberType::SafeAreaWidthPercentage ||
        numberType == NumberType::SafeAreaHeightPercentage;
    // Only the two shares end at 1; the other measures are in pixels, inches or ratios and have no
    // such limit.
    return isShare ? 1 : Unlimited;
}

float ScreenNumberSync::SyncValue() const
{
    switch (numberType) {
    case NumberType::Width:
        return float(ScreenWidth());
    case NumberType::Height:
        return float(ScreenHeight());
    case NumberType::AspectRatio:
        return AspectRatio();
    case NumberType::MaxWidthHeight:
        // The longer side, so turning the screen doesn't change it.
        return float(std::max(ScreenWidth(), ScreenHeight()));
    case NumberType::SafeAreaWidthPercentage:
        // A share from 0 to 1 despite the name: 1000 free pixels of 1250 give 0.8.
        return Screen::SafeArea().width / float(ScreenWidth());
    case NumberType::SafeAreaHeightPercentage:
        return Screen::SafeArea().height / float(ScreenHeight());
    case NumberType::Dpi:
        return Dpi();
    case NumberType::PixelToInche:
        return PixelToInche();
    case NumberType::ScreenIncheWidth:
        return ScreenIncheWidth();
    case NumberType::ScreenIncheHeight:
        return ScreenIncheHeight();
    }
    // Reached only if the stored type is none of the named ones.
    return 0;
}

void ScreenNumberSync::LogScreen()
{
    // Gives both the reported density and the one worked out from it, so that the two can be
    // compared.
    Log::Info(this,
        "screen {0} x {1}, safe area {2:f0} x {3:f0}, reported dpi {4}, dpi {5}, inches {6} x {7}, "
        "simulator {8}",
        ScreenWidth(), ScreenHeight(), Screen::SafeArea().width, Screen::SafeArea().height,
        Screen::DotsPerInch(), Dpi(), ScreenIncheWidth(), ScreenIncheHeight(), IsRunningInEditorSimulator());
}

}
