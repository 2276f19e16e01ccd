// All tables alike, for whoever reads, writes or checks them without knowing their rows.
#pragma once

#include "engine/base/Describe.h"

#include <string>

class DataRow;
struct GameConfigurations;

enum class CellKind { Int, Long, Float, Bool, Text, Enum, Ints, Floats };

struct CellType {
    CellKind kind;
    int (*pullEnum)(DataRow& cells) = nullptr;           // for an Enum, which is an int by its place
    std::string_view (*enumName)(int value) = nullptr;
};
using Column = FieldEntry<CellType>;

struct RowsAccess {
    std::vector<Column> columns;
    size_t (*count)(const void* rows);
    const void* (*at)(const void* rows, size_t index);
    void* (*add)(void* rows);
};

class TableInfo {
public:
    explicit TableInfo(FieldEntry<RowsAccess> rows) : rows(std::move(rows)) {}

    std::string_view Name() const { return rows.name.substr(2); }            // m_AreaData
    const std::vector<Column>& Columns() const { return rows.about.columns; }
    size_t Count(const GameConfigurations& tables) const { return rows.about.count(rows.In(&tables)); }
    const void* Row(const GameConfigurations& tables, size_t index) const { return rows.about.at(rows.In(&tables), index); }
    void* AddRow(GameConfigurations& tables) const { return rows.about.add(rows.In(&tables)); }
    // The word by which a row is found: its first cell.
    std::string RowName(const void* row) const;

private:
    FieldEntry<RowsAccess> rows;
};

const std::vector<TableInfo>& AllTables();               // in the order of their numbers in the file
const TableInfo& TableByName(std::string_view name);
