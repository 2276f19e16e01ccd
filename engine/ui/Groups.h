// Rows, columns and grids: they find the places of those children that have a `size` and no other place.
#pragma once

#include "engine/object/Component.h"
#include "engine/ui/Text.h"

class LayoutGroup : public Component {
    COMPONENT(LayoutGroup, Component, gap, pad, align, wide)
public:
    Sides gap, pad;                                      // between the children: across, down
    Align align = Align::Middle;                         // for every line by itself
    int wide = 0;                                        // so many share a line in a wide window; 0: as many as elsewhere
    virtual int PerLine() const = 0;
    void OnSettings() override;
};

namespace Groups {
class Row : public LayoutGroup {
    COMPONENT(Row, LayoutGroup)
public:
    int PerLine() const override { return 1 << 20; }
};

class Column : public LayoutGroup {
    COMPONENT(Column, LayoutGroup)
public:
    int PerLine() const override { return 1; }
};

class Grid : public LayoutGroup {
    COMPONENT(Grid, LayoutGroup, columns)
public:
    int columns = 1;
    int PerLine() const override { return columns > 0 ? columns : 1; }
};
}
