/*
 * Makes a prop shine: it chooses the part most likely to glow, puts the light there, takes the
 * colour from the part's material and paint, and swaps the material for a glowing copy. A change
 * of hashtags asks for a rebuild through StartUpdateLight, which usually waits for the end of the
 * frame. The rebuild first undoes the old glow, then sets everything up at full strength and saves
 * those values. Brightness and the master light setting merely scale or switch what was saved,
 * without a rebuild.
 */
#include "game/hashtags/looks/LightHashtagFunc.h"
#include "engine/core/Constraint.h"
#include "engine/meshes/Mesh.h"
#include "framework/wiring/Materials.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/ToyMaterialFactory.h"

namespace game {

namespace {

bool IsBlack(Color color) { return color.r == 0 && color.g == 0 && color.b == 0; }

Color EmissionOf(const Material& material)
{
    return material.HasProperty("_EmissionColor") ? GetEmissionColor(&material) : Color::Black;
}

const Texture2D* Readable(const Texture* texture)
{
    const Texture2D* picture = texture ? texture->As<Texture2D>() : nullptr;
    // Giving null for an unreadable picture makes the average white further on, without the
    // warning.
    return picture && picture->IsReadable() ? picture : nullptr;
}

/// What its mesh is painted with, such as the stripes of a ball.
Color PaintOf(const RenderPart& part)
{
    const Renderer* renderer = part.MainRenderer();
    const MeshRenderer* meshRenderer = renderer ? renderer->As<MeshRenderer>() : nullptr;
    const Mesh* mesh = meshRenderer ? meshRenderer->Mesh() : nullptr;
    // White changes nothing when multiplied, so an unpainted mesh keeps the colour of its
    // material.
    if (!mesh || mesh->Colors().empty())
        return Color::White;
    Color sum = Color::Black;
    for (const Color32 paint : mesh->Colors())
        sum = sum + Color(paint);
    const Color paint = sum * (1 / static_cast<float>(mesh->Colors().size()));
    // For a bleach material just the lightness of the average paint counts, and its root lifts
    // dark paint: 0.25 becomes a grey of 0.5 before it is converted.
    return BleachColorShaderUtilities::IsBleachColorEnabled(part.SharedMaterial())
        ? BleachColorShaderUtilities::ToBleachColor(Color::White * std::sqrt(ToHsv(paint).v))
        : paint;
}

int GetRenderPartEmitLightScore(const RenderPart& part)
{
    const Material* material = part.SharedMaterial();
    if (!material)
        return 0;
    // A glow counts more than a picture: an emission texture with a black emission colour and a
    // main texture gives 3, a main texture alone gives 1.
    return (IsBlack(EmissionOf(*material)) ? 0 : 2) + (GetEmissionTexture(material) ? 2 : 0) +
        (material->MainTexture() ? 1 : 0);
}

}

LightHashtagSettings* LightHashtagFunc::Settings()
{
    if (!settings)
        settings = Create<LightHashtagSettings>();
    return settings;
}

ParentConstraint* LightHashtagFunc::MyParentConstraint() const { return Get<ParentConstraint>(); }

void LightHashtagFunc::Brightness(float value)
{
    if (std::exchange(brightness, value) != value)
        UpdateByBrightness();
}

void LightHashtagFunc::IsMasterLight(bool value)
{
    if (std::exchange(isMasterLight, value) != value)
        UpdateByBrightness();
}

Color LightHashtagFunc::LightColor() const { return MyLight() ? MyLight()->Color() : Color::Black; }

void LightHashtagFunc::LightColor(Color value)
{
    if (Light* light = MyLight())
        light->Color(value);
}

Color LightHashtagFunc::CalculateTotalColorOfMaterial(const Material* material)
{
    if (!material)
        return Color::Black;
    const Texture2D* picture = Readable(material->MainTexture());
    Color albedo = GetTextureAverageColor(picture);
    if (picture && BleachColorShaderUtilities::IsBleachColorEnabled(material))
        albedo = BleachColorShaderUtilities::ToBleachColor(albedo);
    // Reflected and emitted colour are added without a limit: 0.5 times 0.5 plus an emission of 1
    // gives 1.25 in a channel.
    return material->Color() * albedo +
        EmissionOf(*material) * GetTextureAverageColor(Readable(GetEmissionTexture(material)));
}

Color LightHashtagFunc::GetTextureAverageColor(const Texture2D* texture)
{
    if (!texture)
        return Color::White;
    if (!texture->IsReadable()) {
        Log::Warning(texture,
            "Cannot calculate average color of {0} for it's not readable. Enable "
            "Read/Write in texture import settings.",
            *texture);
        return Color::White;
    }
    // The smallest level is already close to an average and has few pixels to add up. A texture
    // with a single level is read whole.
    const std::vector<Color32> pixels = texture->Pixels(texture->LevelCount() - 1);
    uint64_t red = 0, green = 0, blue = 0;
    for (const Color32 pixel : pixels) {
        red += pixel.r;
        green += pixel.g;
        blue += pixel.b;
    }
    // Whole numbers are divided, so the average is rounded down: reds of 10 and 13 give 11.
    return Color32(
        uint8_t(red / pixels.size()), uint8_t(green / pixels.size()), uint8_t(blue / pixels.size()));
}

void LightHashtagFunc::OnEnable()
{
    HashtagFuncForSingle::OnEnable();
    if (masterLightUseSkyLight)
        masterLightUseSkyLight->Savable().ValueChanged.Add(
            this, &LightHashtagFunc::HandleMasterLightIsDirectionalChanged);
    // Catches up on a rebuild that was asked for while the object was inactive, or cut off before
    // the end of its frame.
    if (isOutOfDate)
        StartUpdateLight();
}

void LightHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    if (masterLightUseSkyLight)
        masterLightUseSkyLight->Savable().ValueChanged.Remove(
            this, &LightHashtagFunc::HandleMasterLightIsDirectionalChanged);
}

