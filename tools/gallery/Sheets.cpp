/*
 * Draws sheets of pictures of the game's models, effects, attacks and lands, one PNG for each.
 * All() pairs the name of a sheet with the function that builds its scene, and Sheets::Draw calls
 * those whose names fit. Most scenes are laid out on a Shelf, which places things in rows and then
 * sizes the camera to fit. Each ends in Save, which alone lets time pass, so whatever a scene
 * prepares for later happens there and must live until then. Scene and renderer are closed after
 * each sheet, so that the next begins with nothing.
 */
#include "tools/gallery/Sheets.h"

#include "engine/Frame.h"
#include "engine/animation/Animation.h"
#include "engine/base/Errors.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/GroundPaint.h"
#include "engine/render/ModelData.h"
#include "engine/render/Render.h"
#include "engine/render/Renderer.h"
#include "engine/resources/DataAsset.h"
#include "engine/resources/Files.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphics.h"
#include "game/actors/PlayerWeaponAnimSet.h"
#include "game/actors/WeaponShowSet.h"
#include "game/combat/CombatActionShowPlayback.h"
#include "game/core/effects/ParticleDestroySelf.h"
#include "game/enemies/EnemyAnimSet.h"

#include <numbers>
#include <sstream>

namespace {

constexpr float pixelsPerMetre = 171;                    // where the hero stands, on a screen 2340 high
constexpr float step = 1.f / 90;
constexpr float stripTime = 2.2f;                        // all columns of a strip have begun by then
const char* const lands[] = {"plains", "dunes", "mire", "frost", "ash", "hell"};

// Does something once, after a while.
class Later : public Component {
    COMPONENT(Later, Component)
public:
    float delay = 0;
    std::function<void(Node&)> begin;
    void OnFrame() override {
        delay -= Time::Delta();
        // Half a step of tolerance picks the nearest frame in spite of rounding: a delay of 9
        // steps is used up in the 9th frame even if a tiny rest remains. The function is taken out
        // before it is called, so it can't run again.
        if (delay < step / 2 && begin) std::exchange(begin, nullptr)(GetNode());
    }
};
COMPONENT_TYPE(Later)

// Models in rows on the ground, each as far from the next as it needs; a camera sees all of them at the game's angle.
class Shelf {
public:
    // The default width is so large that rows end practically only where NextRow is called.
    explicit Shelf(std::string area, float width = 1000) : area(std::move(area)), width(width) {}

