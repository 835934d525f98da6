// What lets the player change one part of a skin.
#include "engine/ui/widgets/InputField.h"
#include "framework/languages/LocalizedTextDisplayer.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/switches/Switch.h"
#include "game/common/audio/MicrophoneRecorder.h"
#include "game/common/ui/ConfirmPanel.h"
#include "game/common/ui/HsbColorPicker.h"
#include "game/entities/skins/UgcPartDisplayers.h"
#include "game/entities/skins/UgcSkinConditions.h"
#include "game/entities/skins/UgcSkinDisplayer.h"

namespace game {

/// Points the conditions below an editor at its part, and shows its skin there.
template<class Condition, class Editor>
static void SetUpScreen(const Editor& editor)
{
    // The true also reaches objects that are hidden, which matters because a switch may have
    // hidden the very thing that it has to show again.
    for (Condition* condition : editor.template GetAllBelow<Condition>(true)) {
        // Skin and identifier must both be set before the switch below runs, or it would decide by
        // the part that the condition had before.
        condition->skin = editor.skin;
        condition->identifier = editor.identifier;
        if (Switch* switch_ = condition->template Get<Switch>())
            switch_->SwitchTargetsOnCondition();
    }
    for (UgcSkinDisplayer* displayer : editor.template GetAllBelow<UgcSkinDisplayer>(true))
        displayer->UpdateDisplay(editor.skin);
}

/// Lets the player pick a colour in a panel. It shows at once; yes saves it, no takes it back.
class UgcSkinColorPicker : public TargetsUgcPart<UgcColor>
{
public:
    Ref<ConfirmPanel> colorPickerPanel;

    UgcColor* TargetUgcColor() const { return Target(); }
    /// Also inside a panel that is hidden.
    HsbColorPicker* ColorPicker() const
    {
        return colorPickerPanel ? colorPickerPanel->GetBelow<HsbColorPicker>(true) : nullptr;
    }
    bool IsPickingColor() const { return isPickingColor; }
    // The early return for an unchanged value keeps the listeners paired: they are added once on
    // the way to true and removed once on the way back. Setting true without a picker leaves the
    // state false, so that a later try isn't taken for a repeat.
    void IsPickingColor(bool value)
    {
        if (value == isPickingColor)
            return;
        HsbColorPicker* picker = ColorPicker();
        isPickingColor = value && picker;
        if (picker && value) {
            ShowPanel(*picker);
        } else if (picker) {
            picker->PickedColorChanged.Remove(this, &UgcSkinColorPicker::OnPicked);
            colorPickerPanel->Confirmed.Remove(this, &UgcSkinColorPicker::OnConfirmed);
        } else if (value) {
            Log::Warning(this, "There is no panel with an HsbColorPicker to pick a colour in.");
        }
    }

    void StartColorPicking()
    {
        // Remembered before the panel opens, since each pick overwrites the colour of the part at
        // once. Nothing is remembered where the skin has no such part, which StopColorPicking
        // takes to mean that going back is deleting.
        colorBeforePicking = TargetUgcColor() ? std::optional(TargetUgcColor()->color) : std::nullopt;
        IsPickingColor(true);
    }
    void StopColorPicking(bool colorPicked)
    {
        // After a yes the part already holds the picked colour, so that only saving is left. After
        // a no the remembered colour is written back, or the part is deleted if there was none at
        // the start.
        if (colorPicked && skin)
            skin->Save();
        else if (colorBeforePicking)
            SetColor(*colorBeforePicking);
        else
            DeleteColor();
        // Cleared only after SetColor has used it, so that one round of picking can't restore the
        // colour of an earlier one.
        colorBeforePicking.reset();
        // When the panel answers, this runs inside its Confirmed event, and so takes the listener
        // off while that event is being raised.
        IsPickingColor(false);
    }
    void SetColor(Color color)
    {
        if (UgcColor* part = TargetUgcColor())
            part->Color(color);
    }
    void SetHtmlColor(const std::string& text)
    {
        // Text that doesn't parse, such as a half-typed code, leaves the colour as it was.
        if (Color color; ParseWebColor(text, color))
            SetColor(color);
    }
    void RandomizeColor() { SetColor({Random::Value(), Random::Value(), Random::Value()}); }
    void DeleteColor()
    {
        // A target is taken as proof that there is a skin, so skin is used below without a check
        // of its own. The other editors here rely on the same rule.
        if (!TargetUgcColor())
            return;
        skin->DeleteUgcColor(TargetUgcColor()->Identifier());
        // Deleting asks for a save at once, whereas SetColor leaves that to a yes in
        // StopColorPicking.
        skin->Save();
    }

