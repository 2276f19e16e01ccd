// What a model looks like: its moving parts, and its triangles with the soft shade in its creases.
#pragma once

#include "engine/render/ModelText.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>

struct ModelVertex {
    int16_t point[3];                                    // in steps of the mesh, from the model's feet
    int8_t normal[3], hull[3];                           // the hull's direction is for the outline
    uint8_t node, top, foot, height;                     // colours at its top and foot, and where it lies between them
    uint8_t shade, gloss, glow;                          // light that reaches it; glow in steps of 1/64
};

struct ModelMesh {
    float step = 0;
    Box3 bounds;
    uint32_t lined = 0;                                  // so many indices have an outline; they come first
    std::vector<ModelVertex> vertices;
    std::vector<uint16_t> triangles;
};

struct ModelData {
    std::string name;
    std::vector<ModelNode> nodes;
    std::vector<ModelColour> colours;
    bool isInAir = false, castsShadow = true;

    // None on a miss, which is logged once; the same object each time. Reads what was baked, else the text.
    static std::shared_ptr<const ModelData> Find(const std::string& name);
    // Parts appear from a grade on. Without baked contents a mesh is worked out when it is first asked for.
    const ModelMesh& Mesh(int grade) const;
    Box3 Bounds(int grade) const;
    // What the colours are for a grade and a land, with the given ones ("coat=#FF0000") in place of the model's.
    std::vector<Colour> Palette(int grade, const std::string& area, const std::vector<std::string>& changes) const;

    static std::shared_ptr<ModelData> FromText(const std::string& text, const std::string& name);
    std::string Baked() const;                           // as bytes
    static std::shared_ptr<ModelData> FromBaked(const std::string& bytes, const std::string& name);

private:
    int Variant(int grade) const;                        // the first grade that looks the same
    std::array<uint8_t, 6> variants{};
    ModelText text;                                      // nothing in it once baked
    mutable std::map<int, ModelMesh> meshes;
};
