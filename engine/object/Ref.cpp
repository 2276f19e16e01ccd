/*
 * Gives each object a number and a slot in one shared table, where a Ref looks whether its object
 * still lives.
 */
#include "engine/object/Ref.h"

#include <vector>

namespace {
struct Slots { std::vector<uint64_t> ids; std::vector<uint32_t> free; uint64_t next = 1; };

Slots& All() {                                           // never destroyed: references in statics are asked until the very end
    static Slots& slots = *new Slots;
    return slots;
}
}

Object::Object() : id(All().next++) {
    Slots& slots = All();
    if (slots.free.empty()) {
        slot = uint32_t(slots.ids.size());
        slots.ids.push_back(id);
    } else {
        slot = slots.free.back();
        slots.free.pop_back();
        slots.ids[slot] = id;
    }
    // A push_back may have moved the ids, so the pointer that IsAlive reads is set anew.
    living = slots.ids.data();
}

Object::~Object() { Retire(); }

void Object::Retire() {
    Slots& slots = All();
    // The destructor retires again after an earlier Retire; the slot may have a new owner by then.
    if (slots.ids[slot] != id) return;
    slots.ids[slot] = 0;
    slots.free.push_back(slot);
}
