/*
 * Writes one visibility value as a property override into the renderers it has found, and switches
 * them off at 0 so that nothing is drawn. Find has to fill the list before Set or To has anything
 * to act on.
 */
#include "game/world/scenery/BuildingFade.h"

#include "engine/render/Renderer.h"

static PropertyId Fade() {
    static const PropertyId id = Property("_BuildingFade");
    return id;
}

bool BuildingFade::Find(Node* target) {
    // A second call keeps the first list. Searching again could note renderers as off that Show
    // has only hidden for now.
    if (!renderers.empty() || !target) return !renderers.empty();
    for (Renderer* each : target->GetAllInChildren<Renderer>()) {
        renderers.emplace_back(each);
        wasEnabled.push_back(each->IsEnabled());
    }
    return !renderers.empty();
}

void BuildingFade::Show(bool isShown) {
    for (size_t i = 0; i < renderers.size(); i++) if (renderers[i]) renderers[i]->SetEnabled(isShown && wasEnabled[i]);
}

void BuildingFade::Set(float fade) {
    tween.Stop();
    value = fade;
    for (const Ref<Renderer>& each : renderers) if (each) each->SetOverride(Fade(), fade);
    Show(fade > 0);
}

void BuildingFade::To(float fade, float secondsForAll) {
    // With 0.3 seconds for the whole way, going from 1 to 0.3 takes 0.21. With no way to go, Set
    // ends a running tween and applies the value.
    const float seconds = secondsForAll * std::abs(fade - value);
    if (seconds <= 0) return Set(fade);
    tween.Stop();
    // They have to be on before the tween starts, or a fade up from 0 would stay unseen until its
    // end.
    Show(true);
    tween = Tweens::Value(value, fade, seconds, [this](float now) {
        value = now;
        for (const Ref<Renderer>& each : renderers) if (each) each->SetOverride(Fade(), now);
    }, this).SetEase(Ease::Linear).OnComplete({this, [this, fade] {
        value = fade;
        Show(fade > 0);
    }});
}
