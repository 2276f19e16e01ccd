// Speaks about the rows of one table.
#pragma once

#include "game/core/tables/GameConfigurations.h"
#include "tools/bake/Faults.h"

#include <functional>

// Rules that the game keeps itself: its error names the row. One that doesn't is about a whole table: about `table`, unless it says.
void TryTables(Faults& faults, const GameConfigurations& tables, const std::string& table, const std::function<void()>& check);
void AddRowError(Faults& faults, const GameConfigurations& tables, const RowError& error);

template <class Row>
class TableFaults {
public:
    TableFaults(Faults& faults, std::string_view table, const std::vector<Row>& rows) : faults(faults), table(table), rows(rows) {}

    void Expect(bool isFine, const std::string& rule) const { faults.Expect(isFine, "tables/" + std::string(table) + ".tsv:1", rule); }
    void Expect(const Row& row, bool isFine, const std::string& rule) const {
        if (!isFine) faults.Add(faults.PlaceOfRow(table, size_t(&row - rows.data())), rule);
    }
    template <class Rule> void Each(const std::string& rule, Rule isFine) const {
        for (const Row& row : rows) Expect(row, isFine(row), rule);
    }
    template <class... Fields> void Unique(const std::string& rule, Fields Row::*... fields) const {
        for (size_t i = 0; i < rows.size(); i++) {
            const auto isSame = [&](const Row& before) { return ((before.*fields == rows[i].*fields) && ...); };
            Expect(rows[i], std::none_of(rows.begin(), rows.begin() + std::ptrdiff_t(i), isSame), rule);
        }
    }
    template <class Field> void Unique(Field Row::*field) const { Unique("its id is there twice", field); }
    // The field counts from `first` on, without gaps. A row in the wrong place moves all others, so only that one is named.
    void Counts(int Row::*field, int first) const {
        for (size_t i = 0; i < rows.size(); i++)
            if (rows[i].*field != first + int(i))
                return Expect(rows[i], false, "numbers count from " + std::to_string(first) + " on, in order: a new row goes to the end");
    }

private:
    Faults& faults;
    std::string_view table;
    const std::vector<Row>& rows;
};
