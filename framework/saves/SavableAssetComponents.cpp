// What scenes do with saved values: they hear of their changes, show them as numbers, and ask conditions of
// them.
#include "framework/saves/SavableAssets.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

/// Hears of the changes of an asset's value while it is enabled.
template<class Asset, class Value, class Base>
class AssetListener : public Base
{
public:
    // Only registers and does not pass the call on to `Base`; a subclass whose base has work to do
    // on enabling must call that itself.
    void OnEnable() override
    {
        if (Asset* asset = Listened())
            asset->Savable().ValueChanged.Add(this, &AssetListener::OnSavableChanged);
    }
    void OnDisable() override
    {
        // The asset is asked for again here, so it must be the one from enabling, or the handler
        // stays registered with the earlier one.
        if (Asset* asset = Listened())
            asset->Savable().ValueChanged.Remove(this, &AssetListener::OnSavableChanged);
    }

protected:
    // May be null; then nothing is registered.
    virtual Asset* Listened() const = 0;
    // Reached through the asset's event or after a test for null, so overrides may use the asset
    // without a test of their own.
    virtual void OnValueChanged() = 0;

private:
    // The event carries the old value, which is dropped. The new one is already stored when the
    // event is raised, so overrides read it from the asset.
    void OnSavableChanged(Savable<Value>*, Value) { OnValueChanged(); }
};

class SavableIntAssetEventTrigger : public AssetListener<SavableIntAsset, int, Component>
{
public:
    Ref<SavableIntAsset> savableIntAsset;
    bool invokeEventOnAwake = true; ///< Each time it is enabled.
    IntEvent onValueChange;         ///< With the value as it is stored, also beyond the range of the asset.
    BoolEvent onValueAsBoolChange;

    void SetValue(int value) { SavableIntAsset::Set(savableIntAsset, value); }
    // The fraction is cut off, not rounded: 2.9 sets 2.
    void SetValue(float value) { SetValue(TruncateToInt(value)); }
    void SetValue(const Ref<NumberBehaviour>& number)
    {
        // Copies the number as it is at this moment; later changes of it do not follow.
        if (number)
            SetValue(number->ValueAsFloat());
    }
    void NegateAsBool()
    {
        if (savableIntAsset)
            savableIntAsset->NegateAsBool();
    }

    void OnEnable() override
    {
        // Listening comes first, so if a handler of the events raised below sets the value again,
        // that change is reported too.
        AssetListener::OnEnable();
        if (savableIntAsset && invokeEventOnAwake)
            OnValueChanged();
    }

private:
    SavableIntAsset* Listened() const override { return savableIntAsset; }
    void OnValueChanged() override
    {
        const int value = savableIntAsset->Savable().Value();
        onValueChange.Raise(value);
        // Anything above 0 counts as true: 3 raises true, 0 and -1 raise false.
        onValueAsBoolChange.Raise(value > 0);
    }

    // `SetValue` has three overloads, so each needs a cast to say which one is meant.
    DESCRIBE(SavableIntAssetEventTrigger, Component,
        (savableIntAsset, invokeEventOnAwake, onValueChange, onValueAsBoolChange),
        ((void(int))SetValue, (void(float))SetValue, (void(const Ref<NumberBehaviour>&))SetValue,
            NegateAsBool))
};

/// Toolbox.
class SavableStringAssetEventTrigger : public AssetListener<SavableStringAsset, std::string, Component>
{
public:
    Ref<SavableStringAsset> savableStringAsset;
    bool invokeEventOnAwake = true; ///< Each time it is enabled.
    StringEvent onValueChange;

    void OnEnable() override
    {
        AssetListener::OnEnable();
        if (savableStringAsset && invokeEventOnAwake)
            OnValueChanged();
    }

private:
    SavableStringAsset* Listened() const override { return savableStringAsset; }
    void OnValueChanged() override { onValueChange.Raise(savableStringAsset->Value()); }

    DESCRIBE(
        SavableStringAssetEventTrigger, Component, (savableStringAsset, invokeEventOnAwake, onValueChange))
};

/// A saved number within bounds of its own.
class SavableIntAssetNumberSync : public NumberBehaviourSyncBase
{
public:
    Ref<SavableIntAsset> savableIntAsset;
    float maxValue = 1;
    float minValue = 0;