    void OnEnable() override
    {
        // The displayers get their identifier before SetUpScreen hands out the skin, so that they
        // look for the right part when it arrives.
        for (UgcSkinColorDisplayer* displayer : GetAllBelow<UgcSkinColorDisplayer>(true))
            displayer->Identifier(IdentifierAsset::GetStringIdWithFallback(identifier));
        SetUpScreen<SwitchConditionSkinHasUgcColor>(*this);
    }
    // Takes the listeners off the panel, so that a disabled editor no longer reacts to picks or
    // answers there.
    void OnDisable() override { IsPickingColor(false); }

private:
    void ShowPanel(HsbColorPicker& picker)
    {
        // The starting colour goes in before OnPicked listens, so that setting it can't come back
        // as a pick of the player. It is the plain field, the same value that StartColorPicking
        // remembers.
        if (const UgcColor* part = TargetUgcColor())
            picker.PickedColor(part->color);
        picker.PickedColorChanged.Add(this, &UgcSkinColorPicker::OnPicked);
        colorPickerPanel->Confirmed.Add(this, &UgcSkinColorPicker::OnConfirmed);
        colorPickerPanel->Transition()->TransitionIn();
    }
    void OnPicked(HsbColorPicker*, Color color) { SetColor(color); }
    void OnConfirmed(ConfirmPanel*, bool yes) { StopColorPicking(yes); }

    bool isPickingColor = false;
    std::optional<Color> colorBeforePicking; ///< Without the multiplier, as it is written.

    DESCRIBE(UgcSkinColorPicker, TargetsUgcPart, (colorPickerPanel),
        ((void(bool))IsPickingColor, StartColorPicking, StopColorPicking, SetColor, SetHtmlColor,
            RandomizeColor, DeleteColor, TargetUgcColor))
};

/// Toolbox: Would take a sound from a file of the player's choice, were there a way to choose one.
class UgcAudioClipFileSelector : public TargetsUgcPart<UgcAudioClip>
{
public:
    bool saveSkinOnLoaded = true;
    AudioClipEvent onAudioFileLoaded;

    UgcAudioClip* TargetUgcAudioClip() const { return Target(); }
    void SelectByFileBrowser()
    {
        if (TargetUgcAudioClip())
            Log::Warning(this, "FileBrowser not implemented.");
        else
            Log::Warning(this, "{0} audio clip {1} is null", skin, identifier);
    }

    DESCRIBE(UgcAudioClipFileSelector, TargetsUgcPart, (saveSkinOnLoaded, onAudioFileLoaded),
        (SelectByFileBrowser, TargetUgcAudioClip))
};

/// Toolbox: Takes the sound that was recorded in a panel, if the player says yes.
class UgcAudioClipMicrophoneRecorder : public TargetsUgcPart<UgcAudioClip>
{
public:
    Ref<ConfirmPanel> recorderPanel;
    bool saveSkinOnRecorded = true;
    AudioClipEvent onAudioRecorded;

    UgcAudioClip* TargetUgcAudioClip() const { return Target(); }
    MicrophoneRecorder* Recorder() const
    {
        return recorderPanel ? recorderPanel->GetBelow<MicrophoneRecorder>() : nullptr;
    }
    void StartRecording()
    {
        if (!recorderPanel)
            return;
        // Removing first means that two starts in a row still leave one listener, and one answer
        // is handled once.
        StopListening();
        recorderPanel->Transition()->TransitionIn();
        recorderPanel->Confirmed.Add(this, &UgcAudioClipMicrophoneRecorder::OnConfirmed);
    }

    void OnDisable() override { StopListening(); }

private:
    void StopListening()
    {
        if (recorderPanel)
            recorderPanel->Confirmed.Remove(this, &UgcAudioClipMicrophoneRecorder::OnConfirmed);
    }
    void OnConfirmed(ConfirmPanel*, bool yes)
    {
        // Each start is good for one answer; the next StartRecording listens anew.
        StopListening();
        // The recorder is asked for its clip after a no as well, and the clip is then dropped. A
        // missing clip or part ends here too, before anything in the skin has changed.
        AudioClip* clip = Recorder() ? Recorder()->RecordAudioClip() : nullptr;
        if (!yes || !clip || !TargetUgcAudioClip())
            return;
        // The part gets the clip before the event is raised, so that listeners already find it in
        // the skin. Saving comes last.
        TargetUgcAudioClip()->Clip(clip);
        onAudioRecorded.Raise(clip);
        if (saveSkinOnRecorded)
            skin->Save();
    }

