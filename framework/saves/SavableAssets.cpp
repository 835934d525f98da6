/*
 * Gives the saved-value assets their logic: they make the saved value on first use and pass reads
 * and writes on to it. The ranged number clamps against two bounds saved under keys of their own.
 * The experience total is the one number stored for levels; level, rest and progress are worked
 * out from it and the table of needs, so they follow the table when it changes.
 */
#include "framework/saves/SavableAssets.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/InputField.h"

namespace framework {

/// Made at the first question, under the name that the asset has then.
template<class Kind, class Value>
static Kind& Made(const SavableAsset& asset, std::optional<Kind>& savable, const Value& defaultValue,
    const char* keyEnding = "")
{
    return savable ? *savable : savable.emplace(asset.Name() + keyEnding, defaultValue, asset.saveLocation);
}

SavableInt& SavableIntAsset::Savable() const { return Made(*this, savable, defaultValue); }
SavableString& SavableStringAsset::Savable() const { return Made(*this, savable, defaultValue); }

SavableInt& SavableRangedIntAsset::SavableMaxValue() const
{
    return Made(*this, savableMaxValue, defaultMaxValue, "_max");
}

SavableInt& SavableRangedIntAsset::SavableMinValue() const
{
    return Made(*this, savableMinValue, defaultMinValue, "_min");
}

void SavableRangedIntAsset::MaxValue(int value)
{
    SavableMaxValue().Value(value);
    // Stores the value again, cut to the new bound. With 80 stored and a minimum of 0, a maximum
    // of 50 writes 50, and raising the maximum later doesn't bring 80 back.
    Value(Value());
}

void SavableRangedIntAsset::MinValue(int value)
{
    SavableMinValue().Value(value);
    Value(Value());
}

void SavableRangedIntAsset::Delete()
{
    SavableIntAsset::Delete();
    DeleteMax();
    DeleteMin();
}

void SavableRangedIntAsset::LoopAdd(int amount)
{
    // Both ends belong to the range, hence the 1. In 64 bits even the full range of int can be
    // counted.
    const int64_t min = MinValue(), count = int64_t(MaxValue()) - min + 1;
    if (count < 1)
        return;
    // In a range of 1 to 3, adding 1 to 3 gives 3 % 3 = 0, so 1. Taking 1 from 1 gives -1, which
    // the next line lifts by 3 to 2, so 3.
    const int64_t steps = (Value() + int64_t(amount) - min) % count;
    Value(static_cast<int>(min + (steps < 0 ? steps + count : steps)));
}

int SavableLevelExp::StartOf(int level) const
{
    // Sums the needs of the levels before this one. A negative level gives 0, and one past the end
    // gives the whole sum.
    int64_t start = 0;
    for (int i = 0; i < std::min(level, LevelIndexMax()); ++i)
        start += expByLevels[i];
    return TruncateToInt(static_cast<double>(start));
}

int SavableLevelExp::LevelIndex() const
{
    const int total = Value();
    int level = 0;
    while (level < LevelIndexMax() && total >= StartOf(level + 1))
        ++level;
    return level;
}

int SavableLevelExp::LevelExp() const
{
    const int level = LevelIndex();
    return level < LevelIndexMax() ? Value() - StartOf(level) : 0;
}

void SavableLevelExp::LevelExp(int value)
{
    // Drops what was gained within the level first, so that the value replaces it. With needs of
    // 100 and 200 and a total of 150, writing 250 goes to 100, then 350, which is past both
    // levels.
    LevelIndex(LevelIndex());
    ExpTotal(TruncateToInt(double(Value()) + value));
}

int SavableLevelExp::LevelExpMax() const
{
    // Once all levels are done the index is one past the table, so the last need is used. An empty
    // table gives 1, which keeps the range in LevelExpProgress from being zero.
    return expByLevels.empty() ? 1 : expByLevels[std::min(LevelIndex(), LevelIndexMax() - 1)];
}

float SavableLevelExp::LevelExpProgress() const
{
    return InverseLerp(0, static_cast<float>(LevelExpMax()), static_cast<float>(LevelExp()));
}

void SavableStringAsset::SetFrom(UiText* text)
{
    if (text)
        Value(text->Text());
}

void SavableStringAsset::SetFrom(InputField* field)
{
    if (field)
        Value(field->Text());
}

void SavableStringAsset::SetTo(UiText* text) const
{
    if (text)
        text->Text(Value());
}

void SavableStringAsset::SetTo(InputField* field) const
{
    if (field)
        field->Text(Value());
}

}
