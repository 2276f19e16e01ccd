/*
 * Breaks an object into its children: Explosion frees the whole, pushes the pieces apart and
 * starts Vanish, which destroys everything after the pieces have shrunk.
 */
#include "game/core/effects/Fragment.h"

#include "engine/physics/Physics.h"
#include "engine/time/Tween.h"
#include "game/core/effects/Pool_Effect.h"

COMPONENT_TYPE(Fragment)

void Fragment::Explosion() {
    constexpr float Force = 200, Radius = 5, Rest = 2.5f, ShrinkTime = 0.5f;
    Node& whole = GetNode();
    // Detached first, so that the pieces no longer depend on the former parent's state or life.
    whole.SetParent(nullptr);
    whole.SetActive(true);
    if (Node* const dust = Pool_Effect::GetResources("018_crash02", 1)) dust->SetPosition(whole.Position() + Vec3::Up());
    for (int i = 0; i < whole.ChildCount(); i++) {
        Node& piece = whole.Child(i);
        piece.SetLayer(Layers::Find("Fragment"));
        piece.GetOrAdd<RigidBody>().AddExplosion(Force, whole.Position(), Radius);
        // Rest and ShrinkTime add up to the 3 seconds of Vanish; change them together, or the
        // pieces disappear before they have shrunk.
        Tweens::Scale(piece, 0.01f, ShrinkTime).SetDelay(Rest).SetEase(Ease::Linear);
    }
    StartRoutine(Vanish());
}

Routine Fragment::Vanish() {
    co_await Seconds(3);
    Destroy(GetNode());
}
