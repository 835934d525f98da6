/*
 * Puts an EdaGenerator on a scene object, so that events can set its amount and target and start
 * it. The setters only change the stored generator, and nothing appears until Generate runs, by a
 * call or on enabling. Each Generate overload with an argument ends in the plain one, which raises
 * the event for what was made.
 */
#pragma once
#include "framework/values/NumberBehaviour.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/TransformOf.h"
#include "game/camera/eda/EdaGenerator.h"

namespace game {

/// Lets scenes put things on the free spots of the room.
class EdaGeneratorBehaviour : public Component
{
public:
    EdaGenerator generator;
    // Switching the object off and on again generates once more.
    bool generateOnAwake = false; ///< Whenever it is enabled.
    bool previewPerlinNoise = false;
    SceneObjectEvent onGenerateInstance;

    int BonusCount() const { return generator.amount; }
    void BonusCount(int value) { generator.amount = value; }
    // Cuts toward zero, while SetAmount rounds down: -0.5 gives 0 here and -1 there. From zero up
    // they agree.
    void BonusCountAsFloat(float value) { generator.amount = TruncateToInt(value); }
    void SetAmount(int value) { generator.amount = value; }
    void SetAmount(float value) { generator.amount = FloorToInt(value); }
    void SetBonusCount(int value) { SetAmount(value); }
    void SetBonusCount(float value) { SetAmount(value); }
    void SetMerchandise(Merchandise* value) { generator.Merchandise(value); }
    /// An object, or anything on it.
    void SetTemplate(EngineObject* value)
    {
        // Null clears the template but leaves any merchandise in place.
        generator.Template(TransformOf(value) ? TransformOf(value)->object : nullptr);
    }
    void TemplateByEntity(EngineObject* entity) { SetTemplate(entity); }
    void SetRebuildCanvas(bool value) { generator.rebuildEdaCanvas = value; }

    void Generate()
    {
        // The whole batch exists before the first event is raised. Entries can be none, so
        // listeners must expect that.
        for (SceneObject* made : generator.Generate())
            onGenerateInstance.Raise(made);
    }
    void Generate(int amount)
    {
        // The amount stays set, so a later Generate without an argument uses it too.
        generator.amount = amount;
        Generate();
    }
    void Generate(float amount) { Generate(TruncateToInt(amount)); }
    void Generate(NumberBehaviour* amount) { Generate(NumberBehaviour::Get(amount, 0)); }

    void OnEnable() override
    {
        if (generateOnAwake)
            Generate();
    }
    void OnDrawGuides(bool isPicked) override
    {
        if (isPicked && previewPerlinNoise)
            generator.DrawPerlinNoisePreviewGizmos(*transform);
    }

    // The casts choose one overload by its parameters, since the bare name would fit several.
    DESCRIBE(EdaGeneratorBehaviour, Component,
        (generator, generateOnAwake, previewPerlinNoise, onGenerateInstance),
        ((void(int))BonusCount, BonusCountAsFloat, (void(int))SetAmount, (void(float))SetAmount,
            (void(int))SetBonusCount, (void(float))SetBonusCount, SetMerchandise, SetTemplate,
            TemplateByEntity, SetRebuildCanvas, (void())Generate, (void(int))Generate, (void(float))Generate,
            (void(NumberBehaviour*))Generate))
};

}
