/*
 * Describes the tables in GameConfigurations so that other code can count, fetch, add and read
 * rows through void pointers. The row types are known only while the templates run: they make a
 * set of access functions for each table and a kind of cell for each column. The list is built
 * once and then shared by all callers.
 */
#include "game/core/tables/TableList.h"

#include "game/core/tables/DataTable.h"
#include "game/core/tables/GameConfigurations.h"

namespace {
template <class T>
constexpr CellType TypeOf() {
    if constexpr (std::is_same_v<T, int>) return {CellKind::Int};
    else if constexpr (std::is_same_v<T, int64_t>) return {CellKind::Long};
    else if constexpr (std::is_same_v<T, float>) return {CellKind::Float};
    else if constexpr (std::is_same_v<T, bool>) return {CellKind::Bool};
    else if constexpr (std::is_same_v<T, std::string>) return {CellKind::Text};
    else if constexpr (std::is_same_v<T, std::vector<int>>) return {CellKind::Ints};
    else if constexpr (std::is_same_v<T, std::vector<float>>) return {CellKind::Floats};
    else {
        // What is left must be an enum as wide as an int, since its cells are read and written
        // through an int pointer.
        static_assert(std::is_same_v<std::underlying_type_t<T>, int>);
        return {CellKind::Enum, [](DataRow& cells) { return int(cells.Pull<T>()); }, [](int value) { return EnumName(T(value)); }};
    }
}

// Each function casts back to the Rows it was made for, so it may only be given that member of
// GameConfigurations.
template <class Rows>
RowsAccess AccessTo() {
    return {FieldList<typename Rows::value_type, CellType>([]<class Cell>() { return TypeOf<Cell>(); }),
        [](const void* rows) { return static_cast<const Rows*>(rows)->size(); },
        [](const void* rows, size_t index) -> const void* { return &static_cast<const Rows*>(rows)->at(index); },
        [](void* rows) -> void* { return &static_cast<Rows*>(rows)->emplace_back(); }};
}
}

const std::vector<TableInfo>& AllTables() {
    static const std::vector<TableInfo> tables = [] {
        std::vector<TableInfo> list;
        for (auto& rows : FieldList<GameConfigurations, RowsAccess>([]<class Rows>() { return AccessTo<Rows>(); }))
            list.emplace_back(std::move(rows));
        return list;
    }();
    return tables;
}

const TableInfo& TableByName(std::string_view name) {
    const auto found = std::ranges::find(AllTables(), name, &TableInfo::Name);
    if (found == AllTables().end()) throw MissingReference("There is no table " + std::string(name));
    return *found;
}

std::string TableInfo::RowName(const void* row) const {
    // The first cell has to be a text, an int or an enum; other kinds would be read wrongly as an
    // int.
    const Column& first = Columns().front();
    if (first.about.kind == CellKind::Text) return *first.In<std::string>(row);
    const int number = *first.In<int>(row);
    return first.about.enumName ? std::string(first.about.enumName(number)) : std::to_string(number);
}
