// Collects what is wrong with the tables, so that all of it is told at once.
#pragma once

#include "engine/base/Errors.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/core/tables/TableList.h"

#include <string>
#include <vector>

class Faults {
public:
    void Add(std::string_view table, const std::string& row, const std::string& rule) {
        list.push_back("tables/" + std::string(table) + ".tsv, row " + row + ": " + rule);
    }
    // Rules that the game has itself, when it loads. It stops at the first.
    template <class Check> void AddFirst(std::string_view table, Check&& check) {
        try {
            check();
        } catch (const InvalidOperation& error) {
            Add(table, "-", error.what());
        }
    }
    const std::vector<std::string>& List() const { return list; }

private:
    std::vector<std::string> list;
};

// Speaks about the rows of one table.
template <class Row>
class TableFaults {
public:
    TableFaults(Faults& faults, std::string_view table, const std::vector<Row>& rows) : faults(faults), table(table), rows(rows) {}

    void Expect(bool isFine, const std::string& rule) const { if (!isFine) faults.Add(table, "-", rule); }
    void Expect(const Row& row, bool isFine, const std::string& rule) const { if (!isFine) faults.Add(table, TableByName(table).RowName(&row), rule); }
    template <class Rule> void Each(const std::string& rule, Rule isFine) const { for (const Row& row : rows) Expect(row, isFine(row), rule); }
    template <class Field> void Unique(Field Row::*field) const {
        for (size_t i = 0; i < rows.size(); i++)
            for (size_t k = 0; k < i; k++) if (rows[i].*field == rows[k].*field) { Expect(rows[i], false, "its id is there twice"); break; }
    }
    // The field counts from `first` on, without gaps.
    void Counts(int Row::*field, int first) const {
        for (size_t i = 0; i < rows.size(); i++) Expect(rows[i], rows[i].*field == first + int(i), "numbers count from " + std::to_string(first) + " on, in order");
    }

private:
    Faults& faults;
    std::string_view table;
    const std::vector<Row>& rows;
};
