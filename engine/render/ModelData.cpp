/*
 * Finds models by name, as baked bytes or else as text, and converts text models to the baked form
 * and back. ModelData::Find keeps each outcome, a miss as well. A model from text bakes a mesh
 * when Mesh first asks and keeps it, while FromBaked fills `meshes` at once and leaves the text
 * empty. Grades without solids of their own share a mesh: `variants` says for each grade whose
 * mesh it uses. Baked and FromBaked have to handle the same fields in the same order.
 */
#include "engine/render/ModelData.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/object/Palette.h"
#include "engine/object/Value.h"
#include "engine/render/Area.h"
#include "engine/render/ModelBaker.h"
#include "engine/resources/Files.h"

#include <cstring>
#include <zlib.h>

// ---------------------------------------------------------------------------------------------------- finding

static std::shared_ptr<const ModelData> Load(const std::string& name) {
    try {
        // The baked form comes first, so changes to the text show after it is baked again or the
        // .mesh is gone.
        if (const auto baked = Files::Read("models/" + name + ".mesh")) return ModelData::FromBaked(*baked, name);
        if (const auto text = Files::Read("models/" + name + ".txt")) return ModelData::FromText(*text, name);
        Log::Error("[Model] there is no model " + name);
    } catch (const std::exception& error) {
        Log::Exception("Model " + name, error);
    }
    return nullptr;
}

std::shared_ptr<const ModelData> ModelData::Find(const std::string& name) {
    static std::map<std::string, std::shared_ptr<const ModelData>> models;
    // A failed Load leaves null in the map: the error is logged once and callers get null from
    // then on.
    const auto [entry, isNew] = models.try_emplace(name);
    if (isNew) entry->second = Load(name);
    return entry->second;
}

std::shared_ptr<ModelData> ModelData::FromText(const std::string& source, const std::string& name) {
    auto model = std::make_shared<ModelData>();
    model->text = ModelText::Parse(source, "models/" + name + ".txt");
    model->name = name;
    model->nodes = model->text.nodes, model->colours = model->text.colours;
    model->isInAir = model->text.isInAir, model->castsShadow = model->text.castsShadow;
    // With 0 in the first entry, solids that start at grades 2 and 4 give 0, 0, 2, 2, 4, 4.
    for (int grade = 1; grade < 6; grade++) {
        const bool isNew = std::ranges::any_of(model->text.solids, [&](const Solid& each) { return each.fromGrade == grade; });
        model->variants[grade] = isNew ? uint8_t(grade) : model->variants[grade - 1];
    }
    return model;
}

int ModelData::Variant(int grade) const { return variants[std::clamp(grade, 0, 5)]; }

const ModelMesh& ModelData::Mesh(int grade) const {
    const int variant = Variant(grade);
    const auto found = meshes.find(variant);
    // The right side runs first, so a BakeMesh that throws leaves no empty mesh behind.
    return found != meshes.end() ? found->second : meshes[variant] = BakeMesh(text, variant);
}

Box3 ModelData::Bounds(int grade) const {
    if (const auto found = meshes.find(Variant(grade)); found != meshes.end()) return found->second.bounds;
    ModelText bare = text;                               // without the costly shade
    bare.creases = 0;
    // Glow above 0.3 makes BakeMesh skip LightAt, and solids this bright are no neighbours in
    // Creases either. The result is not kept.
    for (Solid& solid : bare.solids) solid.glow = 1;
    return BakeMesh(bare, Variant(grade)).bounds;
}

// ---------------------------------------------------------------------------------------------------- colours

std::vector<Colour> ModelData::Palette(int grade, const std::string& area, const std::vector<std::string>& changes) const {
    static constexpr std::string_view grades[] = {"common", "fine", "rare", "epic", "legend", "myth"};
    const std::string_view gradeName = grades[std::clamp(grade, 0, 5)];
    static const auto known = ReadColours("model_colours.txt", NamedColours());
    std::vector<Colour> palette;
    for (size_t i = 0; i < colours.size(); i++) {
        std::string value = colours[i].value;            // perhaps the name of a colour before it
        // Follows names backwards: with roof=#802020, trim=roof and edge=trim, edge becomes roof
        // and then #802020. Looking at earlier colours alone rules out a circle.
        for (size_t k = i; k-- > 0;) if (value[0] != '#' && colours[k].name == value) value = colours[k].value;
        // Applied after the names, so a change of roof does not reach a trim that took its value
        // from roof. Of several for one colour the last counts.
        for (const std::string& change : changes)
            if (!colours[i].name.empty() && change.starts_with(colours[i].name + "=")) value = change.substr(colours[i].name.size() + 1);
        // At grade 2 g.trim becomes rare.trim.
        if (value.starts_with("g.")) value = std::string(gradeName) + value.substr(1);
        // The area comes first, so that a name may look different from land to land;
        // model_colours.txt is next, and what is left has to be a colour written out.
        if (const Colour* paint = Area::Find(area).Paint(value)) {
            palette.push_back(*paint);
            continue;
        }
        const auto named = known.find(value);
        palette.push_back(named != known.end() ? named->second : ColourFromText({value, colours[i].where}));
    }
    return palette;
}

// ---------------------------------------------------------------------------------------------------- baked