    float MaxValueAsFloat() const override { return maxValue; }
    // Moves only the bound of this component; the saved number stays as it is.
    void MaxValueAsFloat(float value) override { maxValue = value; }
    float MinValueAsFloat() const override { return minValue; }
    void MinValueAsFloat(float value) override { minValue = value; }

    void NegateAsBool()
    {
        if (savableIntAsset)
            savableIntAsset->NegateAsBool();
    }
    void Delete()
    {
        if (savableIntAsset)
            savableIntAsset->Delete();
    }

private:
    float SyncValue() const override
    {
        // Clamps what is shown, not what is saved: with bounds 0 and 1 a saved 5 reads as 1 and
        // remains 5 until a value is set here.
        return Clamp(static_cast<float>(SavableIntAsset::Get(savableIntAsset)), minValue, maxValue);
    }
    void OnValueSet(float value) override
    {
        // Clamped first and then cut to a whole number: with bounds 0 and 2.5, setting 9 gives 2.5
        // and saves 2.
        SavableIntAsset::Set(savableIntAsset, TruncateToInt(Clamp(value, minValue, maxValue)));
    }

    DESCRIBE(SavableIntAssetNumberSync, NumberBehaviourSyncBase, (savableIntAsset, maxValue, minValue),
        (NegateAsBool, Delete))
};

/// Toolbox.
class SavableRangedIntAssetNumberSync : public NumberBehaviourSyncBase
{
public:
    Ref<SavableRangedIntAsset> savableRangedIntAsset;

    float MaxValueAsFloat() const override
    {
        // Without an asset the range is 0 to 1, the same as the defaults of
        // `SavableIntAssetNumberSync`.
        return savableRangedIntAsset ? savableRangedIntAsset->MaxValueAsFloat() : 1;
    }
    // The bounds belong to the asset, which other users may share, so the call changes nothing and
    // leaves a warning.
    void MaxValueAsFloat(float) override { Refuse(); }
    float MinValueAsFloat() const override
    {
        return savableRangedIntAsset ? savableRangedIntAsset->MinValueAsFloat() : 0;
    }
    void MinValueAsFloat(float) override { Refuse(); }

    void NegateAsBool()
    {
        if (savableRangedIntAsset)
            savableRangedIntAsset->NegateAsBool();
    }
    void Delete()
    {
        if (savableRangedIntAsset)
            savableRangedIntAsset->Delete();
    }

private:
    float SyncValue() const override
    {
        return static_cast<float>(SavableIntAsset::Get(savableRangedIntAsset));
    }
    void OnValueSet(float value) override
    {
        // Handed on as it came, neither clamped nor cut here, because the range lies with the
        // asset.
        if (savableRangedIntAsset)
            savableRangedIntAsset->ValueAsFloat(value);
    }
    void Refuse() const { Log::Warning(this, "Cannot set any value by SavableIntAssetNumberSync!"); }

    DESCRIBE(SavableRangedIntAssetNumberSync, NumberBehaviourSyncBase, (savableRangedIntAsset),
        (NegateAsBool, Delete))
};

/// Toolbox: The level that saved experience has reached, or the experience within it. It can only be read.
class SavableLevelExpNumberSync : public AssetListener<SavableLevelExp, int, NumberBehaviourSyncBase>
{
public:
    enum class NumberType
    {
        LevelNumber,
        LevelExp
    };

    Ref<SavableLevelExp> savableLevelExp;
    // Chooses the value and both of its bounds together, so they always speak of the same number.
    NumberType numberType = NumberType::LevelExp;

    float MaxValueAsFloat() const override
    {
        return Read(&SavableLevelExp::LevelNumberMax, &SavableLevelExp::LevelExpMax);
    }
    // The comparison turns into the bound itself: 1 for the level, 0 for the experience.
    float MinValueAsFloat() const override { return numberType == NumberType::LevelNumber; }

