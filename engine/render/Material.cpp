/*
 * Keeps surface properties as short lists under numbers and reads the shared materials from
 * materials.txt. Property gives a name its number, and Properties stores a Vec4 under it, be it a
 * float, a colour or a vector. Material::Find reads the whole text at its first call, checking
 * shaders and properties against the table in Shaders, and then hands out the same objects to
 * everyone. A change to one of them is thus seen by all who hold it; Material::Copy makes a
 * separate one.
 */
#include "engine/render/Material.h"

#include "engine/base/Errors.h"
#include "engine/object/TextTree.h"
#include "engine/resources/Files.h"

#include <map>

// ---------------------------------------------------------------------------------------------------- properties

PropertyId Property(std::string_view name) {
    // Numbers go up from 0 in the order of first asking, so they hold for one run and are not for
    // saving.
    static std::map<std::string, PropertyId, std::less<>> ids;
    const auto found = ids.find(name);
    return found != ids.end() ? found->second : ids.emplace(name, int(ids.size())).first->second;
}

const Properties::Entry* Properties::Find(PropertyId id) const {
    for (const Entry& entry : values) if (entry.id == id) return &entry;
    return nullptr;
}

float Properties::Float(PropertyId id, float otherwise) const { return Vector(id, {otherwise}).x; }

Vec4 Properties::Vector(PropertyId id, Vec4 otherwise) const {
    const Entry* found = Find(id);
    return found ? found->value : otherwise;
}

Colour Properties::GetColour(PropertyId id, Colour otherwise) const {
    const Vec4 v = Vector(id, {otherwise.r, otherwise.g, otherwise.b, otherwise.a});
    return {v.x, v.y, v.z, v.w};
}

void Properties::SetVector(PropertyId id, Vec4 value) {
    // Replaces in place, which keeps one entry per id; Find may therefore stop at its first hit.
    // Casting const away is allowed because this method is not const itself.
    if (const Entry* found = Find(id)) const_cast<Entry*>(found)->value = value;
    else values.push_back({id, value});
}

void Properties::Remove(PropertyId id) { std::erase_if(values, [&](const Entry& entry) { return entry.id == id; }); }

static Properties& Globals() {
    static Properties globals;
    return globals;
}
void SetGlobalProperty(PropertyId id, Vec4 value) { Globals().SetVector(id, value); }
Vec4 GlobalProperty(PropertyId id) { return Globals().Vector(id); }

// ---------------------------------------------------------------------------------------------------- materials

static Vec4 ReadProperty(const Value& value) {
    if (value.text[0] == '#') {
        const Colour colour = ColourFromText(value);
        return {colour.r, colour.g, colour.b, colour.a};
    }
    Vec4 read;
    float* parts[] = {&read.x, &read.y, &read.z, &read.w};
    const std::vector<Value> entries = value.Entries();
    // Missing entries stay 0 and those past the fourth are dropped: 2 and 1 give (2, 1, 0, 0).
    for (size_t i = 0; i < entries.size() && i < 4; i++) *parts[i] = float(entries[i].Number());
    return read;
}

// What each shader asks for.
static const std::map<std::string_view, std::vector<std::string_view>>& Shaders() {
    // A shader with an empty list accepts no property in materials.txt.
    static const std::map<std::string_view, std::vector<std::string_view>> shaders{
        {"Model", {"_EmissionColor", "_BuildingFade", "_Color", "_FlowPhase", "_FlowIntensity", "_ShowOutlineScale"}},
        {"Dissolve", {"_DissolveAmount", "_BuildingFade"}},
        {"Overlay", {"_Color", "_LocalBoundsMinimum", "_LocalBoundsMaximum"}},
        {"Silhouette", {"_OutlineColor"}},
        {"Ground", {"_Mode", "_Progress", "_BackgroundColor", "_Radius", "_HalfLength"}},
        {"Plain", {"_Color"}},
        {"UI/Focus", {"_Silder", "_Center"}},
        {"UI/Shine", {"_ShineLocation"}},
        {"UI/Default Gray", {}},
        {"Sprites/Default", {}}};
    return shaders;
}

static std::map<std::string, std::shared_ptr<Material>> ReadMaterials() {
    std::map<std::string, std::shared_ptr<Material>> materials;
    for (const TextLine& line : ReadTextTree(Files::Read("materials.txt").value_or(""), "materials.txt").below) {
        // A name that comes twice keeps its later line.
        const auto material = materials[line.name] = std::make_shared<Material>();
        material->name = line.name;
        material->shader = line.sections.empty() ? "" : line.sections[0];
        // A line without a shader ends here too, as the empty name is not in the table.
        if (!Shaders().contains(material->shader)) throw FormatError(line.where + ": unknown shader " + material->shader);
        if (line.sections.size() < 2) continue;
        for (const std::string& word : SplitOutside(line.sections[1], ' ')) {
            const auto [name, value] = Value{word, line.where}.Named();
            if (!std::ranges::count(Shaders().at(material->shader), name)) value.Fail(material->shader + " has no property " + name);
            material->properties.SetVector(Property(name), ReadProperty(value));
        }
    }
    return materials;
}

std::shared_ptr<Material> Material::Find(const std::string& name) {
    // If reading throws, the static stays unset and the next call reads again.
    static const auto materials = ReadMaterials();
    const auto found = materials.find(name);
    return found == materials.end() ? nullptr : found->second;
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    // Erased first in both cases, so a keyword switched on twice is listed once.
    std::erase(keywords, keyword);
    if (on) keywords.emplace_back(keyword);
}
bool Material::HasKeyword(std::string_view keyword) const { return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end(); }

void ReadValue(const Value& value, std::shared_ptr<Material>& out, TemplateScope&) {
    out = Material::Find(value.Text());
    if (!out) value.Fail("no material " + value.text);
}
