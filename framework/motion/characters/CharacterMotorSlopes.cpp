// What a character does on sloping ground.
#include "engine/rendering/DebugLines.h"
#include "framework/motion/characters/EnhancedCharacterController.h"

namespace framework {

// Ground within about 8 degrees of level counts as flat, as acos(0.99) is 8.1 degrees. Upward
// speed means a jump, which is neither clamped down nor slid.
static bool RestsOnSlope(const EnhancedCharacterController& character)
{
    return character.IsGrounded() && character.SpeedY() <= 0 && character.GroundHitNormal().y < 0.99f;
}

/// Toolbox: Ground snapping: who walks downhill stays on the ground instead of hopping.
class CharacterMotorGroundClamp : public CharacterMotorModule
{
public:
    float clampSlopeLimit = 60;

private:
    void OnBeforeApplyMove(EnhancedCharacterController* character, Vec3 motion) override
    {
        if (!RestsOnSlope(*character) || character->GroundSlopeAngle() > clampSlopeLimit)
            return;
        // The ray starts where the motion would carry the contact point, raised by the skin, and
        // reaches as far as ground at the limit can fall over the level step: at 60 degrees a step
        // of 0.1 drops 0.173. Anything deeper is a real drop and is left alone. What Move adds
        // here still counts for this frame. The limit has to stay below 90, where the tangent has
        // no bound.
        const Vec3 origin = character->GroundHitPoint() + motion + Vec3::Up * character->SkinWidth();
        const float reach = Level(motion).Length() * std::tan(clampSlopeLimit * Radians) +
            character->nearGroundDistance + character->SkinWidth();
        if (const Hit hit = Physics::Raycast(origin, Vec3::Down, reach, {character->nearGroundLayerMask}))
            character->Move(Vec3::Down * hit.distance);
    }

    DESCRIBE(CharacterMotorGroundClamp, CharacterMotorModule, (clampSlopeLimit))
};

/// Toolbox: Lets a character slide down what is steep, and off brinks.
class CharacterMotorSlopeSlider : public CharacterMotorModule
{
public:
    struct SlopeSettings
    {
        float friction = 0.8f; ///< At 1 nothing slides.
        float maxSlideSpeed = 3;

        DESCRIBE(SlopeSettings, void, (friction, maxSlideSpeed))
    };
    /// Another angle for ground with a tag.
    struct SlopeSliderOverride
    {
        std::string groundTag = "Ground Tag";
        // Above the controller's standMaxSlopeAngle it leaves no angle at which that ground
        // slides.
        float slideStartSlopeAngle = 61;

        DESCRIBE(SlopeSliderOverride, void, (groundTag, slideStartSlopeAngle))
    };

    float slideStartSlopeAngle = 46;
    SlopeSettings slideStartSlopeSettings;
    float slideMaxSlopeAngle = 70; ///< Beyond it there is no top speed.
    SlopeSettings slideMaxSlopeSettings;
    std::vector<SlopeSliderOverride> slopeSliderOverrides;
    bool logDebugInfo = false;

    bool IsSliding() const { return isSliding; }
    void IsSliding(bool value)
    {
        isSliding = value;
        if (!isSliding)
            slopeSlideVelocity = {};
    }
    float OverridedSlideStartSlopeAngle() const { return startAngleOfGround.value_or(slideStartSlopeAngle); }
    bool ShouldEnhancedControllerSlide(const EnhancedCharacterController& character) const
    {
        return RestsOnSlope(character) && character.GroundSlopeAngle() >= OverridedSlideStartSlopeAngle();
    }
    static Vec3 GetSlopeSlideDownDir(const EnhancedCharacterController& character)
    {
        return ProjectOnPlane(Vec3::Down, character.GroundHitNormal()).Normalized();
    }

