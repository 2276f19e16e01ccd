// One setting of a component: read from a template's text, copied when a node is copied.
#pragma once

#include "engine/object/Value.h"

#include <string_view>

class Component;

struct Field {
    std::string_view name;
    void (*read)(Component& component, const Value& value, TemplateScope& scope);
    void (*copy)(Component& to, const Component& from, const CopyMap& copies);

    template <auto Member>
    static Field Of(std::string_view name) { return MakeField(name, MemberTag<Member>{}, Member); }

private:
    // Carries the member pointer as a type. MakeField can then deduce Class and T from its last
    // argument, while the lambdas use Member as a constant, capture nothing and so convert to
    // plain function pointers.
    template <auto> struct MemberTag {};
    template <auto Member, class Class, class T>
    static Field MakeField(std::string_view name, MemberTag<Member>, T Class::*) {
        return {name,
                [](Component& component, const Value& value, TemplateScope& scope) {
                    // The cast is unchecked: the component must be a Class or derive from it.
                    ReadValue(value, static_cast<Class&>(component).*Member, scope);
                },
                [](Component& to, const Component& from, const CopyMap& copies) {
                    T& field = static_cast<Class&>(to).*Member;
                    field = static_cast<const Class&>(from).*Member;
                    // Comes after the assignment, as it works on the value just taken from the
                    // source.
                    PointIntoCopy(field, copies);
                }};
    }
};
