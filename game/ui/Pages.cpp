/*
 * Keeps tabs and pages in step: a tapped tab leads through OnTab to Show, which asks the gate,
 * sets all tabs and then switches the pages.
 */
#include "game/ui/Pages.h"

#include "game/core/EngineExtension.h"

void Pages::Add(Toggle& tab, Node& page, std::function<bool()> gate) {
    pages.push_back({tab, page, std::move(gate)});
    tab.onChange.Add(Bind<&Pages::OnTab>(this));
}

void Pages::OnTab(bool isOn) {
    if (!isOn) return;                                   // the tab that took its place tells as well
    for (size_t i = 0; i < pages.size(); i++)
        if (pages[i].tab && pages[i].tab->IsOn()) return Show(int(i));
}

void Pages::Show(int index) {
    const auto& gate = pages.at(size_t(index)).gate;
    if (gate && !gate()) index = 0;
    // Done even when the page stays the same, because a refused tab has to jump back. Without
    // notice, or OnTab would call Show again.
    for (size_t i = 0; i < pages.size(); i++) pages[i].tab->SetOnWithoutNotice(int(i) == index);
    if (index == current) return;
    current = index;
    for (size_t i = 0; i < pages.size(); i++) EngineExtension::SetActiveBetter(pages[i].node, int(i) == index);
    onShown(index);
}
