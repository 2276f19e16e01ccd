/*
 * Bakes the solids of a model into one mesh of shared corners in small integers, with the shade of
 * creases stored in them. BakeMesh shapes all solids of the grade first, since the box around them
 * sets both the size of a step and how far shade reaches, and Creases needs every neighbour. It
 * then goes over them twice, those with a line first, so that mesh.lined is where their triangles
 * end.
 */
#include "engine/render/ModelBaker.h"

#include "engine/base/Errors.h"
#include "engine/base/Geometry.h"
#include "engine/render/SolidShape.h"

#include <cstring>
#include <unordered_map>

namespace {
struct Piece { const Solid* solid; SolidShape shape; };

bool AreNear(const Box3& a, const Box3& b, float distance) {
    return a.low.x < b.high.x + distance && b.low.x < a.high.x + distance && a.low.y < b.high.y + distance && b.low.y < a.high.y + distance
        && a.low.z < b.high.z + distance && b.low.z < a.high.z + distance;
}

// How much light reaches a point: steps outwards and looks how near everything else is there.
class Creases {
public:
    Creases(const std::vector<Piece>& pieces, const Piece& of, float reach, bool hasFloor) : reach(reach), hasFloor(hasFloor) {
        // Samples lie up to reach away, and something farther than reach from a sample hides
        // nothing, so twice the reach is enough. The piece itself is among the shapes, and glowing
        // ones cast no shade.
        for (const Piece& each : pieces)
            if (each.solid->glow < 0.5f && AreNear(each.shape.Bounds(), of.shape.Bounds(), 2 * reach)) near.push_back(&each.shape);
    }

    float LightAt(Vec3 point, Vec3 normal) const {
        static constexpr float steps[] = {0.12f, 0.35f, 0.65f, 1}, weights[] = {0.3f, 0.3f, 0.25f, 0.15f};
        float hidden = 0;
        for (int i = 0; i < 4; i++) {
            const float step = steps[i] * reach;
            const Vec3 at = point + normal * step;
            float room = hasFloor ? at.y + 0.02f : 1e9f;
            for (const SolidShape* shape : near) room = std::min(room, shape->Distance(at));
            // With a step of 0.4 and 0.1 metres of room, three quarters of this weight are hidden;
            // below the floor it goes up to 1.2.
            hidden += weights[i] * std::clamp((step - room) / step, 0.f, 1.2f);
        }
        return std::clamp(1 - 0.95f * hidden, 0.22f, 1.f);
    }

private:
    // Points into the pieces of BakeMesh, which must not grow while this is in use.
    std::vector<const SolidShape*> near;
    float reach;
    bool hasFloor;
};

template <class T>
struct BytesHash {
    // Takes the raw bytes, so unset padding would tell equal values apart; ModelVertex is zeroed
    // before it is filled.
    size_t operator()(const T& value) const { return std::hash<std::string_view>{}({reinterpret_cast<const char*>(&value), sizeof(T)}); }
};
template <class T>
struct BytesEqual {
    bool operator()(const T& a, const T& b) const { return std::memcmp(&a, &b, sizeof(T)) == 0; }
};

uint8_t Byte(float unit) { return uint8_t(std::lround(255 * Clamp01(unit))); }

void Pack(Vec3 v, int8_t* out) {
    const float parts[] = {v.x, v.y, v.z};
    for (int i = 0; i < 3; i++) out[i] = int8_t(std::lround(127 * std::clamp(parts[i], -1.f, 1.f)));
}
}

ModelMesh BakeMesh(const ModelText& model, int grade) {
    std::vector<Piece> pieces;
    ModelMesh mesh;
    for (const Solid& solid : model.solids) {
        if (solid.fromGrade > grade) continue;
        pieces.push_back({&solid, SolidShape(solid)});
        if (pieces.size() == 1) mesh.bounds = pieces[0].shape.Bounds();
        Grow(mesh.bounds, pieces.back().shape.Bounds());
    }
    const Box3& box = mesh.bounds;
    const float farthest = std::max({-box.low.x, -box.low.y, -box.low.z, box.high.x, box.high.y, box.high.z, 0.01f});
    // The lower limit keeps the steps in LightAt above zero, also when creases is 0, as
    // ModelData::Bounds sets it.
    const float reach = std::max(0.01f, std::clamp(0.2f * box.high.y, 0.14f, 0.8f) * model.creases);
    mesh.step = farthest / 8191;                         // finer than anybody sees, and a fifth less to store

    std::unordered_map<ModelVertex, uint16_t, BytesHash<ModelVertex>, BytesEqual<ModelVertex>> known;
    for (const bool hasLine : {true, false}) {
        for (const Piece& piece : pieces) {
            const Solid& solid = *piece.solid;
            if (solid.hasLine != hasLine) continue;
            const Creases creases(pieces, piece, reach, !model.isInAir);
            const float low = piece.shape.Bounds().low.y, height = std::max(piece.shape.Bounds().Size().y, 1e-4f);
            std::unordered_map<Corner, float, BytesHash<Corner>, BytesEqual<Corner>> light;
            for (const Corner& corner : piece.shape.corners) {
                float& lit = light[corner];
                // LightAt gives at least 0.22, so 0 means that this corner is new and still has to
                // be looked at.
                if (lit == 0) lit = solid.glow > 0.3f ? 1 : creases.LightAt(corner.point, corner.normal);
                ModelVertex vertex{};
                const float parts[] = {corner.point.x, corner.point.y, corner.point.z};
                for (int i = 0; i < 3; i++) vertex.point[i] = int16_t(std::lround(parts[i] / mesh.step));
                Pack(corner.normal, vertex.normal);
                // Parts up to about 1.66 fit after scaling; Pack cuts off the rest.
                Pack(corner.hull * 0.6f, vertex.hull);
                vertex.node = uint8_t(solid.node), vertex.top = uint8_t(solid.colour), vertex.foot = uint8_t(solid.foot);
                vertex.height = Byte((corner.point.y - low) / height);
                vertex.shade = Byte(lit), vertex.gloss = Byte(solid.gloss), vertex.glow = uint8_t(std::clamp(solid.glow * 64, 0.f, 255.f));
                const auto [entry, isNew] = known.try_emplace(vertex, uint16_t(mesh.vertices.size()));
                if (isNew) mesh.vertices.push_back(vertex);
                mesh.triangles.push_back(entry->second);
            }
        }
        if (hasLine) mesh.lined = uint32_t(mesh.triangles.size());
    }
    // Indices have 16 bits and would wrap in the loop above, so such a mesh must not be returned.
    if (mesh.vertices.size() > 65535) throw FormatError("a model has more than 65535 corners");
    return mesh;
}
