/*
 * Runs the machine's animators and particles and turns the moments of its clip into pieces on the
 * pile. AnimatorFinish asks diamondArea for a piece, and the area answers a change of its pile by
 * calling SetWorkState, which closes the circle. OnMade has to find the area before Init fills it.
 */
#include "game/world/pickups/DiamondMachine.h"

#include "engine/animation/Animation.h"
#include "engine/render/Particles.h"
#include "game/core/EngineExtension.h"
#include "game/world/pickups/DiamondArea.h"

COMPONENT_TYPE(DiamondMachine)

void DiamondMachine::OnMade() {
    BaseMachine::OnMade();
    diamondArea = GetNode().Get("DiamondArea").Need<DiamondArea>();
    if (Model) for (ParticleSystem* each : Model->GetAllInChildren<ParticleSystem>()) WorkParticles.emplace_back(each);
    FinishEffect = GetNode().Get("CreatPoint/Explosion").Need<ParticleSystem>();
}

void DiamondMachine::Init() {
    BaseMachine::Init();
    diamondArea->Init();
    for (ParameterAnimator* each : Animators()) each->SetBool("IsStart", true);
    SetAnimatorSpeed(1);
}

std::vector<ParameterAnimator*> DiamondMachine::Animators() const { return GetNode().GetAllInChildren<ParameterAnimator>(false); }

void DiamondMachine::SetAnimatorSpeed(float speed) { for (ParameterAnimator* each : Animators()) each->SetFloat("Speed", speed); }

void DiamondMachine::SetWorkState(bool working) {
    // Does nothing when the state stays the same, so the particles aren't started anew with each
    // piece.
    if (std::exchange(IsWork, working) == working) return;
    SetAnimatorSpeed(working ? 1 : 0);
    for (const Ref<ParticleSystem>& each : WorkParticles) if (each) working ? each->Play() : each->Stop();
}

void DiamondMachine::AnimatorFinish() {
    EngineExtension::SetActiveBetter(DiamondCube, false);
    // The area adds the piece within this call, so the 32nd one has already put the machine to
    // rest when the effect plays.
    diamondArea->CreatMeat(false);
    FinishEffect->Play();
}

void DiamondMachine::AnimatorEnd() { EngineExtension::SetActiveBetter(DiamondCube, true); }