    DESCRIBE(UgcAudioClipMicrophoneRecorder, TargetsUgcPart,
        (recorderPanel, saveSkinOnRecorded, onAudioRecorded), (StartRecording, TargetUgcAudioClip, Recorder))
};

/// Toolbox: Points the recorder and the file selector beside it, and all that shows a sound below it, at one
/// sound of a skin.
class UgcSkinAudioClipCustomizer : public TargetsUgcPart<UgcAudioClip>
{
public:
    UgcAudioClip* TargetUgcAudioClip() const { return Target(); }
    void Delete()
    {
        if (TargetUgcAudioClip())
            skin->DeleteUgcAudioClip(TargetUgcAudioClip()->Identifier());
    }

    void OnEnable() override
    {
        // As with colours, the identifiers are set before SetUpScreen passes the skin on.
        for (UgcSkinAudioClipDisplayer* displayer : GetAllBelow<UgcSkinAudioClipDisplayer>(true))
            displayer->identifier = identifier;
        SetUpScreen<SwitchConditionSkinHasUgcAudioClip>(*this);
        // Inside this class the bare name means TargetsUgcPart<UgcAudioClip>, so only editors of
        // sounds on the same object are found, not those of colours or texts. This one is among
        // them, and is merely given its own values again.
        for (TargetsUgcPart* beside : GetAll<TargetsUgcPart>()) {
            beside->skin = skin;
            beside->identifier = identifier;
        }
    }

    DESCRIBE(UgcSkinAudioClipCustomizer, TargetsUgcPart, (), (Delete, TargetUgcAudioClip))
};

// Changes a number of a skin, which can also serve as a yes or no. Setting it doesn't ask for a
// save; Save does that separately, so that many small changes can share one.
class UgcSkinFloatModifier : public TargetsUgcPart<UgcFloat>
{
public:
    UgcFloat* TargetUgcFloat() const { return Target(); }
    // Above 0 counts as on: 0.5 becomes 0, while 0 and -2 become 1. A missing part also gives 1,
    // but SetUgcFloat then has nothing to write it to.
    void SwitchUgcFloatAsBool() { SetUgcFloat(TargetUgcFloat() && TargetUgcFloat()->Value() > 0 ? 0 : 1); }
    void SetUgcFloat(float value)
    {
        if (UgcFloat* part = TargetUgcFloat())
            part->Value(value);
    }
    void Save()
    {
        if (TargetUgcFloat())
            skin->Save();
    }

    DESCRIBE(
        UgcSkinFloatModifier, TargetsUgcPart, (), (SwitchUgcFloatAsBool, SetUgcFloat, Save, TargetUgcFloat))
};

/// Ties a field to a text of a skin, which it loads if nobody has yet.
class UgcSkinTextInput : public TargetsUgcPart<UgcText>
{
public:
    Ref<InputField> inputField;

    UgcText* TargetUgcText() const { return Target(); }
    void SetUgcText(const std::string& text)
    {
        if (UgcText* part = TargetUgcText())
            part->Text(text);
    }
    void Save()
    {
        if (TargetUgcText())
            skin->Save();
    }

    void OnEnable() override
    {
        // The pointer is fetched once and used again after Load, so this counts on loading to fill
        // the part in place and not to replace it.
        const UgcText* part = TargetUgcText();
        if (part && !skin->HasLoaded())
            skin->Load();
        if (!part || !inputField)
            return;
        // Without a text of its own the part leaves the field alone, and the default is seen only
        // as the placeholder.
        if (part->HasText())
            inputField->Text(part->Text());
        // The default text is shown only if the field has a placeholder with a
        // LocalizedTextDisplayer on it; otherwise this step is passed over.
        if (const Graphic* placeholder = inputField->placeholder)
            if (const auto displayer = placeholder->Get<LocalizedTextDisplayer>())
                displayer->Text(part->DefaultText());
    }

    DESCRIBE(UgcSkinTextInput, TargetsUgcPart, (inputField), (SetUgcText, Save))
};

}
