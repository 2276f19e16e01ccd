/*
 * Switches components on and off, ties routines to the time a component runs, and finds component
 * types by name. SetEnabled keeps the wish, and Node::UpdateRunning turns it into isRunning,
 * without which StartRoutine refuses. Types enter the table through Register, which COMPONENT_TYPE
 * reaches during static initialization.
 */
#include "engine/object/Component.h"

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/time/RoutineState.h"

#include <map>

const ComponentType& Component::StaticType() {
    static const ComponentType type{"Component", nullptr, nullptr, {}, 0};
    return type;
}

Component::~Component() = default;

void Component::SetEnabled(bool enabled) {
    isEnabled = enabled;
    if (node && isCreated) Node::UpdateRunning(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!isRunning) {
        const std::string who = node ? node->name : "the component";
        Log::Error("[" + std::string(Type().name) + "] can't start a routine: " + who + " is not active.");
        return {};
    }
    // Set before Start, because the first part of the routine runs in there and may switch the
    // component off: StopRoutines would then pass it over.
    hasRoutines = true;
    return RoutineState::Start(std::move(routine), *this);
}

void Component::StopRoutines() {
    if (hasRoutines) RoutineState::StopAllOf(*this);
    hasRoutines = false;
}

// ---------------------------------------------------------------------------------------------------- types

static std::map<std::string_view, const ComponentType*>& Types() {
    // Local to the function, so that the map exists whichever source file registers its type
    // first.
    static std::map<std::string_view, const ComponentType*> types;
    return types;
}

void ComponentType::Register(const ComponentType& type) { Types()[type.name] = &type; }

const ComponentType* ComponentType::Find(std::string_view name) {
    const auto found = Types().find(name);
    return found == Types().end() ? nullptr : found->second;
}

const Field* ComponentType::FindField(std::string_view field) const {
    // Goes from the derived class to the base, so a derived field hides a base field of the same
    // name.
    for (const ComponentType* type = this; type; type = type->base)
        for (const Field& each : type->fields) if (each.name == field) return &each;
    return nullptr;
}
