// What the engine knows about a class of components: its name, its settings, and which hooks it has.
#pragma once

#include "engine/object/Field.h"

#include <string_view>
#include <type_traits>
#include <vector>

class Component;

enum Hook : unsigned { HookFrame = 1, HookFrameEnd = 2, HookMade = 4 };

struct ComponentType {
    std::string_view name;
    const ComponentType* base;                           // none for Component itself
    Component* (*make)();                                // none for abstract classes
    std::vector<Field> fields;                           // what templates may set, without those of the base
    unsigned hooks;                                      // an idle hook costs nothing

    bool Is(const ComponentType& other) const {
        for (const ComponentType* type = this; type; type = type->base) if (type == &other) return true;
        return false;
    }
    const Field* FindField(std::string_view field) const;

    static const ComponentType* Find(std::string_view name);
    static void Register(const ComponentType& type);
};

struct ComponentRegistration {
    explicit ComponentRegistration(const ComponentType& type) { ComponentType::Register(type); }
};

template <class T>
Component* MakeComponent() { return new T; }

template <class T>
constexpr auto ComponentMaker() {
    if constexpr (std::is_abstract_v<T>) return nullptr;
    else return &MakeComponent<T>;
}

#define EMBER_EXPAND(...) EMBER_EXPAND1(EMBER_EXPAND1(EMBER_EXPAND1(EMBER_EXPAND1(__VA_ARGS__))))
#define EMBER_EXPAND1(...) EMBER_EXPAND2(EMBER_EXPAND2(EMBER_EXPAND2(EMBER_EXPAND2(__VA_ARGS__))))
#define EMBER_EXPAND2(...) EMBER_EXPAND3(EMBER_EXPAND3(EMBER_EXPAND3(EMBER_EXPAND3(__VA_ARGS__))))
#define EMBER_EXPAND3(...) __VA_ARGS__
#define EMBER_AGAIN() EMBER_FIELD
#define EMBER_PARENS ()
#define EMBER_FIELD(name, ...) Field::Of<&Self::name>(#name), __VA_OPT__(EMBER_AGAIN EMBER_PARENS (__VA_ARGS__))

// Stands at the top of every component class: COMPONENT(SceneBoxCarrier, Component, carryPoint, weight)
// names the class, its base, and the fields that a template may set. What follows it is private.
// COMPONENT_TYPE(SceneBoxCarrier) in the class's own source file makes the type from it, once.
#define COMPONENT(Class, BaseClass, ...)                                                                              \
public:                                                                                                               \
    using Self = Class;                                                                                               \
    static const ComponentType& StaticType();                                                                         \
    const ComponentType& Type() const override;                                                                       \
    template <class Self> static ComponentType MakeType() {                                                           \
        return {#Class, &BaseClass::StaticType(), ComponentMaker<Self>(), {__VA_OPT__(EMBER_EXPAND(EMBER_FIELD(__VA_ARGS__)))}, \
                (std::is_same_v<decltype(&Self::OnFrame), void (Component::*)()> ? 0u : HookFrame) |                  \
                    (std::is_same_v<decltype(&Self::OnFrameEnd), void (Component::*)()> ? 0u : HookFrameEnd) |        \
                    (std::is_same_v<decltype(&Self::OnMade), void (Component::*)()> ? 0u : HookMade)};                \
    }                                                                                                                 \
                                                                                                                      \
private:

#define COMPONENT_TYPE(Class)                                                                                         \
    const ComponentType& Class::StaticType() {                                                                        \
        static const ComponentType type = MakeType<Class>();                                                          \
        return type;                                                                                                  \
    }                                                                                                                 \
    const ComponentType& Class::Type() const { return StaticType(); }                                                 \
    static const ComponentRegistration registrationOf##Class(Class::StaticType());
