// Saved values that designers make as assets and drop into fields. An asset's name is its key in the save.
#pragma once
#include "framework/saves/Savable.h"
#include "framework/values/NumberBehaviour.h"

namespace engine {
class InputField;
class UiText;
}

namespace framework {

class SavableAsset : public DataAsset
{
public:
    SaveLocation saveLocation = SaveLocation::SaveData;
    static constexpr FormerName formerNames[] = {{"useSaveEngine", "saveLocation"}};

    DESCRIBE(SavableAsset, DataAsset, (saveLocation))
};

/// A saved number: an option, a counter, a flag.
class SavableIntAsset : public SavableAsset
{
public:
    int defaultValue = 0;

    SavableInt& Savable() const;
    virtual int Value() const { return Savable().Value(); }
    virtual void Value(int value) { Savable().Value(value); }
    virtual void Delete() { Savable().Delete(); }

    bool ValueAsBool() const { return Value() > 0; }
    void ValueAsBool(bool value) { Value(value); }
    void NegateAsBool() { Value(Value() < 1); }
    float ValueAsFloat() const { return static_cast<float>(Value()); }
    void ValueAsFloat(float value) { Value(TruncateToInt(value)); }

    // By a whole number, a broken one, which is rounded, a number of the scene or another asset. None does
    // nothing.
    template<class T>
    void Add(const T& amount)
    {
        if (const auto whole = Whole(amount))
            Value(TruncateToInt(double(Value()) + *whole));
    }
    template<class T>
    void Subtract(const T& amount)
    {
        if (const auto whole = Whole(amount))
            Value(TruncateToInt(double(Value()) - *whole));
    }
    /// Like the next, it goes past the range that some assets have.
    template<class T>
    void UpdateMax(const T& value)
    {
        if (const auto whole = Whole(value))
            Savable().UpdateMax(*whole);
    }
    template<class T>
    void UpdateMin(const T& value)
    {
        if (const auto whole = Whole(value))
            Savable().UpdateMin(*whole);
    }

    static int Get(const SavableIntAsset* asset, int fallbackValue = 0)
    {
        return asset ? asset->Value() : fallbackValue;
    }
    static void Set(SavableIntAsset* asset, int value)
    {
        if (asset)
            asset->Value(value);
    }
    std::string ToString() const override { return Name(); }

protected:
    static std::optional<int> Whole(int value) { return value; }
    static std::optional<int> Whole(float value) { return RoundToInt(value); }
    static std::optional<int> Whole(const Ref<NumberBehaviour>& number)
    {
        return number ? std::optional(RoundToInt(number->ValueAsFloat())) : std::nullopt;
    }
    static std::optional<int> Whole(const Ref<SavableIntAsset>& asset)
    {
        return asset ? std::optional(asset->Value()) : std::nullopt;
    }

private:
    mutable std::optional<SavableInt> savable;

    using Number = const Ref<NumberBehaviour>&;
    using Asset = const Ref<SavableIntAsset>&;
    DESCRIBE(SavableIntAsset, SavableAsset, (defaultValue),
        ((void(int))Value, Delete, (void(bool))ValueAsBool, NegateAsBool, (void(float))ValueAsFloat,
            (void(const int&))Add, (void(const float&))Add, (void(Number))Add, (void(Asset))Add,
            (void(const int&))Subtract, (void(const float&))Subtract, (void(Number))Subtract,
            (void(Asset))Subtract, (void(const int&))UpdateMax, (void(const float&))UpdateMax,
            (void(Number))UpdateMax, (void(Asset))UpdateMax, (void(const int&))UpdateMin,
            (void(const float&))UpdateMin, (void(Number))UpdateMin, (void(Asset))UpdateMin))
};

/// A saved number between two bounds that are saved with it. Only its value is kept in the range, not what is
/// stored.
class SavableRangedIntAsset : public SavableIntAsset
{
public:
    int defaultMinValue = 0;
    int defaultMaxValue = 100;

    int Value() const override { return Clamp(SavableIntAsset::Value(), MinValue(), MaxValue()); }
    void Value(int value) override { SavableIntAsset::Value(Clamp(value, MinValue(), MaxValue())); }
    /// With the bounds.
    void Delete() override;

    int MaxValue() const { return SavableMaxValue().Value(); }
    void MaxValue(int value);
    int MinValue() const { return SavableMinValue().Value(); }
    void MinValue(int value);
    float MaxValueAsFloat() const { return static_cast<float>(MaxValue()); }
    void MaxValueAsFloat(float value) { MaxValue(RoundToInt(value)); }
    float MinValueAsFloat() const { return static_cast<float>(MinValue()); }
    void MinValueAsFloat(float value) { MinValue(RoundToInt(value)); }
    /// From another source; none does nothing.
    template<class T>
    void SetMaxValue(const T& source)
    {
        if (const auto whole = Whole(source))
            MaxValue(*whole);
    }
    template<class T>
    void SetMinValue(const T& source)
    {
        if (const auto whole = Whole(source))
            MinValue(*whole);
    }
    void DeleteMax() { SavableMaxValue().Delete(); }
    void DeleteMin() { SavableMinValue().Delete(); }

