// The game's own news. Models tell after they have changed; screens, tasks and other models listen.
//
//     EvtDispatcher::AddListener(Events::OnKillEnemy, Bind<&EnemyCollectionModel::OnKillEnemy>(this));
//     void EnemyCollectionModel::OnKillEnemy(const EvtArgs& args) { const int foe = args.Get<int>(0); ... }
//     EvtDispatcher::Trigger(Events::OnKillEnemy, foe);
//
// Whoever listens newest hears first. A listener that is gone is never called; nobody has to say goodbye.
#pragma once

#include "engine/object/Callback.h"
#include "game/core/Events.h"

#include <array>
#include <cstring>
#include <typeinfo>

// What an event brings along, each of exactly the type that was given: a float is no double, an enumeration no int.
class EvtArgs {
public:
    EvtArgs() = default;
    template <class... Ts> requires(sizeof...(Ts) > 0 && ((std::is_trivially_copyable_v<Ts> && !std::is_same_v<Ts, EvtArgs>) && ...))
    explicit EvtArgs(Ts... values) : count(sizeof...(Ts)) {
        static_assert(sizeof...(Ts) <= 3 && ((sizeof(Ts) <= sizeof(Slot::bytes)) && ...));
        int i = 0;
        (Set(slots[i++], values), ...);
    }

    int Count() const { return count; }
    template <class T> bool Is(int index) const { return index < count && *slots[index].type == typeid(T); }
    // Raises an error when there is no such argument or it is of another type.
    template <class T> T Get(int index) const {
        if (!Is<T>(index)) RaiseWrong(index, typeid(T));
        T value;
        std::memcpy(&value, slots[index].bytes, sizeof(T));
        return value;
    }
    template <class T> T Get(int index, T otherwise) const { return Is<T>(index) ? Get<T>(index) : otherwise; }

private:
    struct Slot { const std::type_info* type; alignas(8) std::byte bytes[8]; };
    template <class T> static void Set(Slot& slot, T value) {
        slot.type = &typeid(T);
        std::memcpy(slot.bytes, &value, sizeof(T));
    }
    [[noreturn]] void RaiseWrong(int index, const std::type_info& wanted) const;
    std::array<Slot, 3> slots;
    int count = 0;
};

class EvtDispatcher {
public:
    using Listener = Callback<const EvtArgs&>;

    // Adding twice means being called twice.
    static void AddListener(Events evt, Listener listener);
    static void RemoveListener(Events evt, const Listener& listener);        // every equal one
    static void RemoveListener(Events evt);
    static void RemoveAllListener();
    static bool HasEvent(Events evt);                                        // somebody has listened, if only in the past

    // Everyone has heard when this returns. Who starts to listen meanwhile waits for the next time.
    static void Trigger(Events evt, const EvtArgs& args);
    template <class... Ts> requires(!std::is_same_v<Ts, EvtArgs> && ...)
    static void Trigger(Events evt, Ts... values) { Trigger(evt, EvtArgs(values...)); }
};
