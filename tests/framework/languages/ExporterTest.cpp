/*
 * Loads small worlds of assets written as text and checks which localized texts two collectors
 * find, each text once and in a fixed order. The exporter is driven through its setter, which
 * gathers texts from folders and objects and leaves the result in the exporter's own list. The
 * detector runs as a component in a scene and refreshes by itself, so frames must pass before its
 * list is read.
 */
#include "framework/languages/LocalizationTextAssetsExporter.h"
#include "framework/languages/LocalizedTextDisplayer.h"
#include "tests/support/AssetGame.h"

using namespace framework;

namespace {

/// Something that shows a text and what fills its places.
class Medal : public DataAsset, public ILocalizedTextsSource
{
public:
    LocalizedText title;
    // The exporter test reaches b, zz and a through this one text: b is its asset, the other two
    // are its format parameters.
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {title}; }

    DESCRIBE(Medal, DataAsset, (title))
};

}

TEST(LocalizationTextAssetsExporter, ListsEachTextOnceInItsPlace)
{
    AssetGame game({{"texts/medals",
                        "$type: LocalizationTextAsset\n$assets: {b: {}, a: {}, zz: {comment: for the boss}}"},
                       {"texts/tut_intro", "$type: LocalizationTextAsset"},
                       {"texts/more/c", "$type: LocalizationTextAsset"},
                       {"medal",
                           "$type: Medal\n"
                           "title: {textAsset: texts/medals#b, defaultText: B, "
                           "formatParamTextAssets: [texts/medals#zz, texts/medals#a]}"},
                       {"first", "$type: LocalizationTextAssetsExporter\ntextAssets: [texts/medals#a]"},
                       {"second",
                           "$type: LocalizationTextAssetsExporter\n"
                           "customSorters:\n"
                           "- {namePrefix: tut_, sortValue: 0}\n"
                           "- {namePrefix: tut_}\n"
                           "- {commentContains: boss, sortValue: 2}"},
                       {"resources/setter",
                           "$type: LocalizationTextAssetsExporterGenericSetter\n"
                           "highPriorityExporters: [first]\n"
                           "sourceFolderSettings: [{folderPath: texts, objectNameContains: tut}]\n"
                           "sourceObjects: [Medal:medal, LocalizationTextAsset:texts/medals#b]\n"
                           "exporter: second"}},
        "");
    // Recording starts after the assets are loaded, so the one warning counted below comes from
    // loading the setter or from the export.
    LogRecorder log;
    auto setter = Resources::Load<LocalizationTextAssetsExporterGenericSetter>("setter");
    ASSERT_TRUE(setter);
    setter->SetExporters();
    std::string names;
    for (const auto& text : setter->exporter->textAssets)
        names += text->Name() + " ";
    // Text a is left out because the high priority exporter already has it, and c because its name
    // lacks "tut". b arrives twice, through the medal and directly, but is listed once. The sorter
    // for "boss" matches the comment of zz, not its name.
    EXPECT_EQ(names, "b tut_intro zz ");
    EXPECT_EQ(log.Count(LogKind::Warning), 1) << "of the default text";
}

TEST(LocalizedTextsDetector, ListsWhatCanBeSeen)
{
    AssetGame game({{"texts", "$type: LocalizationTextAsset\n$assets: {a: {}, b: {}, c: {}}"}}, R"(
- {name: Detector, components: [LocalizedTextsDetector: {refreshInterval: 0.1}]}
- {name: first b, components: [LocalizedTextDisplayer: {text: {textAsset: texts#b}}]}
- {name: a, components: [LocalizedTextDisplayer: {text: {textAsset: texts#a}}]}
- {name: second b, components: [LocalizedTextDisplayer: {text: {textAsset: texts#b}}]}
- {name: c, active: false, components: [LocalizedTextDisplayer: {text: {textAsset: texts#c}}]}
)");
    Component* detector = game.Find("Detector")->Components().back();
    // The list is read through the type description. The cast from an untyped pointer is
    // unchecked, so the vector type here must match the field's exactly.
    const auto names = [&] {
        const Field* field = detector->Type().FindField("detectedTextDisplayers");
        std::string all;
        for (const auto& shown : *static_cast<std::vector<Ref<LocalizedTextDisplayer>>*>(field->In(detector)))
            all += shown->Name() + ", ";
        return all;
    };
    // With time standing still, the refresh must go on by unscaled time, or the list would miss c
    // after it appears.
    Time::Scale(0);
    game.Frames(10);
    // The order follows the text assets, not the objects: "first b" precedes "c" later on. "second
    // b" shows the same asset as "first b" and is dropped, and c is inactive.
    EXPECT_EQ(names(), "a, first b, ");
    game.Find("c")->Active(true);
    game.Frames(10);
    EXPECT_EQ(names(), "a, first b, c, ");
}
