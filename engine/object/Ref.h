// Objects that come and go, and references to them that notice.
#pragma once

#include "engine/base/Errors.h"

#include <cstdint>
#include <functional>
#include <type_traits>

class Node;

// Base of everything that others may keep a reference to.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // One number per object, never used again in a run.
    uint64_t Id() const { return id; }

    static bool IsAlive(uint32_t slot, uint64_t id) { return living[slot] == id; }

protected:
    void Retire();                                       // references read as none from here on

private:
    template <class> friend class Ref;
    friend class Node;
    friend void DestroyNow(Node& node);
    static inline const uint64_t* living = nullptr;      // the ids of the objects in their slots
    uint32_t slot;
    uint64_t id;
};

// A reference that reads as none once its object is gone. Using it then raises MissingReference.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : pointer(object), slot(object ? Base(object)->slot : 0), id(object ? Base(object)->id : 0) {}
    Ref(T& object) : Ref(&object) {}
    template <class U> requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return pointer && Object::IsAlive(slot, id) ? pointer : nullptr; }
    explicit operator bool() const { return Get(); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* object = Get()) return *object;
        throw MissingReference("The object of this reference is gone or was never set.");
    }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }
    uint64_t Id() const { return id; }                                 // also of an object that is gone; 0 for none

private:
    static const Object* Base(const T* object) { return object; }
    T* pointer = nullptr;
    uint32_t slot = 0;
    uint64_t id = 0;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<uint64_t>{}(ref.Id()); }
};
