/*
 * Matches the floating weapons to the equipped ones. Init binds it to a hero and to the equipment
 * events, and each of these runs SyncFromEquipment, which refreshes, replaces or removes one agent
 * per seat. The agents in turn ask GetSlotWorldPosition where to float, so the seat number decides
 * both weapon and place.
 */
#include "game/actors/SubWeaponManager.h"

#include "engine/object/Template.h"
#include "game/actors/BasePlayer.h"
#include "game/core/DataContral.h"
#include "game/growth/WeaponItemModel.h"
#include "game/growth/WeaponModel.h"

COMPONENT_TYPE(SubWeaponManager)

namespace {
constexpr Events equipmentEvents[]{Events::OnCurrentWeaponChange, Events::OnWeaponValueChange, Events::OnWeaponUnlockChange};
}

void SubWeaponManager::Init(BasePlayer& player) {
    if (owner == &player) return;
    owner = player;
    // Init itself makes no weapons; they come with the next event or a direct call of
    // SyncFromEquipment.
    const auto listener = Bind<&SubWeaponManager::SyncFromEquipment>(this);
    for (const Events evt : equipmentEvents) {
        // Removed first, so that a change of hero doesn't leave the listener registered twice.
        EvtDispatcher::RemoveListener(evt, listener);
        EvtDispatcher::AddListener(evt, listener);
    }
}

void SubWeaponManager::OnDestroy() {
    for (const Events evt : equipmentEvents) EvtDispatcher::RemoveListener(evt, Bind<&SubWeaponManager::SyncFromEquipment>(this));
    DestroyAllSubWeapons();
}

void SubWeaponManager::SyncFromEquipment() {
    if (!owner) return;
    const WeaponModel& weapons = DataContral::Weapon();
    // With 6 seats and an unlock index of 3, seats 1 and 2 may hold a weapon and 3 to 5 are
    // emptied. Seat 0 is left out, being the hero's own.
    const int seats = int(weapons.CurrentWeaponList().size()), open = std::min(weapons.UnlockFightIndex(), seats);
    for (int seat = 1; seat < seats; seat++) {
        WeaponItemModel* const weapon = seat < open ? weapons.GetCurrentWeapon(seat) : nullptr;
        SubWeaponAgent* const agent = Agent(seat);
        // The same weapon keeps its agent, and with it a running attack; another ID gets a new
        // one.
        if (weapon && agent && agent->WeaponId() == weapon->ID()) {
            agent->RefreshWeapon(*weapon);
            continue;
        }
        DestroyAgent(seat);
        if (weapon) CreateAgent(seat, *weapon);
    }
}

SubWeaponAgent* SubWeaponManager::Agent(int seatIndex) const {
    const auto found = agentsBySeat.find(seatIndex);
    return found == agentsBySeat.end() ? nullptr : found->second.Get();
}

// The node is the scene's, not the hero's: a weapon flies by itself.
void SubWeaponManager::CreateAgent(int seatIndex, WeaponItemModel& weapon) {
    const TemplateRef& source = SubWeaponConfig::LoadDefault().SubWeaponTemplate;
    // Without a template the seat stays empty, and each sync tries again.
    if (!source) return;
    Node& node = Instantiate(*source, GetSlotWorldPosition(seatIndex), owner->GetNode().Rotation());
    node.name = fmt::format("SubWeapon_{0}_{1}", seatIndex, weapon.Name());
    SubWeaponAgent& agent = node.GetOrAdd<SubWeaponAgent>();
    agentsBySeat[seatIndex] = agent;
    agent.Init(*this, *owner, weapon, seatIndex);
}

void SubWeaponManager::DestroyAgent(int seatIndex) {
    SubWeaponAgent* const agent = Agent(seatIndex);
    // Erased even if the agent is already gone, as DestroyAllSubWeapons loops until the map is
    // empty.
    agentsBySeat.erase(seatIndex);
    if (!agent) return;
    agent->StopCombat(false, false);
    Destroy(agent->GetNode());
}

void SubWeaponManager::DestroyAllSubWeapons() {
    while (!agentsBySeat.empty()) DestroyAgent(agentsBySeat.begin()->first);
}

void SubWeaponManager::StopAllCombat(bool preserveStartedSkills) {
    for (const auto& [seat, agent] : agentsBySeat) if (agent) agent->StopCombat(true, preserveStartedSkills);
}

// A blade that is out would fly on to the foe that its owner has left behind.
void SubWeaponManager::ResetAgentTransforms() {
    StopAllCombat(owner->PreserveStartedSkills());
    for (const auto& [seat, agent] : agentsBySeat)
        if (agent) agent->GetNode().SetPose(GetSlotWorldPosition(seat), owner->GetNode().Rotation());
}

// The first behind his head, then one to the right, one to the left, and so on along the arc.
Vec3 SubWeaponManager::GetSlotWorldPosition(int seatIndex) const {
    if (!owner) return GetNode().Position();
    const SubWeaponConfig& config = SubWeaponConfig::LoadDefault();
    // Seats 1, 2, 3, 4 give 0, 1, 1, 2 steps from the middle; an odd index goes right, an even one
    // left.
    const int index = std::max(0, seatIndex - 1), steps = (index + 1) / 2;
    const float aside = float(index % 2 == 0 ? -steps : steps) * config.SlotSpacing, radius = config.ForwardArcRadius;
    Vec3 place = config.BaseSlotOffset;
    // The distance aside is measured along the arc. Seat 4 with a spacing of 0.65 and a radius of
    // 2.5 has 1.3, an angle of 0.52, and so lies about 1.24 to the right and 0.33 further forward.
    if (radius > 0) place += Vec3{std::sin(aside / radius), 0, 1 - std::cos(aside / radius)} * radius;
    else place.x += aside;
    // Through the hero's transform, so the arc turns with him.
    return owner->GetNode().World().Point(place);
}
