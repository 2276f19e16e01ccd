/*
 * Does the longer calculations behind the vectors, turns and matrices. Turns are made from
 * degrees, an axis or a direction, and Affine::From joins one with a place and a size. An Affine
 * widens to a Mat4, which can be multiplied with a projection and inverted. The quaternion
 * formulas count on unit length, so Look and Slerp normalise what they return.
 */
#include "engine/base/Maths.h"

#include <limits>

// Lands exactly on the goal instead of passing it: from 0 to 10 by 3 gives 3, 6, 9, 10. The step
// must not be negative.
float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + (to > from ? step : -step);
}

float DeltaAngle(float from, float to) {
    // fmod leaves something between -360 and 360, so one correction is enough: from 350 to 10 is
    // -340, which becomes 20. Exactly -180 becomes 180.
    const float turn = std::fmod(to - from, 360.f);
    return turn > 180 ? turn - 360 : turn <= -180 ? turn + 360 : turn;
}

bool Approximately(float a, float b) {
    // The tolerance grows with the larger value, about 0.001 at 1000. Near zero it all but
    // vanishes, so 0 and 1e-10 are different.
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

Quat Quat::operator*(Quat o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    // The short form of q * v * inverse(q), right only for a unit quaternion.
    const Vec3 q{x, y, z}, t = Cross(q, v) * 2;
    return v + t * w + Cross(q, t);
}

Quat Quat::Normalised() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quat{x / length, y / length, z / length, w / length} : Quat{};
}

Quat Quat::AboutAxis(Vec3 axis, float degrees) {
    // Half the angle, as a quaternion acts on a vector from both sides.
    const float half = degrees * DegreesToRadians / 2;
    const Vec3 a = axis.Normalised() * std::sin(half);
    return {a.x, a.y, a.z, std::cos(half)};
}

Quat Quat::FromDegrees(Vec3 degrees) {
    return AboutAxis(Vec3::Up(), degrees.y) * AboutAxis(Vec3::Right(), degrees.x) * AboutAxis(Vec3::Forward(), degrees.z);
}

Vec3 Quat::Degrees() const {
    const Vec3 forward = *this * Vec3::Forward(), up = *this * Vec3::Up(), right = *this * Vec3::Right();
    // Rounding can take the value just past 1, where asin gives NaN. The minus is there because a
    // positive pitch looks down.
    const float pitch = std::asin(std::clamp(-forward.y, -1.f, 1.f));
    const bool isPole = std::abs(forward.y) > 0.99999f;  // yaw and roll are the same there
    // Looking straight up or down, forward has no heading left, so yaw is read from the right axis
    // and roll is set to 0.
    const float yaw = isPole ? std::atan2(-right.z, right.x) : std::atan2(forward.x, forward.z);
    const float roll = isPole ? 0 : std::atan2(right.y, up.y);
    const auto turn = [](float radians) {
        const float degrees = radians / DegreesToRadians;
        // -30 becomes 330, while rounding noise such as -0.00005 becomes 0 rather than nearly 360.
        return degrees < -1e-4f ? degrees + 360 : std::max(degrees, 0.f);
    };
    return {turn(pitch), turn(yaw), turn(roll)};
}

// Takes perpendicular unit axes. Each branch works out the component that is surely large first
// and divides by it, so `s` stays away from zero. A half turn about y has trace -1, takes the y
// branch with s = 4 and gives {0, 1, 0, 0}.
static Quat FromAxes(Vec3 x, Vec3 y, Vec3 z) {
    const float trace = x.x + y.y + z.z;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
    const Vec3 z = forward.Normalised();
    if (z == Vec3{}) return {};
    Vec3 x = Cross(up, z).Normalised();
    // `up` lies along the view, or is zero, so another helper axis is tried; Right is left for
    // when that lies along the view too.
    if (x == Vec3{}) x = Cross(Vec3::Forward(), z).Normalised();
    if (x == Vec3{}) x = Vec3::Right();
    return FromAxes(x, Cross(z, x), z).Normalised();
}

Quat Slerp(Quat a, Quat b, float t) {
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // A quaternion and its negative are the same turn; flipping one takes the shorter way round.
    if (dot < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        dot = -dot;
    }
    float from = 1 - t, to = t;
    // Closer than this the sine is nearly zero, so plain weights serve and normalising corrects
    // the length.
    if (dot < 0.9995f) {
        const float angle = std::acos(dot), s = std::sin(angle);
        from = std::sin(from * angle) / s;
        to = std::sin(to * angle) / s;
    }
    return Quat{a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to}.Normalised();
}

float AngleBetween(Quat a, Quat b) {
    // The dot is the cosine of half the angle, and its sign doesn't matter. Just below 1 the
    // result is 0, which also keeps acos within its range.
    const float dot = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    return dot > 1 - 1e-6f ? 0 : 2 * std::acos(dot) / DegreesToRadians;
}

