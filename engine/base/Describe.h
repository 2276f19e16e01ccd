// A plain struct described once serves everywhere: saves, tables, templates, copies.
//
//     struct SceneBoxInfo : BaseSaveInfo { int Cooling = 0; std::vector<SceneBoxItemInfo> SlotItems; };
//     DESCRIBE(SceneBoxInfo, (BaseSaveInfo), (Cooling, SlotItems))
//     DESCRIBE_ENUM(CurrencyType, Gold, Diamond)
#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#define DESCRIBE(Type, Bases, Fields) BOOST_DESCRIBE_STRUCT(Type, Bases, Fields)
#define DESCRIBE_ENUM(Type, ...) BOOST_DESCRIBE_ENUM(Type, __VA_ARGS__)
#define DESCRIBE_NESTED_ENUM(Type, ...) BOOST_DESCRIBE_NESTED_ENUM(Type, __VA_ARGS__)        // inside the class that has it
// Content writes its values as words: "top-right" for TopRight.
#define DESCRIBE_WORDS(Type, ...) BOOST_DESCRIBE_ENUM(Type, __VA_ARGS__) constexpr bool HasWords(Type) { return true; }
constexpr bool HasWords(...) { return false; }

template <class T>
concept Described = boost::describe::has_describe_members<std::remove_const_t<T>>::value;

template <class T>
concept DescribedEnum = boost::describe::has_describe_enumerators<T>::value;

// Calls `visit(name, field)` for every field, inherited ones first.
template <Described T, class Visitor>
void ForEachField(T& object, Visitor&& visit) {
    using namespace boost::describe;
    using Members = describe_members<std::remove_const_t<T>, mod_any_access | mod_inherited>;
    boost::mp11::mp_for_each<Members>([&](auto member) { visit(std::string_view(member.name), object.*member.pointer); });
}

// The fields as a list for loops at run time: what `about` says of a field's type, once a type, with the field's name and place.
// Compiles far quicker than ForEachField where there are many structs.
template <class About>
struct FieldEntry {
    std::string_view name;
    size_t offset;
    About about;

    template <class T = void> T* In(void* object) const { return reinterpret_cast<T*>(static_cast<std::byte*>(object) + offset); }
    template <class T = void> const T* In(const void* object) const {
        return reinterpret_cast<const T*>(static_cast<const std::byte*>(object) + offset);
    }
};

//     FieldList<ShopInfo, WriteField*>([]<class Field>() { return &WriteAs<Field>; })
template <Described T, class About, class Tell>
std::vector<FieldEntry<About>> FieldList(Tell tell) {
    using namespace boost::describe;
    const T sample;
    const auto placeOf = [&](const auto& field) {
        return size_t(reinterpret_cast<const std::byte*>(&field) - reinterpret_cast<const std::byte*>(&sample));
    };
    const auto entry = [&]<class Field>(const char* name, const Field& field) {
        return FieldEntry<About>{name, placeOf(field), tell.template operator()<Field>()};
    };
    return [&]<template <class...> class List, class... Members>(List<Members...>) {
        return std::vector<FieldEntry<About>>{entry(Members::name, sample.*Members::pointer)...};
    }(describe_members<T, mod_any_access | mod_inherited>());
}

template <DescribedEnum E>
std::string_view EnumName(E value) {
    std::string_view found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto each) { if (each.value == value) found = each.name; });
    return found;
}

template <DescribedEnum E>
std::optional<E> EnumFromName(std::string_view name) {
    std::optional<E> found;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto each) { if (name == each.name) found = each.value; });
    return found;
}

// The values with what content writes for them: their names, or their words.
template <DescribedEnum E>
const std::vector<std::pair<std::string, E>>& EnumWords() {
    static const auto words = [] {
        std::vector<std::pair<std::string, E>> made;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto each) {
            std::string& word = made.emplace_back("", each.value).first;
            for (const char c : std::string_view(each.name)) {
                const bool isCapital = HasWords(E{}) && c >= 'A' && c <= 'Z';
                if (isCapital && !word.empty()) word += '-';
                word += isCapital ? char(c - 'A' + 'a') : c;
            }
        });
        return made;
    }();
    return words;
}
