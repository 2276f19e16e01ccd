// Somebody whose model is moved by parameters: SetIntAnimator("State", 1).
#pragma once

#include "engine/animation/Animation.h"

class BaseCharacter : public Component {
    COMPONENT(BaseCharacter, Component)
public:
    Vec3 Pos() const { return GetNode().Position(); }
    // These methods use animator without a check, so OnCreate must have run and found one.
    void SetIntAnimator(std::string_view name, int value) { animator->SetInt(name, value); }
    void SetFloatAnimator(std::string_view name, float value) { animator->SetFloat(name, value); }
    void SetBoolAnimator(std::string_view name, bool value) { animator->SetBool(name, value); }
    bool GetBoolAnimator(std::string_view name) const { return animator->GetBool(name); }
    void SetTriggerAnimator(std::string_view name) { animator->SetTrigger(name); }

    // AnimationEventHandler calls this with the event's text. The default ignores it.
    virtual void CustomAnimationEvent(std::string_view) {}                   // a clip's "event TIME CustomAnimationEvent KEY"
    void OnCreate() override;

protected:
    // Filled by OnCreate, and empty if no child has one. An override of OnCreate must call this
    // class's version to get it.
    Ref<ParameterAnimator> animator;
};