void LightHashtagFunc::HandleHashtagChangedCompleted(bool infoHasChanged)
{
    if (!infoHasChanged)
        StartUpdateLight();
}

void LightHashtagFunc::StartUpdateLight()
{
    // Stopping the waiting routine turns several changes in one frame into a single rebuild.
    StopRoutine("UpdateLight");
    isOutOfDate = true;
    // Without hashtags the light goes out at once, as it needs no active object for that. An
    // inactive one just stays marked as out of date.
    if (TagAmount() == 0)
        UpdateLight();
    else if (object->ActiveInHierarchy())
        StartRoutine("UpdateLight", UpdateLightLater());
}

Routine LightHashtagFunc::UpdateLightLater()
{
    co_await FrameEnd();
    UpdateLight();
}

void LightHashtagFunc::UpdateLight()
{
    isOutOfDate = false;
    // Has to come before the part is chosen: the glowing copy would raise the part's score, and
    // would be taken for the default material below.
    RemoveGlow();
    Light* light = MyLight();
    // Cleared each time, since only a part recognised as a screen sets the cookie again.
    if (light)
        light->Cookie(nullptr);
    lightRenderPart = GetLightRenderPart();
    if (lightRenderPart) {
        lightRenderPartDefaultMaterial = lightRenderPart->SharedMaterial();
        FollowPart();
        if (light)
            SetUpLight(*light);
        // Follows SetUpLight, which reads paint and colour while the part still wears its default
        // material.
        if (lightRenderPartDefaultMaterial && TagAmount() > 0)
            AddGlow();
    }
    // Saves the light and the glow at full strength, so it must run before the brightness scales
    // them.
    SaveMaxBrightnessProperties();
    UpdateByBrightness();
}

/// Coats over the part, which come and go by themselves, stay on it.
static void ReplaceFirstMaterial(RenderPart& part, const Material* before, Material* after)
{
    // Only renderers whose first material is the expected one are changed, so a material set by
    // something else in the meantime isn't overwritten.
    for (Renderer* renderer : part.Renderers())
        if (renderer && before && renderer->SharedMaterial() == before)
            renderer->materials[0] = after;
}

void LightHashtagFunc::RemoveGlow()
{
    if (lightRenderPart)
        ReplaceFirstMaterial(
            *lightRenderPart, lightRenderPartEmissiveMaterial, lightRenderPartDefaultMaterial);
    lightRenderPartDefaultMaterial = lightRenderPartEmissiveMaterial = nullptr;
}

