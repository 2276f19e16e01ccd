/*
 * Follows counts through RedPointTree: from a task up to the root, past a closed branch, and back
 * down when a node is deleted. The screen notes each call with its count, and Take empties the
 * notes, so an expectation sees just the calls since the one before. The tree is a single shared
 * instance.
 */
#include "game/core/RedPointTree.h"

#include "game/core/RedPointNames.h"

#include <gtest/gtest.h>

namespace {
struct Screen : Object {
    std::string heard;
    void OnTask(int count) { heard += "task" + std::to_string(count) + " "; }
    void OnTasks(int count) { heard += "tasks" + std::to_string(count) + " "; }
    void OnRoot(int count) { heard += "root" + std::to_string(count) + " "; }
    std::string Take() { return std::exchange(heard, {}); }
};
}

TEST(RedPointTree, SumsRiseAndAClosedBranchWaits) {
    RedPointTree& tree = RedPointTree::Inst();
    const std::string task = RedPointNames::Task(5), other = RedPointNames::Task(6);
    Screen screen;
    // Added twice, yet told once below.
    for (int i = 0; i < 2; i++) tree.AddCallBack(task, Bind<&Screen::OnTask>(&screen));
    tree.AddCallBack(RedPointNames::MainTask, Bind<&Screen::OnTasks>(&screen));
    tree.AddCallBack(RedPointNames::Root, Bind<&Screen::OnRoot>(&screen));

    tree.SetRedPointCnt(task, true);
    EXPECT_EQ(screen.Take(), "task1 tasks1 root1 ");
    tree.SetRedPointCnt(task, true);
    EXPECT_EQ(screen.Take(), "");
    tree.SetRedPointCnt(other, 1);
    EXPECT_EQ(screen.Take(), "tasks2 root2 ");

    bool isOpen = false;
    tree.SetOpenCondition(RedPointNames::MainTask, [&] { return isOpen; });
    // The condition is asked as soon as it is set, and a closed branch counts as 0 towards the
    // root.
    EXPECT_EQ(screen.Take(), "tasks0 root0 ");
    // Counts stop at 0: the sum after opening is 1 + 0, not 1 - 3.
    tree.SetRedPointCnt(other, -3);
    EXPECT_EQ(screen.Take(), "");
    EXPECT_EQ(tree.GetRedPointCnt(task), 1);
    isOpen = true;
    tree.RefreshOpenConditions();
    EXPECT_EQ(screen.Take(), "tasks1 root1 ");

    tree.DeleteNode(task);
    EXPECT_EQ(screen.Take(), "task0 tasks0 root0 ");
    EXPECT_EQ(tree.GetRedPointCnt("Root|Nowhere"), 0);
    // The condition refers to the local isOpen, so it has to leave the shared tree before this
    // function ends.
    tree.SetOpenCondition(RedPointNames::MainTask, {});
}