    void OnEnable() override
    {
        // Both are called by name because `AssetListener::OnEnable` overrides this one without
        // calling it; leaving either out would lose its part of the start.
        NumberBehaviourSyncBase::OnEnable();
        AssetListener::OnEnable();
    }
    using Component::OnFrame;

private:
    using Getter = int (SavableLevelExp::*)() const;
    // Takes one getter for each number type, so that value and maximum are chosen by the same
    // rule.
    float Read(Getter number, Getter exp) const
    {
        const bool isNumber = numberType == NumberType::LevelNumber;
        // Without an asset the flag itself is the result, 1 for the level and 0 for the
        // experience. Value and maximum then both equal the minimum.
        return savableLevelExp ? static_cast<float>((savableLevelExp.Get()->*(isNumber ? number : exp))())
                               : isNumber;
    }
    float SyncValue() const override
    {
        return Read(&SavableLevelExp::LevelNumber, &SavableLevelExp::LevelExp);
    }
    SavableLevelExp* Listened() const override { return savableLevelExp; }
    // Level and experience both derive from the saved number, so its one event serves either type.
    void OnValueChanged() override { ReadSource(); }

    DESCRIBE(SavableLevelExpNumberSync, NumberBehaviourSyncBase, (savableLevelExp, numberType))
};
DESCRIBE_ENUM(SavableLevelExpNumberSync::NumberType, LevelNumber, LevelExp)

/// A condition on a saved value. Another slot brings another value without a change of its own.
template<class Asset, class Value, class Base>
class SavableCondition : public AssetListener<Asset, Value, Base>
{
public:
    void OnEnable() override
    {
        AssetListener<Asset, Value, Base>::OnEnable();
        // Removal in `OnDisable` has to name the same object and method as here. Unlike the
        // asset's event, this message also arrives when no asset is set.
        Messenger::AddListener(SaveFile::MessageSaveSlotChanged, {this, &SavableCondition::OnSlotChanged});
    }
    void OnDisable() override
    {
        AssetListener<Asset, Value, Base>::OnDisable();
        Messenger::RemoveListener(SaveFile::MessageSaveSlotChanged, {this, &SavableCondition::OnSlotChanged});
    }

private:
    // Goes straight to the condition and not through `OnValueChanged`, so a subclass that ignores
    // changes of the value still follows a change of slot.
    void OnSlotChanged() { this->OnConditionChanged(); }
};

/// Toolbox.
class SwitchConditionSavableInt : public SavableCondition<SavableIntAsset, int, SwitchConditionFloatBase>
{
public:
    Ref<SavableIntAsset> savableIntAsset;

    /// Older scenes call it so.
    void SetCompareValue(float value) { CompareValue(value); }

    void OnEnable() override
    {
        // The call below only registers listeners, so without this line the condition would not be
        // judged here until the first change.
        OnConditionChanged();
        SavableCondition::OnEnable();
    }

private:
    float Value() const override { return static_cast<float>(SavableIntAsset::Get(savableIntAsset)); }
    std::string ValueName() const override { return savableIntAsset ? savableIntAsset->Name() : "未指定"; }
    SavableIntAsset* Listened() const override { return savableIntAsset; }
    void OnValueChanged() override { OnConditionChanged(); }

    DESCRIBE(SwitchConditionSavableInt, SwitchConditionFloatBase, (savableIntAsset), (SetCompareValue))
};

/// Toolbox.
class SwitchConditionSavableString
    : public SavableCondition<SavableStringAsset, std::string, SwitchConditionStringBase>
{
public:
    Ref<SavableStringAsset> savableStringAsset;
    bool switchOnValueChange = true;

    bool HasMetCondition() const override
    {
        // The asset is tested first because the base compares `StringValue`, which uses the asset
        // unchecked. Without one the condition is never met.
        return savableStringAsset && SwitchConditionStringBase::HasMetCondition();
    }
    std::string ConditionDescription() const override
    {
        // Here too the base is asked only when there is an asset, since its text may need the
        // value.
        return savableStringAsset ? SwitchConditionStringBase::ConditionDescription()
                                  : "未指定savableStringAsset，永远为false";
    }

private:
    // Needs an asset; the two overrides above make sure of one before they call the base.
    std::string StringValue() const override { return savableStringAsset->Value(); }
    std::string ValueName() const override
    {
        return savableStringAsset ? savableStringAsset->Name() : "None";
    }
    SavableStringAsset* Listened() const override { return savableStringAsset; }
    void OnValueChanged() override
    {
        // When this is off, a new value alone does not trigger a judgement; it counts the next
        // time the condition is asked, or when the save slot changes.
        if (switchOnValueChange)
            OnConditionChanged();
    }

    DESCRIBE(
        SwitchConditionSavableString, SwitchConditionStringBase, (savableStringAsset, switchOnValueChange))
};

}