std::shared_ptr<RenderPart> LightHashtagFunc::GetLightRenderPart() const
{
    if (!MyEntity() || MyEntity()->RenderPartsInfo()->Parts().empty())
        return nullptr;
    return std::ranges::max(MyEntity()->RenderPartsInfo()->Parts(), {}, [](const auto& part) {
        // Pairs compare by score first and by volume on a tie, so a small glowing lamp wins over a
        // large plain base.
        return std::pair(GetRenderPartEmitLightScore(*part), part->SumLocalBoundsVolume());
    });
}

void LightHashtagFunc::FollowPart()
{
    GameEntity& entity = *MyEntity();
    const Renderer* renderer = lightRenderPart->MainRenderer();
    Transform* source = renderer ? renderer->transform : entity.transform;
    const auto& bodies = entity.PhysicsInfo().Rigidbodies();
    // Turned like the source from the start, because SinkBehindBillboard works out its turn
    // relative to this rotation.
    transform->Rotation(source->Rotation());
    Vec3 rotationOffset;
    // A prop of one part with a body is lit from its centre of mass; otherwise the light goes to
    // the middle of the chosen part and may sink behind it.
    if (entity.RenderPartsInfo()->Parts().size() == 1 && !bodies.empty() && bodies[0]) {
        transform->Position(bodies[0]->transform->PointToWorld(bodies[0]->CentreOfMass()));
        if (logInfo)
            Log::Info(this, "Place light at center of mass for single render part entity {0}", entity);
    } else {
        transform->Position(lightRenderPart->Bounds().center);
        rotationOffset = SinkBehindBillboard();
    }
    ParentConstraint* constraint = MyParentConstraint();
    if (!constraint)
        return;
    // Kept in the directions of the source, so that the light turns along with it. Worked out
    // after the position is final, sinking included.
    const Vec3 offset = source->DirectionToLocal(transform->Position() - source->Position());
    constraint->sources = {{source, 1, offset, rotationOffset}};
    constraint->Active(true);
}

/// Gives the turn that points the light's up axis out of the screen; none where the part is no screen.
Vec3 LightHashtagFunc::SinkBehindBillboard()
{
    const Renderer* renderer = lightRenderPart->MainRenderer();
    const MeshRenderer* meshRenderer = renderer ? renderer->As<MeshRenderer>() : nullptr;
    const Mesh* mesh = meshRenderer ? meshRenderer->Mesh() : nullptr;
    const float sink = Settings()->billboardMeshSinkAmount;
    if (!mesh || mesh->Normals().empty() || sink == 0)
        return {};
    const Vec3 size = mesh->Bounds().Size();
    std::array sides{size.x, size.y, size.z};
    std::ranges::sort(sides);
    // The thinnest side against the middle one tells a sheet from a rod: 2 by 1 by 0.1 gives 0.1,
    // while 2 by 0.1 by 0.1 gives 1. With a middle side of 0 it is a mere line, and the unlimited
    // factor keeps it from passing for a screen.
    const float sizeFactor = sides[1] == 0 ? Unlimited : sides[0] / sides[1];
    if (logInfo)
        Log::Info(this, "RenderPart mesh bounds sizeFactor = {0}", sizeFactor);
    if (sizeFactor > Settings()->billboardSizeFactorThreshold)
        return {};

    Vec3 normals;
    for (const Vec3 normal : mesh->Normals())
        normals += normal;
    // The mean of the normals isn't brought to length 1, so the light sinks by the full amount
    // only where they all point the same way.
    const Vec3 outward = renderer->transform->DirectionToWorld(normals / float(mesh->Normals().size()));
    transform->Position(transform->Position() - outward * sink);
    if (logInfo)
        Log::Info(this, "RenderPart is billboard. Sink by {0} along vertex normal.", sink);
    if (Light* light = MyLight())
        light->Cookie(Settings()->billboardLightCookie);
    return Quat::FromTo(Vec3::Up, transform->DirectionToLocal(outward)).Eulers();
}

