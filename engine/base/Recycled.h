// Memory for what comes and goes in every fight: a freed block waits for the next of its kind. For the main thread alone.
//
//     std::allocate_shared<PropertyTween>(Recycled<PropertyTween>(), node, seconds);
#pragma once

#include <memory>
#include <vector>

template <class T>
class Recycled {
public:
    using value_type = T;
    Recycled() = default;
    template <class U> Recycled(const Recycled<U>&) {}

    T* allocate(size_t count) {
        if (count != 1 || Free().empty()) return std::allocator<T>().allocate(count);
        T* const block = Free().back();
        Free().pop_back();
        return block;
    }
    void deallocate(T* block, size_t count) {
        if (count == 1) Free().push_back(block);
        else std::allocator<T>().deallocate(block, count);
    }
    template <class U> bool operator==(const Recycled<U>&) const { return true; }

private:
    static std::vector<T*>& Free() {                     // never destroyed: something may still end after the program did
        static auto& free = *new std::vector<T*>;
        return free;
    }
};
