// How a surface is drawn: a shader and its properties by name. Materials are shared; renderers override properties of their own.
#pragma once

#include "engine/base/Maths.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

using PropertyId = int;
PropertyId Property(std::string_view name);              // "_EmissionColor": the same number each time

struct Vec4 { float x = 0, y = 0, z = 0, w = 0; constexpr bool operator==(const Vec4&) const = default; };

// Properties that were set; few, so a plain list.
class Properties {
public:
    bool Has(PropertyId id) const { return Find(id); }
    float Float(PropertyId id, float otherwise = 0) const;
    Vec4 Vector(PropertyId id, Vec4 otherwise = {}) const;
    Colour GetColour(PropertyId id, Colour otherwise = {}) const;
    void Set(PropertyId id, float value) { SetVector(id, {value, 0, 0, 0}); }
    void Set(PropertyId id, Colour value) { SetVector(id, {value.r, value.g, value.b, value.a}); }
    void SetVector(PropertyId id, Vec4 value);
    void Remove(PropertyId id);
    void Clear() { values.clear(); }
    bool IsEmpty() const { return values.empty(); }
    struct Entry { PropertyId id; Vec4 value; };
    const std::vector<Entry>& All() const { return values; }

private:
    const Entry* Find(PropertyId id) const;
    std::vector<Entry> values;
};

class Material {
public:
    std::string name, shader;                            // how the surface is drawn: "Model", or another that materials.txt explains
    Properties properties;                               // also says which ones the material has
    std::vector<std::string> keywords;                   // switches of the shader, such as "_GRADIENT_AXIS_Z"
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;
    bool HasProperty(PropertyId id) const { return properties.Has(id); }
    std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

    static std::shared_ptr<Material> Find(const std::string& name);          // of content/materials.txt; none on a miss
};
void ReadValue(const struct Value& value, std::shared_ptr<Material>& out, struct TemplateScope& scope);

// Read by every shader that asks for them.
void SetGlobalProperty(PropertyId id, Vec4 value);
Vec4 GlobalProperty(PropertyId id);