float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = a.Length() * b.Length();
    return lengths < 1e-12f ? 0 : std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) / DegreesToRadians;
}

Affine Affine::From(Vec3 position, Quat q, Vec3 scale) {
    const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
    const float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
    // The columns are the turned axes, each stretched by its own scale, so size applies before
    // turn and place.
    return {Vec3{1 - 2 * (yy + zz), 2 * (xy + wz), 2 * (xz - wy)} * scale.x,
            Vec3{2 * (xy - wz), 1 - 2 * (xx + zz), 2 * (yz + wx)} * scale.y,
            Vec3{2 * (xz + wy), 2 * (yz - wx), 1 - 2 * (xx + yy)} * scale.z, position};
}

Affine Affine::Inverse() const {
    // These cross products over the determinant are the rows of the inverse; the next lines lay
    // them out as columns. A flattened matrix has determinant 0 and gives all zeros instead of
    // infinities.
    const Vec3 rowX = Cross(y, z), rowY = Cross(z, x), rowZ = Cross(x, y);
    const float determinant = Dot(x, rowX);
    const float k = determinant != 0 ? 1 / determinant : 0;
    Affine inverse{Vec3{rowX.x, rowY.x, rowZ.x} * k, Vec3{rowX.y, rowY.y, rowZ.y} * k, Vec3{rowX.z, rowY.z, rowZ.z} * k, {}};
    // Needs the finished axes, since the place has to be carried back through them.
    inverse.at = -inverse.Direction(at);
    return inverse;
}

Mat4::Mat4(const Affine& a) : m{a.x.x, a.x.y, a.x.z, 0, a.y.x, a.y.y, a.y.z, 0, a.z.x, a.z.y, a.z.z, 0, a.at.x, a.at.y, a.at.z, 1} {}

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 r;
    for (int c = 0; c < 4; c++)
        for (int i = 0; i < 4; i++)
            r.m[c * 4 + i] = m[i] * o.m[c * 4] + m[4 + i] * o.m[c * 4 + 1] + m[8 + i] * o.m[c * 4 + 2] + m[12 + i] * o.m[c * 4 + 3];
    return r;
}

Mat4::Clip Mat4::Project(Vec3 p) const {
    // The point counts as having w = 1. Dividing by the resulting w is left to the caller.
    const auto row = [&](int i) { return m[i] * p.x + m[4 + i] * p.y + m[8 + i] * p.z + m[12 + i]; };
    return {row(0), row(1), row(2), row(3)};
}

Mat4 Mat4::Inverse() const {                             // Gauss-Jordan; projections are well behaved
    double a[4][8] = {};
    for (int i = 0; i < 4; i++) {
        for (int c = 0; c < 4; c++) a[i][c] = m[c * 4 + i];
        a[i][4 + i] = 1;
    }
    for (int c = 0; c < 4; c++) {
        int pivot = c;
        // The largest entry as pivot keeps rounding errors small. If even that is 0 there is no
        // inverse, and the identity is returned.
        for (int i = c + 1; i < 4; i++) if (std::abs(a[i][c]) > std::abs(a[pivot][c])) pivot = i;
        if (a[pivot][c] == 0) return {};
        std::swap(a[c], a[pivot]);
        const double k = 1 / a[c][c];
        for (double& v : a[c]) v *= k;
        for (int i = 0; i < 4; i++) {
            const double f = a[i][c];
            if (i != c) for (int j = 0; j < 8; j++) a[i][j] -= f * a[c][j];
        }
    }
    Mat4 r;
    for (int i = 0; i < 4; i++) for (int c = 0; c < 4; c++) r.m[c * 4 + i] = float(a[i][4 + c]);
    return r;
}

// The view looks along +z; depth -1 to 1 from near to far, as the graphics library wants it.
Mat4 Mat4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    const float f = 1 / std::tan(verticalDegrees * DegreesToRadians / 2);
    Mat4 r;
    r.m[0] = f / aspect, r.m[5] = f;
    // With near 1 and far 3 these are 2 and -3: z = 1 gives -1 over w = 1, z = 3 gives 3 over w =
    // 3, so depths -1 and 1.
    r.m[10] = (far + near) / (far - near), r.m[14] = -2 * far * near / (far - near);
    // Copies z into w, which makes the later division shrink what is far away.
    r.m[11] = 1, r.m[15] = 0;
    return r;
}

Mat4 Mat4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    Mat4 r;
    r.m[0] = 2 / (right - left), r.m[5] = 2 / (top - bottom), r.m[10] = 2 / (far - near);
    // Moves the middle of the box to zero. From 0 to 800, x is scaled by 0.0025 and shifted by -1,
    // so the edges land on -1 and 1. Opposite sides must differ.
    r.m[12] = -(right + left) / (right - left), r.m[13] = -(top + bottom) / (top - bottom), r.m[14] = -(far + near) / (far - near);
    return r;
}