    /// How far the value is from the minimum to the maximum, 0 to 1.
    float Progress() const
    {
        return InverseLerp(MinValueAsFloat(), MaxValueAsFloat(), static_cast<float>(Savable().Value()));
    }
    void Progress(float value)
    {
        SavableIntAsset::Value(RoundToInt(Lerp(MinValueAsFloat(), MaxValueAsFloat(), value)));
    }
    /// Goes on from the other end when it leaves the range.
    void LoopAdd(int amount);
    void LoopAdd(const Ref<NumberBehaviour>& number) { LoopAdd(Whole(number).value_or(0)); }
    void Randomize() { Value(Random::Range(MinValue(), MaxValue())); }
    void RandomizeIncludingMax() { Value(Random::Range(MinValue(), TruncateToInt(MaxValue() + 1.0))); }

    std::string ToString() const override
    {
        return Strings::Format("{0} ({1} ~ {2})", Name(), MinValue(), MaxValue());
    }

private:
    SavableInt& SavableMaxValue() const;
    SavableInt& SavableMinValue() const;

    mutable std::optional<SavableInt> savableMaxValue;
    mutable std::optional<SavableInt> savableMinValue;

    using Number = const Ref<NumberBehaviour>&;
    using Asset = const Ref<SavableIntAsset>&;
    DESCRIBE(SavableRangedIntAsset, SavableIntAsset, (defaultMinValue, defaultMaxValue),
        ((void(int))MaxValue, (void(int))MinValue, (void(float))MaxValueAsFloat, (void(float))MinValueAsFloat,
            (void(Number))SetMaxValue, (void(Asset))SetMaxValue, (void(Number))SetMinValue,
            (void(Asset))SetMinValue, DeleteMax, DeleteMin, (void(float))Progress, (void(int))LoopAdd,
            (void(Number))LoopAdd, Randomize, RandomizeIncludingMax))
};

/// Toolbox: A saved total of experience, and the levels that it makes.
class SavableLevelExp : public SavableIntAsset
{
public:
    std::vector<int> expByLevels{100}; ///< What each level needs.

    int ExpTotal() const { return Value(); }
    void ExpTotal(int value) { Value(std::max(value, 0)); }
    int ExpTotalMax() const { return StartOf(LevelIndexMax()); }

    /// From 0 to the number of levels, at which all are done.
    int LevelIndex() const;
    void LevelIndex(int value) { Value(std::max(StartOf(value), 0)); }
    int LevelIndexMax() const { return static_cast<int>(expByLevels.size()); }
    int LevelNumber() const { return LevelIndex() + 1; }
    void LevelNumber(int value) { LevelIndex(value - 1); }
    int LevelNumberMax() const { return LevelIndexMax() + 1; }

    /// Within the level. What is written beyond its need goes into the next ones.
    int LevelExp() const;
    void LevelExp(int value);
    int LevelExpMax() const;
    float LevelExpProgress() const;

    void LevelUp() { LevelIndex(LevelIndex() + 1); }
    void LevelDown() { LevelIndex(LevelIndex() - 1); }

private:
    int StartOf(int level) const;

    DESCRIBE(SavableLevelExp, SavableIntAsset, (expByLevels),
        ((void(int))ExpTotal, ExpTotalMax, (void(int))LevelIndex, LevelIndexMax, (void(int))LevelNumber,
            LevelNumberMax, (void(int))LevelExp, LevelExpMax, LevelExpProgress, LevelUp, LevelDown))
};

/// Toolbox: A saved text.
class SavableStringAsset : public SavableAsset
{
public:
    std::string defaultValue;

    SavableString& Savable() const;
    std::string Value() const { return Savable().Value(); }
    void Value(const std::string& value) { Savable().Value(value); }
    void Delete() { Savable().Delete(); }

    // From and to what the player sees; none does nothing.
    void SetFrom(UiText* text);
    void SetFrom(InputField* field);
    void SetTo(UiText* text) const;
    void SetTo(InputField* field) const;

    std::string ToString() const override { return Strings::Format("{0} = {1}", Name(), Value()); }

private:
    mutable std::optional<SavableString> savable;

    DESCRIBE(SavableStringAsset, SavableAsset, (defaultValue),
        ((void(const std::string&))Value, Delete, (void(UiText*))SetFrom, (void(InputField*))SetFrom,
            (void(UiText*) const)SetTo, (void(InputField*) const)SetTo))
};

}