void LightHashtagFunc::SetUpLight(Light& light)
{
    const LightHashtagSettings& tuning = *Settings();
    const Material* material = lightRenderPartDefaultMaterial;
    const Hsv colour = ToHsv(material ? CalculateTotalColorOfMaterial(material) * PaintOf(*lightRenderPart)
                                      : tuning.defaultLightColor);
    // A part without a material gets the least lightness, whatever the default colour's own.
    const float lightness = std::max(material ? colour.v : 0, tuning.minLightColorLightness);
    const float radius = lightRenderPart->Bounds().extents.Length();
    // The hashtags multiply the range, and the intensity grows with its square: two give twice the
    // range and four times the intensity. At lightness 0.5, factor 1 and range 4 the intensity is
    // 4. Without hashtags both are 0.
    const float range =
        std::max(tuning.minLightRange, radius * tuning.rendererRadiusToLightRange) * float(TagAmount());
    const float intensity = std::pow(lightness * tuning.lightnessToLightIntensity * range, 2.0f);
    // The colour goes in at full value, as its lightness is already in the intensity and would
    // count twice.
    light.Color(FromHsv({colour.h, colour.s, 1}));
    light.Range(range);
    light.Intensity(intensity);
    if (logInfo)
        Log::Info(this, "brightestColorLightness = {0:f2}", colour.v);

    const LightHashtagSettings::Shadow& shadow = tuning.shadow;
    // Shadows need both enough range and enough intensity; falling short in one is enough to go
    // without.
    if (range < shadow.lightRangeToEnable || intensity < shadow.lightIntensityToEnable)
        return light.Shadows(LightShadows::None);
    light.Shadows(range >= shadow.lightRangeForSoftShadow ? LightShadows::Soft : LightShadows::Hard);
    light.ShadowStrength(shadow.shadowStrength);
    // What lies closer than the part's own radius casts no shadow, so the part doesn't block its
    // own light.
    light.ShadowNearPlane(radius);
    light.shadowResolution = range > shadow.lightRangeForHighRes ? ShadowResolution::High
        : range > shadow.lightRangeForMediumRes                  ? ShadowResolution::Medium
                                                                 : ShadowResolution::Low;
}

void LightHashtagFunc::AddGlow()
{
    const Material& material = *lightRenderPartDefaultMaterial;
    Color emission = EmissionOf(material);
    if (IsBlack(emission)) {
        const Color colour = material.Color() * PaintOf(*lightRenderPart);
        const Hsv own = ToHsv(colour);
        const float least = Settings()->minLightColorLightness;
        // Too dark a colour is lifted to the least lightness with hue and saturation kept: at a
        // least of 0.3, a value of 0.1 becomes 0.3.
        emission = own.v < least ? FromHsv({own.h, own.s, least}) : colour;
    } else if (BleachColorShaderUtilities::IsBleachColorEnabled(&material)) {
        emission = emission * ToHsv(material.Color()).v; // Or teal would shine white.
    }
    // A copy, because the original is shared and other props that use it would glow too.
    Material* glowing = Copy(&material, material.Name() + "_emissive");
    glowing->EnableKeyword("_EMISSION");
    SetEmissionColor(glowing, emission * float(TagAmount()));
    // The main texture stands in for a lacking emission texture, so the pattern stays visible in
    // the glow.
    if (!GetEmissionTexture(glowing) && glowing->MainTexture())
        SetEmissionTexture(glowing, glowing->MainTexture());
    lightRenderPartEmissiveMaterial = glowing;
    ReplaceFirstMaterial(*lightRenderPart, &material, glowing);
}

void LightHashtagFunc::SaveMaxBrightnessProperties()
{
    const Light* light = MyLight();
    const Color colour = LightColor();
    maxEmissionColor =
        lightRenderPartEmissiveMaterial ? GetEmissionColor(lightRenderPartEmissiveMaterial) : Color::Black;
    maxLightIntensity = light ? light->Intensity() : 0;
    maxLightRange = light ? light->Range() : 0;
    // Intensity times range times the mean of the channels: 4 times 4 with a colour of 1, 0.5 and
    // 0 gives 8.
    maxLuminance = maxLightIntensity * maxLightRange * (colour.r + colour.g + colour.b) / 3;
}

void LightHashtagFunc::UpdateByBrightness()
{
    // Scales the saved maxima, not the present values, so repeated calls don't add up: at 0.5 an
    // intensity of 4 becomes 2, and going back to 1 gives 4 again. Above 1 nothing gets brighter.
    const float share = Clamp01(brightness);
    SetEmissionColor(lightRenderPartEmissiveMaterial, Lerp(Color::Black, maxEmissionColor, share));
    if (Light* light = MyLight()) {
        light->Intensity(maxLightIntensity * share);
        light->Range(maxLightRange * share);
        // A master light leaves the work to the sky light when that is chosen, but the glow of the
        // part stays.
        light->Enabled(brightness > 0 && !(isMasterLight && MasterLightUseSkyLight()));
    }
}

}
