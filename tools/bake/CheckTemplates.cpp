/*
 * Loads each .tree file below templates and scenes and looks up the names that its components
 * hold: colours, rows of tables, red points and clips of states. The same walk gathers which nodes
 * play which clip file. Once all trees are read, the question is turned round: each node that a
 * clip moves has to exist in a model or below one of those players. ForEachTemplate, which does
 * the loading, serves other checks as well and tells them whether they have seen everything.
 */
#include "engine/animation/ClipTrack.h"
#include "engine/object/Template.h"
#include "engine/render/ModelData.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Files.h"
#include "game/core/RedPointNames.h"
#include "game/core/tables/GameConfigurations.h"
#include "game/screens/growth/AttributePanel.h"
#include "game/ui/AnimHelper.h"
#include "game/ui/RedPoint.h"
#include "game/world/scenery/LandLook.h"
#include "tools/bake/Checks.h"

namespace fs = std::filesystem;

// Who plays the clips of a file, by the file's name.
using Players = std::map<std::string, std::vector<Node*>>;

// Adds only to files that are already keys of `players`, so the caller fills those in first. A
// node may be added twice, which does no harm, as one match is enough later.
static void FindPlayers(Node& root, Players& players) {
    const auto add = [&](const std::string& file, Node& node) {
        if (const auto found = players.find(file); found != players.end()) found->second.push_back(&node);
    };
    root.ForEachBelow([&](Node& node) {
        if (node.Get<AnimHelper>())
            for (Node* above = &node; above; above = above->Parent()) add(above->name, node);    // it looks around itself for their file
        if (const auto* player = node.Get<AnimationPlayer>()) add(player->clips, node);
        if (const auto* animator = node.Get<ParameterAnimator>()) add(animator->clips, node);
    });
}

// Names that the game would pass over: a colour that the model hasn't, a clip of a state, a red point that never counts.
static void CheckNode(const Node& node, const std::string& file, const GameConfigurations& tables, Faults& faults) {
    // Takes either kind of renderer, or null if the node has none.
    const auto checkColours = [&](const auto* renderer) {
        if (!renderer || renderer->colours.empty() || renderer->model.empty()) return;
        for (const std::string& change : renderer->colours) {
            // A change reads name=value, and the name is what stands before the sign. Without one,
            // find returns npos and the whole text is the name.
            const std::string name = change.substr(0, change.find('='));
            faults.Expect(std::ranges::count(ModelData::Find(renderer->model)->colours, name, &ModelColour::name) > 0,
                faults.Place(file, name), renderer->model + " has no colour " + name);
            // The palette is thrown away; it is made to see whether the value can be read. One
            // change at a time, so that the fault is placed at the right one.
            faults.Try([&] { ModelData::Find(renderer->model)->Palette(0, "", {change}); }, faults.Place(file, change));
        }
    };
    checkColours(node.Get<ModelRenderer>());
    checkColours(node.Get<MeshRenderer>());
    // `said` serves twice: as the text to find in the tree file, such as AreaIndex=3, and as the
    // words of the fault.
    const auto expectRow = [&](const auto& rows, auto field, int id, const std::string& setting) {
        const std::string said = fmt::format("{0}={1}", setting, id);
        faults.Expect(FindRow(rows, field, id), faults.Place(file, said), "the tables have no row for " + said);
    };
    if (const auto* const land = node.Get<LandLook>()) expectRow(tables.m_AreaData, &AreaData::Index, land->AreaIndex, "AreaIndex");
    if (const auto* const line = node.Get<AttributeUI>())
        expectRow(tables.m_AttributeTypeData, &AttributeTypeData::ID, line->Attribute, "Attribute");
    if (const auto* const badge = node.Get<RedPoint>(); badge && !badge->InputNodeName.empty()) {
        const std::string& name = badge->InputNodeName;
        faults.Expect(std::ranges::count(RedPointNames::NodeList, name) > 0, faults.Place(file, name), "no red point " + name);
    }
    const auto* const animator = node.Get<ParameterAnimator>();
    // Leaves the whole function, so checks of other components belong above this line.
    if (!animator || animator->clips.empty()) return;
    for (const ParameterAnimator::State& state : animator->states) {
        const std::string clip = animator->clips + "/" + state.clip;
        faults.Expect(bool(Clip::Find(clip)), faults.Place(file, state.clip), "no clip " + clip);
    }
}

// Visits each tree and returns true only if none of them threw, be it while loading or in `visit`.
// Callers that conclude something from a missing name have to stop on false.
bool ForEachTemplate(Faults& faults, const std::function<void(Node& root, const std::string& file)>& visit) {
    const fs::path templates = Files::Root() / "templates";
    int unread = 0;
    for (const char* folder : {"templates", "scenes"})
        for (const auto& file : fs::recursive_directory_iterator(Files::Root() / folder)) {
            if (file.path().extension() != ".tree") continue;
            // Counted up before the Try and down as its last step, so whatever throws in between
            // leaves the count above 0.
            unread++;
            faults.Try([&] {
                // Names are relative to templates, so a scene climbs out of it: scenes/Play.tree
                // becomes ../scenes/Play.
                const std::string name = file.path().lexically_relative(templates).replace_extension().generic_string();
                visit(Template::Load(name)->Prototype(), file.path().lexically_relative(Files::Root()).generic_string());
                unread--;
            });
        }
    return unread == 0;
}

void CheckTemplates(const GameConfigurations& tables, Faults& faults) {
    Players players;
    // The bare index makes an empty entry for each clip file, which FindPlayers relies on.
    for (const std::string& file : Files::List("clips", ".clip")) players[fs::path(file).stem().string()];
    const bool areAllRead = ForEachTemplate(faults, [&](Node& root, const std::string& file) {
        FindPlayers(root, players);
        root.ForEachBelow([&](const Node& node) { CheckNode(node, file, tables, faults); });
    });
    if (!areAllRead) return;                             // the others may have what clips move

    for (const auto& [file, nodes] : players) {
        // Scenery plays the clips of its models, whose parts only come with the land.
        const bool isModel = Files::Exists("models/" + file + ".mesh") || Files::Exists("models/" + file + ".txt");
        const std::vector<ModelNode> parts = isModel ? ModelData::Find(file)->nodes : std::vector<ModelNode>{};
        // A part of the model will do, or a node below any one of the players, by path or at any
        // depth.
        const auto isThere = [&, &nodes = nodes](const std::string& name) {
            return std::ranges::count(parts, name, &ModelNode::name) > 0
                || std::ranges::any_of(nodes, [&](Node* node) { return node->Find(name) || node->FindDeep(name); });
        };
        // A clip file with neither a model nor a player is passed over, as there is nothing to
        // hold its tracks against.
        for (const ClipRef& clip : Clip::AllOf(file))
            for (const ClipTrack& track : clip->tracks)
                if ((isModel || !nodes.empty()) && !isThere(track.node)) {
                    const std::string name = "clips/" + file + ".clip";
                    faults.Add(faults.Place(name, track.node), "nothing that plays " + clip->name + " has a node " + track.node);
                }
    }
}
