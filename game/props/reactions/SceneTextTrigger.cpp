/*
 * Blanks a text at creation and gives it back to its typewriter when the player enters. The
 * trigger then switches its own object off, which is why this happens once.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/AudioClip.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/TextMesh.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/Typewriters.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/PlayerTrigger.h"

namespace game {

/// Keeps back a text that stands in the room, and has it typed once when the player comes.
class SceneTextTrigger : public PlayerTrigger
{
public:
    Ref<TextDisplayerEffectTypewriter> typeWriter;
    std::string text; ///< Taken from the text mesh.
    Ref<AudioClip> audioClip;

    void OnCreate() override
    {
        if (!typeWriter)
            return;
        // Without a mesh the text set beforehand stays.
        if (const TextMesh* mesh = typeWriter->Get<TextMesh>())
            text = mesh->Text();
        // Must follow the reading above, or the blank would be what is kept.
        Show("");
    }
    void OnDrawGuides(bool isPicked) override
    {
        PlayerTrigger::OnDrawGuides(isPicked);
        if (!isPicked)
            return;
        if (typeWriter)
            DebugLines::Line(transform->Position(), typeWriter->transform->Position(), Color::Green);
        // Draws in the trigger's own space, so the box from 0 to 1 follows its position, rotation
        // and scale.
        const DebugLines::In own(transform->ToWorld());
        DebugLines::FillBox(Bounds::FromMinMax({}, Vec3::One), Color::Green.WithAlpha(0.3f));
    }

protected:
    void OnPlayerEntered(Player*) override
    {
        Show(text);
        object->Active(false);
        // The sound is played at the player's place and not from this object, which is off by now.
        if (const Player* player = Player::Instance(); audioClip && player && player->Walker())
            Audio::PlayAt(audioClip, player->Walker()->transform->Position());
    }

private:
    void Show(const std::string& shown) const
    {
        // Without a typewriter or its displayer nothing is shown, but the trigger still goes off.
        if (TextDisplayer* displayer = typeWriter ? typeWriter->MyTextDisplayer() : nullptr)
            displayer->Text(shown);
    }

    DESCRIBE(SceneTextTrigger, PlayerTrigger, (typeWriter, text, audioClip))
};

}
