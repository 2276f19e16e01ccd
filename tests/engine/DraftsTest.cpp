// What the gallery writes for designers can be pasted into the content.
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/resources/DataAsset.h"
#include "engine/ui/Canvas.h"
#include "tools/gallery/DrawLineHelper.h"
#include "tools/gallery/Edit.h"
#include "tools/gallery/SkillDrafts.h"

#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

// Puts a root line above the text, so that skills indented by two spaces become its children. Each
// child is read into the same database, which is how several SkillId lines add up to several
// skills. The text must keep that indent.
static SkillDatabase ReadSkills(const std::string& text) {
    SkillDatabase read;
    for (const TextLine& line : ReadTextTree("Skills\n" + text, "draft").below) ReadAssetField(line, read);
    return read;
}

TEST(Drafts, SkillsReadBackWithTheNextFreeId) {
    // The next id follows the highest one, not the last one or the first gap: 4007 and 12 give
    // 4008.
    const SkillDatabase known = ReadSkills("  SkillId=4007 SkillName=\"a\"\n    Projectile Count=3\n  SkillId=12 SkillName=\"b\"\n");
    // Each command comes with the exact text it must print. A skill that is only listed keeps its
    // id: counts prints 4007, which has a projectile count, and leaves out 12, which has none.
    const std::pair<const char*, const char*> drafts[]{
        {"new", "  SkillId=4008 SkillName=\"新技能4008\" Description=\"\"\n"},
        {"direct", "  SkillId=4008 SkillName=\"标准范围-瞬发测试\" Description=\"释放时立即结算的标准范围技能。\"\n"
                   "    LockReleaseParametersOnCastStart false\n"
                   "    Release ReleaseTriggerNormalized=0\n"
                   "    SkillRange ShapeType=Sector SectorRadius=2.5\n"},
        {"counts", "  SkillId=4007 SkillName=\"a\" Description=\"\"\n"},
    };
    for (const auto& [command, text] : drafts) EXPECT_EQ(SkillDrafts::Run(command, known), text);
    // Without any skills the ids begin at 1001.
    EXPECT_EQ(SkillDrafts::GetNextSkillId({}), 1001);

    // These drafts are not spelled out here. Instead each is read back and printed again, and the
    // two texts must match, so a field that the printer writes but the reader drops shows up as a
    // difference.
    for (const char* command : {"area", "drop", "projectile"}) {
        const std::string text = SkillDrafts::Run(command, known);
        const SkillDatabase read = ReadSkills(text);
        ASSERT_EQ(read.Skills.size(), 1u) << text;
        EXPECT_EQ(read.Skills[0].SkillId, 4008);
        EXPECT_EQ(read.Skills[0].Charge.EndNormalized, 0.5f);
        EXPECT_EQ(SkillDrafts::Text(read.Skills[0]), text);
    }
    // Works on a copy, since the skills a and b must be replaced: there are two skills before and
    // two after, but with new ids.
    SkillDatabase fresh = known;
    SkillDrafts::RebuildDefaultSkills(fresh);
    ASSERT_EQ(fresh.Skills.size(), 2u);
    // Packs both ids into one number, so that one comparison covers them: 1001 * 10000 + 2001.
    EXPECT_EQ(fresh.Skills[0].SkillId * 10000 + fresh.Skills[1].SkillId, 1001'2001);
    // Packed the same way: 5 ticks and a drop count of 3 make 53.
    EXPECT_EQ(fresh.Skills[0].AreaDuration.TickCount * 10 + fresh.Skills[1].Drop.Count, 53);
}

TEST(Drafts, ColumnsAreJoinedWithLines) {
    Node& screen = Canvas::MakeScreen("Screen");
    // The entries of A and B carry this line to be copied, while those of C have none because
    // nothing follows the last column.
    const std::string line = "      Line | centre 0 0, middle 0 0\n"
                             "        End | centre 0 0, middle 0 0\n";
    const std::string columns = "Columns | DrawLineHelper LineIcon=bar_exp\n"
                                "  A\n"
                                "    1 | centre -300 80, middle 0 80\n" + line +
                                "    2 | centre -300 80, middle 200 80\n" + line +
                                "  B\n"
                                "    1 | centre 0 80, middle 0 80\n" + line +
                                "  C\n"
                                "    1 | centre 300 80, middle 0 80\n"
                                "    2 | centre 0 80, middle 400 80\n";
    // The helper sits on the root of the template, and the tree has to hang below a screen before
    // the lines are laid out.
    auto& helper = Instantiate(*Template::Parse(columns, "Columns"), &screen).Need<DrawLineHelper>();
    helper.StartCreat();
    // Each entry is joined with every entry of the next column. Across and down, the numbers are a
    // place and a size, so a line is 8 wide, as long as the distance, and centred halfway. From
    // A/2 at (-300, 200) to B/1 at (0, 0) the middle is (-150, 100) from the start's side, which
    // is (150, -100) seen from A/2, the length is the root of 300² + 200², about 361, and the
    // turn, counted from straight down, is 56.3 degrees.
    EXPECT_EQ(helper.Text(), "A/1/Line/Line1 | centre 150 8, middle 0 300, turn 90.0 | Image picture=bar_exp\n"
                             "A/2/Line/Line1 | centre 150 8, middle -100 361, turn 56.3 | Image picture=bar_exp\n"
                             "B/1/Line/Line1 | centre 150 8, middle 0 300, turn 90.0 | Image picture=bar_exp\n"
                             "B/1/Line/Line2 | centre 0 8, middle 200 400, turn 180.0 | Image picture=bar_exp\n");
    // Cleaning takes away the lines that were made, so the helper has nothing left to print.
    helper.CleanAll();
    EXPECT_EQ(helper.Text(), "");
    Scenes::UnloadAll();
}

TEST(Drafts, BareBonesBecomeATentacle) {
    // The process id keeps runs that share the temporary folder from writing the same file.
    const std::string file = testing::TempDir() + "tentacle" + std::to_string(getpid()) + ".tree";
    std::ofstream(file) << "Arm\n"
                           "  Skin | ModelRenderer model=tentacle\n"
                           "  Rig | at 0 1 0, turn 90 0 0\n"
                           "    a | at 0 0.5 0, turn 0 0 9\n"
                           "    b\n";
    // Skin and Rig get new names, and the rig keeps its place but loses its turn. Each bone gets a
    // numbered parent that takes over the place, while the turn stays on the bone itself: a is
    // split into Bone1 at 0 0.5 0 and a with turn 0 0 9. Bone b has neither, so both of its lines
    // stay bare. Five points are added, of which the first and the last have the value 0.
    EXPECT_EQ(Edit::ChangeTentacl(file), "Arm\n"
                                         "  Model | ModelRenderer model=tentacle\n"
                                         "  Bones | at 0 1 0\n"
                                         "    Bone1 | at 0 0.5 0\n"
                                         "      a | turn 0 0 9\n"
                                         "    Bone2\n"
                                         "      b\n"
                                         "  Points\n"
                                         "    Point1 | RandomMovePoint Value=0\n"
                                         "    Point2 | RandomMovePoint Value=1\n"
                                         "    Point3 | RandomMovePoint Value=1\n"
                                         "    Point4 | RandomMovePoint Value=1\n"
                                         "    Point5 | RandomMovePoint Value=0\n");
    std::remove(file.c_str());
}
