// Several small numbers saved as one.
#pragma once
#include "framework/Framework.h"

namespace framework {

/// Numbers from 0 to a common maximum, saved under one key. The first one is the last digit.
class CappedIntArraySaver
{
public:
    /// All together must fit into an int.
    CappedIntArraySaver(int maxValue, int arraySize, std::string key);

    int ArraySize() const { return static_cast<int>(values.size()); }
    /// The nearest one where there is none at that place.
    int GetValueAt(int index) const { return values.empty() ? 0 : values[Place(index)]; }
    /// Stored by `Save`.
    void SetValueAt(int index, int newValue);

    void Load();
    void Save() const;
    void Clear();

private:
    int Place(int index) const { return Clamp(index, 0, ArraySize() - 1); }

    int maxValue;
    std::string key;
    std::vector<int> values;
};

/// Numbers with a range each, turned into one number and back. The first one is the last digit.
class MultiIntValuesEncoder
{
public:
    struct RangedInt
    {
        int value, Min, Max;

        /// Gives way at the lower end, so that there are at least two values.
        RangedInt(int min, int max, int value) : Min(std::min(min, max - 1)), Max(max) { Value(value); }

        int Value() const { return value; }
        void Value(int newValue) { value = Clamp(newValue, Min, Max); }
        int ZeroBasedValue() const { return value - Min; }
        void ZeroBasedValue(int newValue) { Value(newValue + Min); }
        int PossibleValuesCount() const { return Max - Min + 1; }
    };

    void AddRangedInt(int min, int max, int value) { rangedIntSequence.emplace_back(min, max, value); }
    /// -1 where there is none.
    int Value(int index) const { return Has(index) ? rangedIntSequence[index].value : -1; }
    void Value(int index, int value)
    {
        if (Has(index))
            rangedIntSequence[index].Value(value);
    }

    int EncodeToSingleInt() const;
    void DecodeFromSingleInt(int encodedInt);

private:
    bool Has(int index) const { return index >= 0 && index < static_cast<int>(rangedIntSequence.size()); }
    /// How many combinations there are, as an int counts them.
    int Combinations() const;

    std::vector<RangedInt> rangedIntSequence;
};

}
