// One kind of callback everywhere. Two are equal when receiver and method are, so a listener is removed by naming it again.
#pragma once

#include "engine/object/Ref.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

template <class... Args>
class Callback {
public:
    using Function = std::function<void(Args...)>;

    Callback() = default;
    Callback(std::nullptr_t) {}
    // For answers that come once. It is equal only to its own copies, and skipped once `owner` is gone.
    Callback(const Object* owner, Function function)
        : receiver(const_cast<Object*>(owner)), owned(owner), call(std::make_shared<Function>(std::move(function))) {}
    // Without an owner: only for functions that keep nothing that may die.
    template <class F> requires std::is_invocable_v<F, Args...>
    Callback(F function) : call(std::make_shared<Function>(std::move(function))) {}

    void operator()(Args... args) const {
        if (!*this) return;
        if (thunk) return thunk(receiver.Get(), args...);
        const std::shared_ptr<Function> kept = call;     // it may drop this callback
        (*kept)(args...);
    }
    // False when empty or when the receiver is gone.
    explicit operator bool() const { return (thunk || call) && (!owned || receiver); }
    bool operator==(const Callback& o) const { return thunk == o.thunk && call == o.call && receiver.Id() == o.receiver.Id(); }

private:
    template <auto Method, class... As, class T> friend Callback<As...> BindAs(T* receiver);
    using Thunk = void (*)(Object*, Args...);
    Ref<Object> receiver;
    bool owned = false;
    Thunk thunk = nullptr;
    std::shared_ptr<Function> call;
};

// The arguments may be fewer than the callback gives: a method without any can listen to everything.
template <auto Method, class... Args, class T>
Callback<Args...> BindAs(T* receiver) {
    Callback<Args...> bound;
    bound.receiver = Ref<Object>(static_cast<Object*>(receiver));
    bound.owned = true;
    bound.thunk = [](Object* object, Args... args) {
        T* self = static_cast<T*>(object);
        if constexpr (std::is_invocable_v<decltype(Method), T*, Args...>) (void)(self->*Method)(std::forward<Args>(args)...);
        else (void)(self->*Method)();
    };
    return bound;
}

// `Bind<&Class::Method>(this)` fits any callback whose arguments the method takes.
template <auto Method, class T>
struct Binding {
    T* receiver;
    template <class... Args>
    operator Callback<Args...>() const { return BindAs<Method, Args...>(receiver); }
};
template <auto Method, class T>
Binding<Method, T> Bind(T* receiver) { return {receiver}; }

void LogListenerError(std::string_view list, const std::exception& error);

// A list of listeners that is safe to change, and whose owner may be destroyed, while it is being called.
// Order of subscription. Nobody is called after being removed; who is added waits for the next time.
template <class... Args>
class Listeners {
public:
    explicit Listeners(std::string_view name = "Listeners") : state(std::make_shared<State>()), name(name) {}

    void Add(Callback<Args...> listener) { state->entries.push_back({std::move(listener), true}); }
    // Removes the first equal one.
    void Remove(const Callback<Args...>& listener) {
        const auto isMeant = [&](const Entry& entry) { return entry.isActive && entry.listener == listener; };
        const auto found = std::find_if(state->entries.begin(), state->entries.end(), isMeant);
        if (found != state->entries.end()) found->isActive = false;
        state->Sweep();
    }
    void Clear() {
        for (Entry& entry : state->entries) entry.isActive = false;
        state->Sweep();
    }
    bool IsEmpty() const {
        for (const Entry& entry : state->entries) if (entry.isActive && entry.listener) return false;
        return true;
    }
    // An error in one is logged and the others still hear.
    void operator()(Args... args) const {
        const std::shared_ptr<State> kept = state;
        const std::string_view list = name;
        const typename State::Calling calling(*kept);
        for (size_t i = 0, count = kept->entries.size(); i < count; i++) {
            if (!kept->entries[i].isActive) continue;
            const Callback<Args...> listener = kept->entries[i].listener;
            try {
                listener(args...);
            } catch (const std::exception& error) {
                LogListenerError(list, error);
            }
        }
    }

private:
    struct Entry { Callback<Args...> listener; bool isActive; };
    struct State {
        std::vector<Entry> entries;
        int depth = 0;
        void Sweep() { if (depth == 0) std::erase_if(entries, [](const Entry& e) { return !e.isActive || !e.listener; }); }
        struct Calling {
            State& state;
            explicit Calling(State& state) : state(state) { state.depth++; }
            ~Calling() {
                state.depth--;
                state.Sweep();
            }
        };
    };
    std::shared_ptr<State> state;
    std::string_view name;
};
