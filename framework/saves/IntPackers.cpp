/*
 * Packs several small numbers into one int, like digits whose base is the count of values each can
 * take. The saver keeps its digits in memory and reaches the save only in `Load`, `Save` and
 * `Clear`; the encoder just converts and leaves storing to its caller.
 */
#include "framework/saves/IntPackers.h"
#include "framework/saves/BasicDataTypeStorage.h"

namespace framework {

CappedIntArraySaver::CappedIntArraySaver(int maxValue, int arraySize, std::string key)
    : maxValue(std::max(maxValue, 1)), key(std::move(key)), values(std::max(arraySize, 0))
{
    // The largest packed value is one less than this power, so exactly 2^31 still fits: 31 numbers
    // up to 1 pass, 32 are reported.
    if (std::pow(this->maxValue + 1.0, arraySize) > 2147483648.0)
        Log::Error(LogContext(this->key), "too many or too large numbers to be saved as one");
    Load();
}

void CappedIntArraySaver::SetValueAt(int index, int newValue)
{
    if (!values.empty())
        values[Place(index)] = Clamp(newValue, 0, maxValue);
}

void CappedIntArraySaver::Load()
{
    int rest = std::max(BasicDataTypeStorage::GetInt(key), 0);
    for (int& value : values) {
        value = rest % (maxValue + 1);
        rest /= maxValue + 1;
    }
}

void CappedIntArraySaver::Save() const
{
    uint32_t packed = 0;
    // Runs backwards so that the first number ends as the lowest digit, where `Load` looks first:
    // with a maximum of 9, {3, 5} becomes 53.
    for (size_t i = values.size(); i-- > 0;)
        packed = packed * (maxValue + 1) + values[i];
    BasicDataTypeStorage::SetInt(key, static_cast<int>(packed));
}

void CappedIntArraySaver::Clear()
{
    std::fill(values.begin(), values.end(), 0);
    BasicDataTypeStorage::DeleteInt(key);
}

int MultiIntValuesEncoder::Combinations() const
{
    uint32_t count = 1;
    for (const RangedInt& ranged : rangedIntSequence)
        count *= ranged.PossibleValuesCount();
    return static_cast<int>(count);
}

int MultiIntValuesEncoder::EncodeToSingleInt() const
{
    if (Combinations() < 0)
        Log::Error("MultiIntValuesEncoder max encoded int > int.Max");
    uint32_t sum = 0, place = 1;
    for (const RangedInt& ranged : rangedIntSequence) {
        sum += place * ranged.ZeroBasedValue();
        place *= ranged.PossibleValuesCount();
    }
    return static_cast<int>(sum);
}

void MultiIntValuesEncoder::DecodeFromSingleInt(int encodedInt)
{
    int total = Combinations();
    for (size_t i = rangedIntSequence.size(); i-- > 0;) {
        RangedInt& ranged = rangedIntSequence[i];
        // Now the place value of this digit: with 3 and 5 possible values, 11 gives 11 / 3 = 3 for
        // the second and leaves 2 for the first.
        total = std::max(total / ranged.PossibleValuesCount(), 1);
        ranged.ZeroBasedValue(encodedInt / total);
        encodedInt %= total;
    }
}

}
