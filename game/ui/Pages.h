// Tabs and the pages behind them: one shows at a time.
//
//     pages.Add(At<Toggle>("Root/Tabs/Equip"), At<EquipRoot>("Root/EquipRoot").GetNode());
//     pages.Add(At<Toggle>("Root/Tabs/Merge"), merge.GetNode(), [this] { return FeatureEntry::TryEnter(GetNode(), FeatureId::Merge); });
//     pages.Show(0);
#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Node.h"
#include "engine/ui/Controls.h"

class Pages : public Object {
public:
    // A gate that refuses says why, and leads to the first page.
    void Add(Toggle& tab, Node& page, std::function<bool()> gate = {});
    void Show(int index);                                // as if its tab was tapped
    int Current() const { return current; }              // -1 before the first
    Listeners<int> onShown{"Pages"};                     // a page that wasn't shown before has come

private:
    struct Page {
        Ref<Toggle> tab;
        Ref<Node> node;
        std::function<bool()> gate;
    };
    void OnTab(bool isOn);
    std::vector<Page> pages;
    int current = -1;
};
