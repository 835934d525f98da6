// Agents of a skin that tell scenes what its parts are. They don't notice later edits.
#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/skins/UgcPartName.h"

namespace game {

/// Toolbox: Raises an event for each named part that the skin has.
class UgcSkinInfoSync : public AgentBehaviour<UgcSkin>
{
public:
    // What all entries share: the name of the part that they wait for. Each kind adds an event
    // that carries the value of its own type.
    struct SyncBase
    {
        Ref<IdentifierAsset> identifierAsset; ///< Wins over the text.
        std::string identifier;

        // AddMissing compares by this result too, so an entry named by an asset and one named by
        // text count as the same if their ids are equal.
        const std::string& Identifier() const
        {
            return identifierAsset ? identifierAsset->StringId() : identifier;
        }

        DESCRIBE(SyncBase, void, (identifierAsset, identifier))
    };
    struct SyncColor : SyncBase
    {
        ColorEvent onHasUgc;
        DESCRIBE(SyncColor, SyncBase, (onHasUgc))
    };
    struct SyncTexture : SyncBase
    {
        TextureEvent onHasUgc;
        DESCRIBE(SyncTexture, SyncBase, (onHasUgc))
    };
    struct SyncFloat : SyncBase
    {
        FloatEvent onHasUgc;
        DESCRIBE(SyncFloat, SyncBase, (onHasUgc))
    };
    struct SyncText : SyncBase
    {
        StringEvent onHasUgc;
        DESCRIBE(SyncText, SyncBase, (onHasUgc))
    };
    struct SyncAudioClip : SyncBase
    {
        AudioClipEvent onHasUgc;
        DESCRIBE(SyncAudioClip, SyncBase, (onHasUgc))
    };
    std::vector<SyncColor> syncColors;
    std::vector<SyncTexture> syncTextures;
    std::vector<SyncFloat> syncFloats;
    std::vector<SyncText> syncTexts;
    std::vector<SyncAudioClip> syncAudioClips;

    // Looks up the part of each entry in the current skin and raises the entry's event with the
    // value. An entry whose part is missing stays quiet, so its listeners keep what they heard
    // from an earlier skin.
    void SyncInfo()
    {
        // The explicit types pick the getter among the functions called Color. This is the method
        // and not the field color, which leaves out the multiplier.
        Sync<UgcColor, Color>(syncColors, &UgcColor::Color);
        Sync<UgcFloat, float>(syncFloats, &UgcFloat::Value);
        Sync<UgcAudioClip, AudioClip*>(syncAudioClips, &UgcAudioClip::Clip);
        Sync<UgcText, std::string>(syncTexts, &UgcText::Text);
        Sync<UgcTexture, Texture2D*>(syncTextures, &UgcTexture::Texture);
    }
    /// Adds an event without listeners for each part that has none yet.
    void SetupAllInfoSyncsByMySkin()
    {
        const Ref<UgcSkin> skin = Actor();
        if (!skin)
            return;
        // The groups are used without a check, so a skin must have all five of them, even if they
        // are empty.
        AddMissing(syncColors, *skin->colors);
        AddMissing(syncFloats, *skin->floats);
        AddMissing(syncAudioClips, *skin->audioClips);
        AddMissing(syncTexts, *skin->texts);
        AddMissing(syncTextures, *skin->textures);
    }

    // OnActorChanged syncs as well, so listeners must bear hearing the same value more than once.
    void OnStart() override { SyncInfo(); }

protected:
    void OnActorChanged(Ref<UgcSkin> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        SyncInfo();
    }

private:
    // The getter comes in as a member pointer, so that one loop serves all five kinds of part.
    // Entries are handled in list order.
    template<class Part, class Value, class Entry>
    void Sync(const std::vector<Entry>& entries, Value (Part::*value)() const) const
    {
        for (const Entry& entry : entries)
            if (const Part* part = FindUgcPart<Part>(Actor(), entry.Identifier()))
                entry.onHasUgc.Raise((part->*value)());
    }
    template<class Entry, class Part>
    static void AddMissing(std::vector<Entry>& entries, const UgcFileContentGroup<Part>& group)
    {
        // New entries count at once in the search. With an entry for a, the parts a, b, b add a
        // single b. The new entry has no asset, so its text is what names it.
        for (const std::shared_ptr<Part>& part : group.contents)
            if (part && !std::ranges::count(entries, part->Identifier(), &Entry::Identifier))
                entries.emplace_back().identifier = part->Identifier();
    }

    DESCRIBE(UgcSkinInfoSync, AgentBehaviour<UgcSkin>,
        (syncColors, syncTextures, syncFloats, syncTexts, syncAudioClips),
        (SyncInfo, SetupAllInfoSyncsByMySkin))
};

/// Toolbox: A number of the skin.
class UgcSkinNumberSync : public NumberBehaviour, public IAgent<UgcSkin>
{
public:
    Ref<IdentifierAsset> identifier;
    float defaultValue = 0; ///< Where the skin has none.
    Ref<UgcSkin> actor;

    Ref<UgcSkin> Actor() const { return actor; }
    Ref<UgcSkin> Actor(Of<UgcSkin>) const override { return actor; }
    void Actor(Ref<UgcSkin> value) override
    {
        // The same skin again is no change and reports nothing.
        if (value == actor)
            return;
        // The old number must be read before the actor changes, because ValueAsFloat always looks
        // at the current skin. Going from a skin with 2 to one with 5 reports 3; going on to one
        // without the part, at a default of 0, reports -5.
        const float before = ValueAsFloat();
        actor = value;
        OnValueAsFloatChanged(ValueAsFloat() - before);
    }

    float MaxValueAsFloat() const override { return Unlimited; }
    float MinValueAsFloat() const override { return -Unlimited; }
    float ValueAsFloat() const override
    {
        // Looked up anew at each call, so whoever asks after an edit gets the new number, though
        // no change was reported.
        const UgcFloat* part = FindUgcPart<UgcFloat>(actor, identifier);
        return part ? part->Value() : defaultValue;
    }
    // Does nothing on purpose of the interface: the number belongs to the skin and is only read
    // here.
    void ValueAsFloat(float) override {}

    DESCRIBE(
        UgcSkinNumberSync, NumberBehaviour, (identifier, defaultValue, actor), ((void(Ref<UgcSkin>))Actor))
};

/// Toolbox: Tells a text of the skin, unless it is empty.
class UgcSkinTextSync : public NamesUgcPart<AgentBehaviour<UgcSkin>>
{
public:
    StringEvent onValidText;

    void Sync()
    {
        // An empty text is held back like a missing part, so listeners keep the last text that
        // they were told.
        if (const UgcText* part = FindUgcPart<UgcText>(Actor(), Identifier()); part && !part->Text().empty())
            onValidText.Raise(part->Text());
    }

    // Runs each time this is enabled, so a text edited in the meantime is told then.
    void OnEnable() override { Sync(); }

protected:
    void OnActorChanged(Ref<UgcSkin> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        Sync();
    }

    DESCRIBE(UgcSkinTextSync, NamesUgcPart, (onValidText), (Sync))
};

}
