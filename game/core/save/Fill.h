// Lays a saved record over the defaults of this version. Include it in source files only.
#pragma once

#include "engine/storage/RecordJson.h"
#include "game/core/save/BaseSaveInfo.h"

// Turns parsed JSON into a record. Fill first gives the record its new-game values, then hands
// each described member, inherited ones included, to FillField, which comes back to Fill for
// nested records and lists of them.
template <class T>
concept SaveRecord = std::is_base_of_v<BaseSaveInfo, T>;

template <class T> struct IsRecordList : std::false_type {};
template <SaveRecord T> struct IsRecordList<std::vector<T>> : std::true_type {};

template <SaveRecord T> void Fill(T& record, const Json& saved);

template <class T>
void FillField(T& field, const T& made, const Json* saved) {
    // SignDay of GameInfo is 0 from the constructor and -1 from InitDefault: a missing key gives
    // 0, a null leaves -1.
    if (!saved || saved->is_null()) {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) if (!saved) field = made;
        return;
    }
    if constexpr (SaveRecord<T>) Fill(field, *saved);
    else if constexpr (IsRecordList<T>::value) {
        if (!saved->is_array()) FailJson("a list");
        // Only grows: with 5 default entries and 3 saved ones, the last two stay as they are.
        if (field.size() < saved->size()) field.resize(saved->size());
        for (size_t i = 0; i < saved->size(); i++) Fill(field[i], (*saved)[i]);
    } else if (!saved->is_array() || !saved->empty()) ReadJson(*saved, field);
}

template <SaveRecord T>
void Fill(T& record, const Json& saved) {
    // An InitDefault inherited from another record has that record's member type, so it fails
    // here.
    static_assert(std::is_same_v<decltype(&T::InitDefault), void (T::*)()>, "each record says what a new game starts with");
    using namespace boost::describe;
    record.InitDefault();
    if (saved.is_null()) return;
    if (!saved.is_object()) FailJson("a record");
    const T made;
    boost::mp11::mp_for_each<describe_members<T, mod_any_access | mod_inherited>>([&](auto member) {
        const auto found = saved.find(member.name);
        InJsonField(member.name, [&] { FillField(record.*member.pointer, made.*member.pointer, found == saved.end() ? nullptr : &*found); });
    });
}