    // Puts a model on the shelf by the bounds of its data. A turn of 180 faces the camera, which
    // stands on the side of negative z, and least is the smallest room in metres that the model
    // gets.
    Node& Put(const std::string& model, float turn = 180, float least = 0) {
        const auto data = ModelData::Find(model);
        if (!data) throw MissingReference("There is no model " + model + ".");
        // The last digit of a weapon's name is its grade, counted from 1 there and from 0 here:
        // weapon_105 has grade 4. Other models get -1.
        const int grade = model.starts_with("weapon_") ? model.back() - '1' : -1;
        Node& node = Node::Create(model);
        node.Add<ModelRenderer>().SetModel(model, grade);
        Place(node, data->Bounds(grade), turn, least);
        return node;
    }
    void Place(Node& node, const Box3& box, float turn, float least = 0) {
        const float depth = std::max(box.high.z, -box.low.z);
        // Once a model is turned away from 180, its depth reaches sideways too, so part of it
        // counts as width.
        const float across = std::max({box.high.x, -box.low.x, turn == 180 ? 0 : depth * 0.8f});
        // A model reaching 0.5 to both sides gets 1.4 metres, of which 0.4 keep it apart from its
        // neighbours.
        const float room = std::max(least, across * 2 + 0.4f);
        if (x > 0 && x + room > width) NextRow();
        // What reaches below the ground is lifted by that much. z stays 0 for now, since the place
        // of the row depends on its largest model, known only in NextRow.
        node.SetPose({x + room / 2, std::max(0.f, -box.low.y), 0}, Quat::FromDegrees({0, turn, 0}));
        x += room;
        // Seen at 45 degrees, something 2 metres high covers the ground up to 2 metres behind it,
        // so height counts like depth. Subtracting the lower edge adds what the model was lifted
        // by.
        above = std::max(above, depth + box.high.y - std::min(0.f, box.low.y));
        below = std::max(below, depth + 0.35f);
        row.push_back(&node);
    }
    // Ends the row and moves its models to their final z. With 3 metres above and 1 below, the
    // first row stands at z = -3 and the next one starts counting from -4. Without models it does
    // nothing, so calling it twice leaves no gap.
    void NextRow() {
        if (row.empty()) return;
        z -= above;
        for (const Ref<Node>& each : row) each->SetPosition(each->Position() + Vec3{0, 0, z});
        z -= below;
        widest = std::max(widest, x);
        x = above = below = 0;
        row.clear();
    }
    // Puts up ground and camera. Returns the size of the picture.
    std::pair<int, int> Finish() {
        NextRow();
        // Ground seen at 45 degrees looks shorter by half the root of 2: 10 metres of rows and the
        // margin of 0.6 give a height of about 7.5. The distance doesn't change the size, since
        // the camera is orthographic.
        const float height = (-z + 0.6f) * std::numbers::sqrt2_v<float> / 2, distance = 60;
        const Vec3 middle{widest / 2, 0, z / 2};
        GroundPaint& ground = Node::Create("Ground").Add<GroundPaint>();
        ground.GetNode().SetPosition(middle);
        ground.area = area, ground.from = {-widest, z - 6}, ground.to = {widest, 6 - z};
        Camera& camera = Node::Create("Camera").Add<Camera>();
        camera.GetNode().SetPose(middle + Vec3{0, 1, -1} * (distance / std::numbers::sqrt2_v<float>), Quat::FromDegrees({45, 0, 0}));
        camera.area = area;
        camera.isOrthographic = true, camera.orthographicSize = height / 2;
        // The limit takes over above about 32 metres: a shelf 40 metres wide is drawn with 137.5
        // pixels a metre and comes out 5500 wide.
        const float scale = std::min(pixelsPerMetre, 5500 / std::max(widest, height));         // what is very large is drawn smaller
        return {int(widest * scale), int(height * scale)};
    }

private:
    std::string area;
    float width, x = 0, z = 0, above = 0, below = 0, widest = 0;
    std::vector<Ref<Node>> row;
};

// Lets the scene run for the given time and writes its last moment to a file. The scene has to be
// complete, with a camera, before this is called.
void Save(const std::string& file, std::pair<int, int> size, float seconds) {
    if (!Render::Open(size.first, size.second, true)) throw InvalidOperation("There is no graphics library to draw with.");
    // The frames on the way only move time on. Just the one at the end is drawn, which spares the
    // work for pictures that nobody sees.
    Frame::SetDrawing(false);
    for (float time = 0; time < seconds; time += step) Frame::Run(step);
    Frame::SetDrawing(true);
    Render::DrawFrame();
    if (!Render::SavePicture(file)) throw InvalidOperation(file + " can't be written.");
}

using Names = std::vector<std::string>;
// Names of the files that begin in one of the given ways, without folder and ending; those with an
// @ are left out. The beginnings set the order of the groups, so a file that fits two of them
// comes twice.
Names Named(const std::string& folder, std::initializer_list<std::string_view> beginnings) {
    Names found;
    for (const std::string_view beginning : beginnings)
        for (const std::string& path : Files::List(folder, "")) {
            const std::string name = std::filesystem::path(path).stem().string();
            if (name.starts_with(beginning) && name.find('@') == std::string::npos) found.push_back(name);
        }
    return found;
}

// People share the hero's clips.
ClipRef IdleOf(const std::string& model) {
    if (const ClipRef own = Clip::Find(model + "/Idle")) return own;
    // A left leg tells a person from other models. The model must exist, as its data is used
    // unchecked; DrawModels has put it on the shelf by then, which throws for an unknown one. A
    // null result leaves the model in its resting pose.
    const bool isPerson = std::ranges::count(ModelData::Find(model)->nodes, "leg_l", &ModelNode::name) > 0;
    return isPerson ? Clip::Find("hero/Idle_Empty") : nullptr;
}

using Rows = std::vector<Names>;
void DrawModels(const std::string& file, const std::string& area, float width, const Rows& rows) {
    Shelf shelf(area, width);
    for (const Names& row : rows) {
        for (const std::string& model : row) {
            Node& node = shelf.Put(model);
            if (const ClipRef idle = IdleOf(model)) node.Add<AnimationPlayer>().Play(0, idle);
        }
        shelf.NextRow();
    }
    Save(file, shelf.Finish(), 0.3f);
}

void DrawFoes(const std::string& file) {
    Rows rows(4);                                        // two lands each, the kings in the last
    // The first digit is the land and the second is 1 for a king: enemy_1006 goes to row 0,
    // enemy_3004 to row 1, enemy_6001 to row 2 and enemy_21 with any ending to row 3.
    for (const std::string& model : Named("models", {"enemy_"})) rows[model[7] == '1' ? 3 : (model[6] - '1') / 2].push_back(model);
    DrawModels(file, "plains", 1000, rows);
}

void DrawWeapons(const std::string& file) {
    Rows rows;
    for (const char type : {'1', '2', '3', '4', '5', '6'}) rows.push_back(Named("models", {std::string("weapon_") + type}));
    DrawModels(file, "tower", 1000, rows);
}

void DrawPeople(const std::string& file) {
    DrawModels(file, "plains", 16, {{"walker", "herbalist", "escort", "monk", "smith", "candle"},
        {"npc_aman", "npc_ferryman", "npc_tongdou", "wick", "stool", "fox"}});
}

void DrawBuildings(const std::string& file) {
    DrawModels(file, "plains", 20, {{"shrine", "forge", "treasure_house", "seal_tower"},
        {"shrine_ruin", "forge_ruin", "treasure_house_ruin", "seal_tower_ruin"}, {"library", "hut", "shop", "tray", "portal"},
        {"altar", "altar_stone_1", "altar_stone_2", "altar_stone_3", "altar_stone_4", "altar_stone_5", "altar_stone_6"}});
}

void DrawThings(const std::string& file) {
    DrawModels(file, "plains", 12, {Named("models", {"box_", "tower_box", "drop_", "shot_"})});
}

// As large as in a cell of a screen 2340 high.
void DrawIcons(const std::string& file) {
    Names icons;
    std::istringstream list(Files::Read("pictures/pictures.txt").value_or(""));
    for (std::string line; std::getline(list, line);) {
        // Only the first word of a line is the picture's name. Without a blank the whole line is
        // taken.
        const std::string name = line.substr(0, line.find(' '));
        const SpriteRef sprite = Sprite::Find(name);
        // The size alone decides what counts as an icon.
        if (sprite->size == Vec2{128, 128}) icons.push_back(name);
    }
    // Each cell takes 112 and a gap of 14, so 18 rows need 2254 of the 2340 pixels, with room for
    // the margins. 40 icons get 3 columns.
    const int columns = int(icons.size()) / 18 + 1;
    std::string tree = "Icons | centre 0 1080, middle 0 2340 | Canvas isScreen\n  Paper | fill | Image colour=frame\n";
    tree += "  All | fill 10 | Grid columns=" + std::to_string(columns) + " gap=14 align=top-left\n";
    for (const std::string& icon : icons) tree += "    " + icon + " | size 112 112 | Image picture=" + icon + " keep\n";
    Instantiate(*Template::Parse(tree, file));
    // Columns of 112, the gaps between them and margins of 10 on both sides add up to columns *
    // 126 + 6.
    Save(file, {columns * 126 + 6, 2340}, 0.05f);
}

// Frames from left to right: each column begins a little earlier than the one before, and all are seen at the same moment.
void PutStrip(Shelf& shelf, int frames, float length, const std::function<Node&()>& make, const std::function<void(Node&)>& begin) {
    // Needs at least two frames, because the length is divided by one less than their number.
    for (int i = 0; i < frames; i++) {
        Later& later = make().Add<Later>();
        later.begin = begin;
        // With 9 frames and a length of 0.8 the delays run from 2.2 down to 1.4, so at 2.2 seconds
        // the first column has just begun and the last has played 0.8. A length above stripTime
        // would ask for a start before time 0, and the last columns would show less than their
        // share.
        later.delay = stripTime - length * float(i) / float(frames - 1);
    }
    shelf.NextRow();
}

// What was shot, without anybody to hit.
class Flight : public Component {
    COMPONENT(Flight, Component)
public:
    float speed = 0;
    void OnFrame() override { GetNode().SetPosition(GetNode().Position() + GetNode().Forward() * (speed * Time::Delta())); }
};
COMPONENT_TYPE(Flight)

void ShowEffects(Node& node, const std::vector<CombatActionShow>& shows, CombatActionKey key, CombatActionEventType type) {
    const CombatActionShow* const show = CombatActionShowUtility::Find(shows, key, type, "");
    if (!show) return;
    CombatActionShowContext context;
    context.Owner = &node;
    context.HasTargetPosition = true;
    // Nobody is there to be hit, so a point 1.4 metres ahead and 1 metre up stands for the target.
    context.TargetPosition = node.Position() + node.Forward() * 1.4f + Vec3::Up();
    CombatActionShowPlayback::PlayEffects(show->Effects, context);
    if (!show->Shot.HasProjectile) return;
    const Node* const muzzle = CombatShootPointUtility::FindShootPoint(&node);
    // A model without a shoot point shoots from 0.7 metres above its own place.
    const Vec3 from = muzzle ? muzzle->Position() : node.Position() + Vec3::Up() * 0.7f;
    Instantiate(*show->Shot.ProjectileTemplate, from, node.Rotation()).Add<Flight>().speed = show->Shot.Projectile->Speed;
}

void Attack(Node& node, const CommonAnimActionData& action, const std::vector<CombatActionShow>& shows) {
    // Layer 1 lies beside the idle clip, which the makers of the strips play on layer 0.
    ClipState* const state = node.GetOrAdd<AnimationPlayer>().Play(1, action.Clip);
    for (const ClipEvent& event : action.Clip->events) {
        // The name of an event in the clip says which moment it is. Names that aren't among the
        // types have nothing to show here.
        const auto type = EnumFromName<CombatActionEventType>(event.name);
        if (!type) continue;
        // Key and type are copied, while node and shows are only referred to, so both have to last
        // until the clip has been played.
        const auto show = [&node, &shows, key = action.ActionKey, type] { ShowEffects(node, shows, key, *type); };
        // The state counts its events in parts of the clip: 0.3 seconds into a clip of 1.2 becomes
        // 0.25.
        state->events.push_back({event.time / action.Clip->length, {state, show}});
    }
    // The start is shown at once, together with the first moment of the clip.
    ShowEffects(node, shows, action.ActionKey, CombatActionEventType::Start);
}

// One strip for each normal attack with the given type of weapon. The type names both data files
// and must also be a BaseWeaponType, whose number becomes part of the weapon's name.
void DrawHero(const std::string& file, const std::string& type) {
    const auto moves = LoadDataAsset<PlayerWeaponAnimSet>("Config/WeaponConfig/" + type);
    const auto shows = LoadDataAsset<WeaponShowSet>("Config/WeaponShow/" + type);
    // A type with the number 2 gives weapon_204. Its last digit is 4, hence the grade 3 that is
    // set below.
    const std::string weapon = "weapon_" + std::to_string(int(*EnumFromName<BaseWeaponType>(type))) + "04";
    Instantiate(*Template::Load("Pool/Pool_Effect"));
    Shelf shelf("plains");
    for (const CommonAnimActionData& action : moves->NormalAttacks) {
        const auto make = [&]() -> Node& {
            // The turn of 120 shows the hero partly from the side, and 3.4 metres keep the blows
            // of neighbouring columns apart.
            Node& hero = shelf.Put("walker", 120, 3.4f);
            Node::Create("Weapon", &hero.Get("root/body/arm_r/hand")).Add<ModelRenderer>().SetModel(weapon, 3);
            if (moves->IsDualWield) Node::Create("Weapon", &hero.Get("root/body/arm_l/hand_l")).Add<ModelRenderer>().SetModel(weapon, 3);
            hero.Add<AnimationPlayer>().Play(0, moves->Idle);
            return hero;
        };
        // The attack begins only during Save, further down in this function, so what it refers to
        // is still there.
        PutStrip(shelf, 9, action.Clip->length, make, [&](Node& hero) { Attack(hero, action, shows->Actions); });
    }
    Save(file, shelf.Finish(), stripTime);
}

// The land counts from 0 but the names from 1: land 2 looks for models beginning with enemy_30, or
// enemy_31 for kings.
void DrawAttacks(const std::string& file, int land, bool isKing) {
    Instantiate(*Template::Load("Pool/Pool_Effect"));
    Shelf shelf(lands[land]);
    for (const std::string& model : Named("models", {"enemy_" + std::to_string(land + 1) + (isKing ? "1" : "0")})) {
        // Cuts off "enemy_", so enemy_3101 reads Config/Enemy/3101.
        const auto moves = LoadDataAsset<EnemyAnimSet>("Config/Enemy/" + model.substr(6));
        const auto make = [&]() -> Node& {
            Node& foe = shelf.Put(model, 150);
            foe.Add<AnimationPlayer>().Play(0, moves->Idle);
            return foe;
        };
        // The functions run in Save, when this round of the loop is long over. Each therefore
        // holds moves by value, which the action belongs to.
        for (const CommonAnimActionData& action : moves->NormalAttacks)
            PutStrip(shelf, 9, action.Clip->length, make, [moves, &action](Node& foe) { Attack(foe, action, moves->ActionShows); });
        // The skill isn't among the normal attacks and is found by the name of its clip; not each
        // foe has one.
        if (const ClipRef skill = Clip::Find(model + "/Skill")) {
            const auto cast = [skill](Node& foe) { foe.Need<AnimationPlayer>().Play(1, skill); };
            // A longer skill is shown only for its first 2.2 seconds, since no column can begin
            // earlier than the scene.
            PutStrip(shelf, 9, std::min(skill->length, stripTime), make, cast);
        }
    }
    Save(file, shelf.Finish(), stripTime);
}

// Everything that is over after a while, as it is made by the game.
void DrawEffects(const std::string& file, bool isSkill) {
    Shelf shelf("plains");
    for (const std::string& name : Named("templates/Pool", {isSkill ? "Skill_" : ""})) {
        const TemplateRef effect = Template::Load("Pool/" + name);
        // Looks at the template's own component, without putting an effect into the scene.
        const ParticleDestroySelf* const life = effect->Prototype().Get<ParticleDestroySelf>();
        // Effects need a ParticleDestroySelf to be shown, skills don't. Names with Skill_ belong
        // to the sheet of skills alone, and those with SFX to neither.
        if ((!life && !isSkill) || name.starts_with("SFX") || name.starts_with("Skill_") != isSkill) continue;
        const float reach = isSkill ? 4.4f : 1.7f, height = isSkill ? 0.f : 1.f;
        const auto make = [&]() -> Node& {
            Node& place = Node::Create(name);
            // An effect is placed by an assumed box instead of bounds of its own: 3.8 metres of
            // room for most and 9.2 for a skill, which is turned to run across the picture.
            shelf.Place(place, {{-reach, 0, -reach * 0.7f}, {reach, 1.6f, reach * 0.7f}}, isSkill ? 90 : 180);
            return place;
        };
        // At nine tenths of its life the oldest column is still there to be seen. A skill without
        // a set life is followed for 2 seconds.
        PutStrip(shelf, isSkill ? 6 : 9, life ? life->Time * 0.9f : 2, make, [effect, height](Node& place) {
            Node& shown = Instantiate(*effect, &place);
            shown.SetLocalPosition({0, height, 0});
            // These are made directly and not taken from a pool, so they mustn't be handed to one
            // at their end.
            if (ParticleDestroySelf* const end = shown.Get<ParticleDestroySelf>()) end->UsePool = false;
        });
    }
    Save(file, shelf.Finish(), stripTime);
}

// A fight around the hero, from the game's own camera.
void DrawFight(const std::string& file, const std::string& area, Vec3 place, const std::string& weapon, const Names& foes) {
    Node& hero = Node::Create("Hero");
    hero.SetPose(place, Quat::FromDegrees({0, 150, 0}));
    hero.SetLocalScale(Vec3::One() * 1.1f);
    hero.Add<ModelRenderer>().SetModel("walker");
    Node::Create("Weapon", &hero.Get("root/body/arm_r/hand")).Add<ModelRenderer>().SetModel(weapon, weapon.back() - '1');
    hero.Add<AnimationPlayer>().Play(0, Clip::Find("hero/Move_Sword"));
    for (size_t i = 0; i < foes.size(); i++) {
        // 1.05 is about a sixth of a turn, so six foes close the circle, at 2.6, 3.1 and 3.6
        // metres in turn. A seventh would stand almost exactly where the first does.
        const float angle = float(i) * 1.05f + 0.5f;
        const Vec3 way{std::sin(angle), 0, std::cos(angle)};
        Node& foe = Node::Create(foes[i]);
        // Looking against the way from the hero turns each foe towards him.
        foe.SetPose(place + way * (2.6f + 0.5f * float(i % 3)), Quat::Look(-way));
        foe.Add<ModelRenderer>().SetModel(foes[i]);
        foe.Add<AnimationPlayer>().Play(0, Clip::Find(foes[i] + "/Move"));
    }
    Node& eye = Node::Create("Camera");
    // Raised and set back from the hero's place, so the middle of the picture lies 1.6 metres
    // behind him.
    eye.SetPose(place + Vec3{0, 18.8f, -17.2f}, Quat::FromDegrees({45, 0, 0}));
    eye.Add<Camera>().area = area;
    Save(file, {1080, 2340}, 0.4f);
}

void DrawLand(const std::string& file, int land, Vec3 hero) {
    const std::string number = std::to_string(land + 1);
    Node& zone = Instantiate(*Template::Load("maps/zone-0" + number));
    if (Component* const look = zone.FindComponentNamed("LandLook")) look->SetEnabled(false);    // shows what a save says
    // Land 0 takes weapon_101 and the foes that begin with enemy_100. The third digit keeps the
    // kings, whose second digit is 1, out of the fight.
    DrawFight(file, lands[land], hero, "weapon_10" + number, Named("models", {"enemy_" + number + "00"}));
}

void DrawArena(const std::string& file) {
    Instantiate(*Template::Load("world/Arena"));
    DrawFight(file, "tower", {}, "weapon_105", {"enemy_1006", "enemy_3004", "enemy_5002", "enemy_4003", "enemy_6001"});
}

struct Sheet { std::string name; std::function<void(const std::string&)> draw; };
const std::vector<Sheet>& All() {
    // Built at the first call and kept for later ones.
    static const std::vector<Sheet> all = [] {
        std::vector<Sheet> list{
            {"foes", DrawFoes},
            {"weapons", DrawWeapons},
            {"people", DrawPeople},
            {"buildings", DrawBuildings},
            {"things", DrawThings},
            {"icons", DrawIcons},
            {"land_tower", DrawArena},
            {"effects", [](const std::string& file) { DrawEffects(file, false); }},
            {"skills", [](const std::string& file) { DrawEffects(file, true); }},
        };
        // Names and places go by the same index as lands, so the three lists must keep one order.
        const char* const props[] = {"village_", "moor_", "marsh_", "pass_", "gorge_", "gate_"};
        const Vec3 heroes[] = {{0, 0, -8}, {60, 0, 0}, {-60, 0, 0}, {38, 0, 45}, {-30, 0, 58}, {0, 0, 130}};
        for (int i = 0; i < 6; i++) {
            const std::string number = std::to_string(i + 1);
            // The functions outlive this loop and its arrays, so they hold the index and the place
            // by value. Names are held as pointers to literals, which last as long as the program.
            list.push_back({"land_" + number, [i, at = heroes[i]](const std::string& file) { DrawLand(file, i, at); }});
            list.push_back({"props_" + number, [i, name = props[i]](const std::string& file) {
                DrawModels(file, lands[i], 20, {Named("models", {name})});
            }});
            list.push_back({"attacks_" + number, [i](const std::string& file) { DrawAttacks(file, i, false); }});
            list.push_back({"kings_" + number, [i](const std::string& file) { DrawAttacks(file, i, true); }});
        }
        for (const char* type : {"Sword", "Crossbow", "Dagger", "Dart", "Heavy", "Long"})
            list.push_back({std::string("hero_") + type, [type](const std::string& file) { DrawHero(file, type); }});
        return list;
    }();
    return all;
}

}

// Draws each sheet whose name begins with the given one: "land_" gives the six lands and the
// tower, and an empty name gives all sheets. The folder is made even if no sheet fits, which ends
// in an error.
void Sheets::Draw(const std::string& name, const std::filesystem::path& folder) {
    bool isKnown = false;
    std::filesystem::create_directories(folder);
    for (const Sheet& sheet : All()) {
        if (!sheet.name.starts_with(name)) continue;
        isKnown = true;
        sheet.draw((folder / (sheet.name + ".png")).string());
        // The nodes go before the renderer is closed, and both before the next sheet, which opens
        // one in its own size. Models left over would turn up in the next picture.
        Scenes::UnloadAll();
        Render::Close();
    }
    if (!isKnown) throw ArgumentError("There is no sheet " + name + ".");
}