    /// A slide that is blocked gathers no speed.
    void OnAfterFrame() override
    {
        // Scales the slide to the descent really made: with a slide y of -2 and a character that
        // came down at -0.5, a quarter is left. A faster descent keeps all of it, a rise none. The
        // test for 0 guards the division.
        if (isSliding && slopeSlideVelocity.y != 0)
            slopeSlideVelocity *= std::min(std::max(slopeSlideVelocity.y, Character().Velocity().y), 0.0f) /
                slopeSlideVelocity.y;
    }

private:
    void OnBeforeApplyMove(EnhancedCharacterController* character, Vec3) override
    {
        if (character->IsGrounded()) {
            // The -1 lies below the start angles in use, so flat ground or upward speed ends the
            // slide and clears its velocity. Above standMaxSlopeAngle it ends too, and the
            // controller's MotionOffSteepGround takes over.
            const float slope = RestsOnSlope(*character) ? FeltSlope(*character) : -1;
            IsSliding(OverridedSlideStartSlopeAngle() <= slope && slope <= character->standMaxSlopeAngle);
            if (isSliding)
                Accelerate(*character, slope);
        }
        // Also runs in the air, where the slide keeps its last velocity and so carries on over an
        // edge.
        character->Move(slopeSlideVelocity * Time::Delta());
        if (logDebugInfo && isSliding)
            Log::Info(this, "SlopeSlideVelocity: {0:f4}", slopeSlideVelocity);
    }

    void OnGroundEntered(EnhancedCharacterController* character, Collider* ground) override
    {
        // The start angle has to be settled first, since the slide test below reads it. The first
        // entry with the tag wins, and its angle holds until another ground is entered.
        const auto special =
            std::ranges::find(slopeSliderOverrides, ground->object->Tag(), &SlopeSliderOverride::groundTag);
        startAngleOfGround = special == slopeSliderOverrides.end()
            ? std::nullopt
            : std::optional(special->slideStartSlopeAngle);
        IsSliding(isSliding && ShouldEnhancedControllerSlide(*character));
        slopeSlideVelocity = Project(slopeSlideVelocity, GetSlopeSlideDownDir(*character));
    }

    /// A brink counts as just steep enough.
    float FeltSlope(const EnhancedCharacterController& character) const
    {
        constexpr float lookAhead = 0.1f;
        const float slope = character.GroundSlopeAngle();
        const Vec3 ahead =
            character.GroundHitPoint() + Level(character.GroundHitNormal()).Normalized() * lookAhead;
        // Ground that goes on at the same slope lies within this reach: at 20 degrees it drops
        // 0.036 over the 0.1 ahead, against a reach of 0.110. The cap at 89.9 keeps the cosine
        // above 0.
        const float reach = lookAhead / std::cos(std::min(slope + 5, 89.9f) * Radians);
        if (logDebugInfo && slope < OverridedSlideStartSlopeAngle())
            DebugLines::Ray(ahead, Vec3::Down * reach, Color::Cyan);
        if (slope >= OverridedSlideStartSlopeAngle() ||
            Physics::Raycast(ahead, Vec3::Down, reach, {character.nearGroundLayerMask}))
            return slope;
        if (logDebugInfo)
            Log::Warning(this, "On Ledge.");
        // With the defaults a 20 degree contact at an edge thus counts as 46, and the slide
        // begins.
        return OverridedSlideStartSlopeAngle();
    }

    void Accelerate(const EnhancedCharacterController& character, float slope)
    {
        const Vec3 downhill = GetSlopeSlideDownDir(character);
        const float steepness = InverseLerp(OverridedSlideStartSlopeAngle(), slideMaxSlopeAngle, slope);
        const float friction =
            Lerp(slideStartSlopeSettings.friction, slideMaxSlopeSettings.friction, steepness);
        // Gravity is negative, hence the minus. With the defaults, 46 degrees give 0.719 * 20 * (1
        // - 0.8) = 2.88 downhill.
        const float acceleration = -std::sin(slope * Radians) * character.gravity * (1 - friction);
        // The projection drops whatever does not run down the present slope, so the slide turns
        // with the ground.
        slopeSlideVelocity =
            Project(slopeSlideVelocity, downhill) + downhill * (acceleration * Time::Delta());
        const float top =
            Lerp(slideStartSlopeSettings.maxSlideSpeed, slideMaxSlopeSettings.maxSlideSpeed, steepness);
        if (slope <= slideMaxSlopeAngle)
            slopeSlideVelocity = ClampLength(slopeSlideVelocity, top);
    }

    bool isSliding = false;
    Vec3 slopeSlideVelocity;
    std::optional<float> startAngleOfGround;

    DESCRIBE(CharacterMotorSlopeSlider, CharacterMotorModule,
        (slideStartSlopeAngle, slideStartSlopeSettings, slideMaxSlopeAngle, slideMaxSlopeSettings,
            slopeSliderOverrides, logDebugInfo),
        ((void(bool))IsSliding))
};

}