namespace {
// Structs are copied byte by byte, so this has to change with their layout as well as with the
// order of fields; FromBaked turns away other numbers.
constexpr uint32_t Version = 0x4d420003;

struct Writer {
    std::string bytes;
    template <class T> void Put(const T& value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof(T)); }
    void Put(const std::string& text) {
        Put(uint16_t(text.size()));
        bytes += text;
    }
    // All first bytes, then all second ones, each as the difference to the one before: that packs twice as well.
    template <class T> void PutAll(const std::vector<T>& list) {
        // Two-byte entries (1, 9) and (3, 10) are stored as 1, 2, 9, 1, which Reader::GetAll sums
        // up again. Differences wrap within a byte in both directions.
        Put(uint32_t(list.size()));
        const char* from = reinterpret_cast<const char*>(list.data());
        for (size_t byte = 0; byte < sizeof(T); byte++)
            for (size_t i = byte, before = 0; i < list.size() * sizeof(T); before = size_t(from[i]), i += sizeof(T))
                bytes += char(size_t(from[i]) - before);
    }
};

struct Reader {
    const std::string& bytes;
    size_t at = 0;
    const char* Take(size_t count) {
        // Compared with what is left, as at + count could overflow.
        if (count > bytes.size() - at) throw FormatError("a baked model ends too early");
        return bytes.data() + std::exchange(at, at + count);
    }
    template <class T> T Get() {
        T value;
        std::memcpy(&value, Take(sizeof(T)), sizeof(T));
        return value;
    }
    std::string GetText() {
        const size_t size = Get<uint16_t>();
        return {Take(size), size};
    }
    template <class T> std::vector<T> GetAll() {
        const size_t count = Get<uint32_t>();
        // Taken before the list is made, so a count beyond the end throws before memory is set
        // aside for it.
        const char* from = Take(count * sizeof(T));
        std::vector<T> list(count);
        char* to = reinterpret_cast<char*>(list.data());
        for (size_t byte = 0; byte < sizeof(T); byte++)
            for (size_t i = byte, before = 0; i < count * sizeof(T); i += sizeof(T)) to[i] = char(before += size_t(*from++));
        return list;
    }
};
}

std::string ModelData::Baked() const {
    Writer out;
    out.Put(isInAir);
    out.Put(castsShadow);
    out.Put(variants);
    out.Put(uint8_t(nodes.size()));
    for (const ModelNode& node : nodes) {
        out.Put(node.name);
        out.Put(node.parent);
        out.Put(node.place);
        out.Put(node.rest);
    }
    out.Put(uint8_t(colours.size()));
    for (const ModelColour& colour : colours) {
        out.Put(colour.name);
        out.Put(colour.value);
    }
    for (int grade = 0; grade < 6; grade++) {
        // Shared grades are left out; FromBaked skips them by the same test.
        if (variants[grade] != grade) continue;
        const ModelMesh& mesh = Mesh(grade);
        out.Put(mesh.step);
        out.Put(mesh.bounds);
        out.Put(mesh.lined);
        out.PutAll(mesh.vertices);
        out.PutAll(mesh.triangles);
    }
    // The most that packing may need; compress2 then puts the true size in its place.
    uLongf size = compressBound(uLong(out.bytes.size()));
    std::string packed(size, 0);
    const auto* plain = reinterpret_cast<const Bytef*>(out.bytes.data());
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, plain, uLong(out.bytes.size()), Z_BEST_COMPRESSION);
    packed.resize(size);
    Writer file;
    file.Put(Version);
    file.Put(uint32_t(out.bytes.size()));
    file.Put(uint32_t(size));
    return file.bytes + packed;
}

std::shared_ptr<ModelData> ModelData::FromBaked(const std::string& bytes, const std::string& name) {
    Reader file{bytes};
    if (file.Get<uint32_t>() != Version) throw FormatError("a baked model is of another version: bake again");
    std::string unpacked(file.Get<uint32_t>(), 0);
    const uint32_t packedSize = file.Get<uint32_t>();
    uLongf size = uLongf(unpacked.size());
    const auto* packed = reinterpret_cast<const Bytef*>(file.Take(packedSize));
    const int result = uncompress(reinterpret_cast<Bytef*>(unpacked.data()), &size, packed, packedSize);
    if (result != Z_OK || size != unpacked.size()) throw FormatError("a baked model is damaged: bake again");
    Reader in{unpacked};
    auto model = std::make_shared<ModelData>();
    model->name = name;
    model->isInAir = in.Get<bool>();
    model->castsShadow = in.Get<bool>();
    model->variants = in.Get<std::array<uint8_t, 6>>();
    model->nodes.resize(in.Get<uint8_t>());
    // Braces have their parts evaluated from left to right, which the order of the bytes relies
    // on; the arguments of a call have no such order.
    for (ModelNode& node : model->nodes) node = {in.GetText(), in.Get<int>(), in.Get<Vec3>(), in.Get<Vec3>()};
    model->colours.resize(in.Get<uint8_t>());
    for (ModelColour& colour : model->colours) colour = {in.GetText(), in.GetText(), "models/" + name + ".txt"};
    for (int grade = 0; grade < 6; grade++) {
        if (model->variants[grade] != grade) continue;
        ModelMesh& mesh = model->meshes[grade];
        mesh = {in.Get<float>(), in.Get<Box3>(), in.Get<uint32_t>(), in.GetAll<ModelVertex>(), in.GetAll<uint16_t>()};
    }
    return model;
}
