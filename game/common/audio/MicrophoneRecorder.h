/*
 * Keeps the settings, events and clip of a recording control, while starting and ending a
 * recording do nothing.
 */
#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/ui/widgets/Dropdown.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: The recording control of the skin editor. The game is built without a microphone, so it never
/// holds a sound.
class MicrophoneRecorder : public Component
{
public:
    int seconds = 5;
    int frequency = 44100;
    Ref<Dropdown> deviceNamesDropdown;
    AudioClipEvent onRecordStart, onRecordEnd;

    int SelectedDeviceIndex() const { return selectedDeviceIndex; }
    void SelectedDeviceIndex(int value) { selectedDeviceIndex = value; }
    AudioClip* RecordAudioClip() const { return recordAudioClip; }
    void RecordAudioClip(AudioClip* value) { recordAudioClip = value; }
    // Neither this nor EndRecording raises the events above or touches the clip.
    void StartRecording() {}
    void EndRecording() {}

    // Each enabling starts from nothing: the list of devices is emptied, and a clip handed in
    // through the setter is dropped. The selected index stays as it was.
    void OnEnable() override
    {
        if (deviceNamesDropdown)
            deviceNamesDropdown->ClearOptions();
        Log::Warning(this, "需添加USE_MICROPHONE预编译符以启用麦克风功能");
        recordAudioClip = nullptr;
    }

private:
    Ref<AudioClip> recordAudioClip;
    int selectedDeviceIndex = 0;

    // The casts pick the setters, as the getters share their names.
    DESCRIBE(MicrophoneRecorder, Component,
        (seconds, frequency, deviceNamesDropdown, onRecordStart, onRecordEnd),
        ((void(int))SelectedDeviceIndex, (void(AudioClip*))RecordAudioClip, StartRecording, EndRecording))
};

}
