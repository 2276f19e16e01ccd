// A plain struct described once serves everywhere: saves, tables, templates, copies.
//
//     struct SceneBoxInfo : BaseSaveInfo { int Cooling = 0; std::vector<SceneBoxItemInfo> SlotItems; };
//     DESCRIBE(SceneBoxInfo, (BaseSaveInfo), (Cooling, SlotItems))
//     DESCRIBE_ENUM(CurrencyType, Gold, Diamond)
#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>

#include <optional>
#include <string_view>

#define DESCRIBE(Type, Bases, Fields) BOOST_DESCRIBE_STRUCT(Type, Bases, Fields)
#define DESCRIBE_ENUM(Type, ...) BOOST_DESCRIBE_ENUM(Type, __VA_ARGS__)
#define DESCRIBE_NESTED_ENUM(Type, ...) BOOST_DESCRIBE_NESTED_ENUM(Type, __VA_ARGS__)        // inside the class that has it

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
