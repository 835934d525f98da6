#include "framework/languages/LocalizationTextAssetsExporter.h"
#include "tests/support/AssetGame.h"

using namespace framework;

namespace {

/// Something that shows a text and what fills its places.
class Medal : public DataAsset, public ILocalizedTextsSource
{
public:
    LocalizedText title;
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
    LogRecorder log;
    auto setter = Resources::Load<LocalizationTextAssetsExporterGenericSetter>("setter");
    ASSERT_TRUE(setter);
    setter->SetExporters();
    std::string names;
    for (const auto& text : setter->exporter->textAssets)
        names += text->Name() + " ";
    EXPECT_EQ(names, "b tut_intro zz ");
    EXPECT_EQ(log.Count(LogKind::Warning), 1) << "of the default text";
}
