/*
 * Takes one list through growing, shrinking and empty row counts and reads back the names of its
 * active children.
 */
#include "engine/Frame.h"
#include "game/core/EngineExtension.h"

#include <gtest/gtest.h>

TEST(CloneRows, AsManyAsThereAreToShow) {
    Node& list = Node::Create("List");
    Node::Create("Title", &list);
    Node& first = Node::Create("Row", &list);
    Node::Create("Footer", &list);
    first.SetActive(false);                              // as templates often stand there
    // The steps share one list, so going from 3 to 1 must drop or hide old rows, and 4 after 0
    // must start again from the inactive template. Title and Footer show that the copies stay in
    // the template's place.
    const std::pair<int, const char*> steps[]{
        {3, "Title Row Row Row Footer "}, {1, "Title Row Footer "}, {0, "Title Footer "}, {4, "Title Row Row Row Row Footer "}};
    for (const auto& [count, expected] : steps) {
        EXPECT_EQ(EngineExtension::CloneRows(first, count).size(), size_t(count));
        std::string shown;
        for (int i = 0; i < list.ChildCount(); i++) if (list.Child(i).IsActiveSelf()) shown += list.Child(i).name + " ";
        EXPECT_EQ(shown, expected);
    }
    Frame::Quit();
}
