// Space is left-handed: x right, y up, z forward. Angles are degrees, turned about z, then x, then y.
// A positive pitch (x) looks down, a positive yaw (y) turns clockwise seen from above.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

// Small value types for places, turns, colours and boxes, with the arithmetic between them.
// Vectors are the base: a Quat turns them, an Affine adds size and place, and a Mat4 also holds
// projections. Products read from right to left, so the right-hand factor acts first. Operations
// return new values; only the compound assignments change their object. Short functions are
// defined here, and the longer ones are only declared.
constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180.f;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    // Compares exactly; results of float arithmetic that should be equal may differ in the last
    // digits.
    constexpr bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    Vec2 Normalised() const {
        const float length = Length();
        // Shorter than this counts as no direction and gives zero, so nothing is divided by a tiny
        // length. Quat::Look tests for that zero.
        return length > 1e-5f ? *this / length : Vec2{};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vec3&) const = default;

    float Length() const { return std::sqrt(LengthSquared()); }
    // Saves the square root where lengths are only compared.
    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    Vec3 Normalised() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec3{};
    }
    // Drops the height but stays in space, while XZ gives a flat vector whose y is the depth z.
    constexpr Vec3 Flat() const { return {x, 0, z}; }
    constexpr Vec2 XZ() const { return {x, z}; }

    static constexpr Vec3 One() { return {1, 1, 1}; }
    static constexpr Vec3 Up() { return {0, 1, 0}; }
    static constexpr Vec3 Forward() { return {0, 0, 1}; }
    static constexpr Vec3 Right() { return {1, 0, 0}; }
};

constexpr Vec3 operator*(float s, Vec3 v) { return v * s; }
constexpr Vec2 operator*(float s, Vec2 v) { return v * s; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// In these axes Cross(Up, Forward) is Right; swapping the two turns the sign round.
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }

// Each comparison with NaN is false, so asking `v > 0` first is what sends it to 0.
constexpr float Clamp01(float v) { return v > 0 ? (v < 1 ? v : 1) : 0; }         // NaN gives 0
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
float MoveTowards(float from, float to, float step);
// The shortest way from one angle to another, -180 to 180.
float DeltaAngle(float from, float to);
bool Approximately(float a, float b);

struct Colour {
    // Opaque white, which leaves the other colour unchanged in a product.
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Colour operator*(Colour o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Colour&) const = default;
    constexpr Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

constexpr Colour Lerp(Colour a, Colour b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

struct Quat {
    // The identity, which turns nothing.
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quat&) const = default;
    Quat operator*(Quat o) const;                                                  // turns by o first
    Vec3 operator*(Vec3 v) const;
    // Flipping the axis undoes the turn, but only at unit length; Normalised has to come first
    // otherwise.
    Quat Inverse() const { return {-x, -y, -z, w}; }
    Quat Normalised() const;
    Vec3 Degrees() const;                                                          // each 0 to 360

    static Quat FromDegrees(Vec3 degrees);
    static Quat AboutAxis(Vec3 axis, float degrees);
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up());                          // along nothing: no rotation
};

Quat Slerp(Quat a, Quat b, float t);
float AngleBetween(Quat a, Quat b);
float AngleBetween(Vec3 a, Vec3 b);

// A place, turn and size in space: three rows of four, the fourth column being the place.
struct Affine {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, at;                                   // where the axes and the origin go

    static Affine From(Vec3 position, Quat rotation, Vec3 scale);
    Vec3 Point(Vec3 p) const { return x * p.x + y * p.y + z * p.z + at; }
    // Leaves out `at`: a direction turns and stretches but has no place to move from.
    Vec3 Direction(Vec3 d) const { return x * d.x + y * d.y + z * d.z; }
    // Applies `o` first, as in parent * child: the child's axes go through as directions, its
    // origin as a point.
    Affine operator*(const Affine& o) const { return {Direction(o.x), Direction(o.y), Direction(o.z), Point(o.at)}; }
    Affine Inverse() const;
};

// A projection, column by column as the graphics library reads it.
struct Mat4 {
    // Row r of column c is at c * 4 + r, so a shift sits in 12 to 14. It starts as the identity,
    // and the projections only set what differs.
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    Mat4() = default;
    // Not explicit, so an Affine can stand wherever a Mat4 is expected.
    Mat4(const Affine& a);
    Mat4 operator*(const Mat4& o) const;
    // Not yet divided by w. Behind a perspective view w is negative, so check it before dividing.
    struct Clip { float x, y, z, w; };
    Clip Project(Vec3 p) const;
    Mat4 Inverse() const;

    static Mat4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Mat4 Orthographic(float left, float right, float bottom, float top, float near, float far);
};

struct Rect2 {
    float x = 0, y = 0, w = 0, h = 0;                                              // lower left corner and size

    // The edges count as inside, so two touching rectangles both contain a point on their common
    // side. A negative size contains nothing.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= x + w && p.y <= y + h; }
    constexpr Vec2 Middle() const { return {x + w / 2, y + h / 2}; }
    constexpr bool operator==(const Rect2&) const = default;
};

// Holds its corners as they are given. With `low` above `high`, as in an empty box before it
// grows, Size is negative.
struct Box3 {
    Vec3 low, high;

    Vec3 Middle() const { return (low + high) * 0.5f; }
    Vec3 Size() const { return high - low; }
};
