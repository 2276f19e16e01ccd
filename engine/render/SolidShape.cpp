/*
 * Turns one solid into a list of triangles and measures signed distances to it. The constructor
 * sends the solid to one of three builders: a rounded box, a plate cut from an outline, or a
 * profile turned about y. They append corners in the solid's own space; after that taper, flat
 * normals and pose are applied, in this order, because each step works on what the one before has
 * left. Distance does not look at the triangles: it brings the point back through toLocal and
 * works from the size, bevel and section that the constructor kept.
 */
#include "engine/render/SolidShape.h"

#include "engine/base/Geometry.h"

#include <array>

static constexpr float Pi = std::numbers::pi_v<float>;

static float Smallest(Vec3 v) { return std::min({v.x, v.y, v.z}); }
static Vec3 Clamped(Vec3 v, Vec3 limit) {
    return {std::clamp(v.x, -limit.x, limit.x), std::clamp(v.y, -limit.y, limit.y), std::clamp(v.z, -limit.z, limit.z)};
}

// ---------------------------------------------------------------------------------------------------- outlines

static void AddArc(std::vector<Vec2>& profile, float radius, float middle, float height, float fromAngle, float toAngle, int steps) {
    // Both ends are included, so `steps` spans give steps + 1 points; steps must be at least 1, as
    // it divides.
    for (int i = 0; i <= steps; i++) {
        const float angle = Lerp(fromAngle, toAngle, float(i) / float(steps));
        profile.push_back({radius * std::cos(angle), middle + height * std::sin(angle)});
    }
}

static int SidesFor(float width) {
    // The limits are strict: a width of 0.5 gets 16 sides, exactly 0.4 gets 12.
    return width > 1.6f ? 28 : width > 0.8f ? 20 : width > 0.4f ? 16 : width > 0.2f ? 12 : width > 0.12f ? 10 : 7;
}

// From bottom to top; a radius of 0.5 is the full width.
static std::vector<Vec2> ProfileOf(const Solid& solid, int sides) {
    const Vec3 size = solid.size;
    std::vector<Vec2> profile;
    switch (solid.shape) {
    case Solid::Shape::Ball:
        // Half as many steps from pole to pole as sides around. SidesFor gives at least 7, which
        // halves to 3; only a count set by the solid can fall below that and needs the limit.
        AddArc(profile, 0.5f, 0, size.y / 2, -Pi / 2, Pi / 2, solid.sides ? std::max(3, sides / 2) : sides / 2);
        // The cosine of a rounded Pi / 2 is not quite 0. Poles exactly on the axis let Add drop
        // the empty halves of their quads.
        profile.front().x = profile.back().x = 0;
        break;
    case Solid::Shape::Capsule: {
        // The height includes both caps: a size of 0.4 by 1 gives radius 0.2 and middle 0.3, so
        // the caps end at 0.5. When the body is lower than it is wide, middle stays 0 and the caps
        // meet.
        const float radius = size.x / 2, middle = std::max(0.f, size.y / 2 - radius);
        const int steps = size.x > 0.35f ? 4 : size.x > 0.12f ? 3 : 2;
        AddArc(profile, 0.5f, -middle, radius, -Pi / 2, 0, steps);
        // No points are needed for the wall: it is the span from the last point of the lower arc
        // to the first of this one.
        AddArc(profile, 0.5f * solid.taper, middle, radius * solid.taper, 0, Pi / 2, steps);
        profile.front().x = profile.back().x = 0;
        break;
    }
    case Solid::Shape::Cylinder:
    case Solid::Shape::Cone: {
        const float top = solid.shape == Solid::Shape::Cone ? 0 : solid.taper / 2, half = size.y / 2;
        // A negative bevel asks for the default. `inset` is the same length in the profile's x,
        // which Turn multiplies by the size: for a cube of 0.4 the bevel is 0.048 and the inset
        // 0.12.
        const float bevel = solid.bevel < 0 ? std::min(Smallest(size) * 0.12f, 0.06f) : solid.bevel, inset = bevel / size.x;
        const bool isBevelled = bevel > 0.002f, isRound = bevel > 0.035f;
        profile.push_back({0, -half});
        if (isBevelled) profile.push_back({0.5f - inset, -half});
        // 0.29 is about 1 - cos 45°, which puts this point on the quarter circle between its two
        // neighbours.
        if (isRound) profile.push_back({0.5f - inset * 0.29f, -half + bevel * 0.29f});
        profile.push_back({0.5f, isBevelled ? -half + bevel : -half});
        // With hardly any radius left at the top there is no rim to bevel; a bevelled tip is
        // blunted by two points close to the axis instead.
        if (top > 0.005f) {
            profile.push_back({top, isBevelled ? half - bevel : half});
            if (isRound) profile.push_back({top - inset * 0.29f, half - bevel * 0.29f});
            if (isBevelled) profile.push_back({top - inset, half});
        } else if (isBevelled) {
            profile.push_back({inset * 0.7f, half - bevel * 0.9f});
            profile.push_back({inset * 0.35f, half - bevel * 0.25f});
        }
        profile.push_back({0, half});
        break;
    }
    default:
        // In the outline an x of 1 is the full width, hence the half; y is a part of the height.
        for (const Vec2 point : solid.outline) profile.push_back({point.x / 2, point.y * size.y});
    }
    return profile;
}

// ---------------------------------------------------------------------------------------------------- triangles

void SolidShape::Add(const Corner& a, const Corner& b, const Corner& c) {
    // Drops triangles without area, so Turn can send whole quads even where one side has shrunk to
    // a point on the axis.
    if (Cross(b.point - a.point, c.point - a.point).LengthSquared() < 1e-18f) return;
    corners.insert(corners.end(), {a, b, c});
}

// Split along a to c, which keeps the turning direction of both halves. The four corners must go
// round in order.
void SolidShape::Add(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
    Add(a, b, c);
    Add(a, c, d);
}

// Turns a profile about y. A closed one (a ring) has no ends.
void SolidShape::Turn(std::vector<Vec2> profile, bool isClosed, int sides, float crease) {
    const int count = int(profile.size()), spans = isClosed ? count : count - 1;
    std::vector<Vec2> across(spans);                     // the outward direction of every span
    for (int i = 0; i < spans; i++) {
        const Vec2 way = profile[(i + 1) % count] - profile[i];
        const float length = way.Length();
        // Points to the right of the way, which is outwards when the profile runs from bottom to
        // top: from (0, -h) to (0.5, -h) it gives (0, -1), straight down. Spans without length get
        // a stand-by direction instead of a division by zero.
        across[i] = length > 1e-6f ? Vec2{way.y, -way.x} / length : Vec2{1, 0};
    }
    // The normal at one end of a span. It is averaged with the neighbour's unless the two differ
    // too much: with a crease of 0.62, about 52°, a 45° bevel is shaded smoothly and a 90° edge
    // stays hard.
    const auto normalAt = [&](int span, int end) {
        const int point = (span + end) % count;
        int other = end ? span + 1 : span - 1;
        if (isClosed) other = (other + spans) % spans;
        // An open profile has no neighbour here: on the axis the normal goes straight up or down,
        // elsewhere the span keeps its own.
        if (other < 0 || other >= spans) return profile[point].x < 1e-5f ? Vec2{0, across[span].y >= 0 ? 1.f : -1.f} : across[span];
        return Dot(across[span], across[other]) < crease ? across[span] : (across[span] + across[other]).Normalised();
    };
    // One direction for each point, not for each span, so both sides of a hard edge share it and
    // the outline does not tear open there.
    const auto hullAt = [&](int point) {
        const int before = isClosed ? (point - 1 + spans) % spans : point - 1;
        if (before < 0 || point >= spans) {
            const float up = before < 0 ? -1.f : 1.f;
            if (profile[point].x < 1e-5f) return Vec2{0, up};
            return (across[before < 0 ? point : before] + Vec2{0, up * 0.7f}).Normalised();
        }
        const Vec2 sum = across[before] + across[point];
        const float length = sum.Length();
        // Lengthened at corners to keep the distance from both faces: at 90° half the sum is 0.707
        // long and the result 1.41. Sharper corners stop at 1.6.
        return length < 1e-4f ? across[before] : sum / length * std::min(1.6f, 1 / std::max(0.45f, length / 2));
    };
    const auto corner = [&](float angle, Vec2 at, Vec2 normal, Vec2 hull) {
        const float c = std::cos(angle), s = std::sin(angle);
        // Normals are divided by the size where points are multiplied by it, or they would lean
        // wrongly on a stretched body. The profile's y already has its real length and stays as it
        // is.
        const Vec3 turned = Vec3{normal.x * c / size.x, normal.y, normal.x * s / size.z}.Normalised();
        return Corner{{at.x * c * size.x, at.y, at.x * s * size.z}, turned, {hull.x * c, hull.y, hull.x * s}};
    };
    for (int span = 0; span < spans; span++) {
        const int low = span, high = (span + 1) % count;
        const Vec2 lowNormal = normalAt(span, 0), highNormal = normalAt(span, 1), lowHull = hullAt(low), highHull = hullAt(high);
        for (int k = 0; k < sides; k++) {
            const float a = 2 * Pi * float(k) / float(sides), b = 2 * Pi * float(k + 1) / float(sides);
            // Up at angle a, across, then down at angle b: seen from outside this order makes the
            // cross product point outwards.
            Add(corner(a, profile[low], lowNormal, lowHull), corner(a, profile[high], highNormal, highHull),
                corner(b, profile[high], highNormal, highHull), corner(b, profile[low], lowNormal, lowHull));
        }
    }
}

static float& Axis(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }

void SolidShape::RoundBox(float bevelSize) {
    Vec3 half = size / 2;
    // Kept just under half of the smallest side, so the core below has some size left in every
    // direction. Distance reads the same member.
    bevel = std::min(bevelSize, Smallest(half) * 0.999f);
    const int steps = bevel < 0.004f ? 0 : bevel < 0.1f ? 1 : bevel < 0.3f ? 2 : 3;
    const Vec3 core = half - Vec3{bevel, bevel, bevel};
    const auto lines = [&](int axis) {                   // where a face is cut along one of its directions
        const float inner = Axis(half, axis) - bevel;
        const int parts = std::clamp(int(2 * inner / 0.55f), 1, 5);
        std::vector<float> places;
        // Spaced by tangents, so that after the corners are pulled onto the rounding the cuts lie
        // at equal angles: with 2 steps they are 0.41 and 1 bevel beyond the flat part.
        for (int i = steps; i > 0; i--) places.push_back(-inner - bevel * std::tan(Pi / 4 * float(i) / float(steps)));
        for (int i = 0; i <= parts; i++) places.push_back(Lerp(-inner, inner, float(i) / float(parts)));
        for (int i = 1; i <= steps; i++) places.push_back(inner + bevel * std::tan(Pi / 4 * float(i) / float(steps)));
        return places;
    };
    for (int face = 0; face < 6; face++) {
        // The axes follow each other in a circle, so across x along = out. That is why the faces
        // on the negative side add their corners in reverse.
        const int out = face / 2, across = (out + 1) % 3, along = (out + 2) % 3;
        const float side = face % 2 ? -1.f : 1.f;
        const auto corner = [&](float a, float b) {
            Vec3 point;
            Axis(point, across) = a;
            Axis(point, along) = b;
            Axis(point, out) = side * Axis(half, out);
            if (steps == 0) {
                Vec3 normal;
                Axis(normal, out) = side;
                // The same diagonal for all three faces that meet at a corner, whose normals
                // differ.
                const Vec3 hull{std::copysign(0.8f, point.x), std::copysign(0.8f, point.y), std::copysign(0.8f, point.z)};
                return Corner{point, normal, hull};
            }
            // The nearest point of the core gives both normal and place: over the flat part it
            // lies straight below, near edges it lies inwards. Neighbouring faces arrive at the
            // same points, which closes the seams. The bevel is at least 0.004 here, so the
            // difference has a length.
            const Vec3 centre = Clamped(point, core), normal = (point - centre).Normalised();
            return Corner{centre + normal * bevel, normal, normal};
        };
        const std::vector<float> u = lines(across), v = lines(along);
        for (size_t i = 0; i + 1 < u.size(); i++)
            for (size_t j = 0; j + 1 < v.size(); j++) {
                const Corner a = corner(u[i], v[j]), b = corner(u[i + 1], v[j]), c = corner(u[i + 1], v[j + 1]), d = corner(u[i], v[j + 1]);
                side > 0 ? Add(a, b, c, d) : Add(a, d, c, b);
            }
    }
}

// Positive when b is turned against the clock from a.
static float Turned(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Cuts a simple outline, given against the clock, into triangles, one corner after another.
static std::vector<std::array<int, 3>> CutIntoTriangles(const std::vector<Vec2>& points) {
    // Cuts off one ear after another, a corner whose triangle holds no other point, until three
    // points are left. An outline of n points gives n - 2 triangles of indices into `points`.
    std::vector<std::array<int, 3>> triangles;
    std::vector<int> left(points.size());
    for (size_t i = 0; i < left.size(); i++) left[i] = int(i);
    const auto isEar = [&](int a, int b, int c) {
        const Vec2 p = points[a], q = points[b], r = points[c];
        // Straight and inward corners are no ears.
        if (Turned(q - p, r - q) <= 1e-9f) return false;
        return std::none_of(left.begin(), left.end(), [&](int each) {
            const Vec2 x = points[each];
            const bool isInside = Turned(q - p, x - p) >= 0 && Turned(r - q, x - q) >= 0 && Turned(p - r, x - r) >= 0;
            return isInside && each != a && each != b && each != c;
        });
    };
    // A round that finds no ear ends the loop, so an outline that crosses itself leaves a part
    // uncut rather than running for ever.
    for (bool isCut = true; left.size() > 3 && isCut;) {
        isCut = false;
        for (size_t i = 0, count = left.size(); i < count && !isCut; i++) {
            const int a = left[(i + count - 1) % count], b = left[i], c = left[(i + 1) % count];
            if (!isEar(a, b, c)) continue;
            triangles.push_back({a, b, c});
            left.erase(left.begin() + long(i));
            isCut = true;
        }
    }
    if (left.size() == 3) triangles.push_back({left[0], left[1], left[2]});
    return triangles;
}

// The outline lies in x and y, the thickness along z; its edges are bevelled `depth` deep and `width` wide.
void SolidShape::Plate(std::vector<Vec2> outline, float depth, float width) {
    const int count = int(outline.size());
    float area = 0;
    for (int i = 0; i < count; i++) area += Turned(outline[i], outline[(i + 1) % count]);
    // The sum is twice the area, negative when given with the clock. The directions in `across`
    // and the ear test both count on the other way round.
    if (area < 0) std::reverse(outline.begin(), outline.end());

    std::vector<Vec2> across(count), corner(count), inner(count);
    for (int i = 0; i < count; i++) {
        const Vec2 way = outline[(i + 1) % count] - outline[i];
        across[i] = Vec2{way.y, -way.x}.Normalised();
    }
    for (int i = 0; i < count; i++) {
        // The tiny addition keeps the sum from being zero where an edge folds back on the one
        // before.
        const Vec2 middle = (across[(i + count - 1) % count] + across[i] + Vec2{1e-6f, 1e-6f}).Normalised();
        // Long enough to move both edges inwards by the full width: 1.41 at a right angle. The
        // limit keeps sharp points from shooting off, at about 2.6.
        corner[i] = middle / std::max(0.38f, Dot(middle, across[i]));
        inner[i] = outline[i] - corner[i] * width;
    }
    const float half = size.z / 2;
    depth = std::min(depth, half);
    const auto at = [](Vec2 p, float z) { return Vec3{p.x, p.y, z}; };
    // `inner` has the same indices as `outline`, so one cutting serves both faces; the rear one
    // only reverses the order.
    const auto triangles = CutIntoTriangles(inner);
    for (const float side : {-1.f, 1.f}) {
        const auto face = [&](int i) { return Corner{at(inner[i], side * half), {0, 0, side}, at(corner[i] * 0.6f, side * 0.9f)}; };
        for (const auto& [a, b, c] : triangles) side > 0 ? Add(face(a), face(b), face(c)) : Add(face(a), face(c), face(b));
        for (int i = 0; i < count && width > 0; i++) {
            const int next = (i + 1) % count;
            // The slope goes `width` inwards while it rises by `depth`, so swapping the two gives
            // the direction at right angles to it.
            const Vec3 normal = Vec3{across[i].x * depth, across[i].y * depth, side * width}.Normalised();
            const auto slope = [&](Vec2 p, float z, int of) { return Corner{at(p, z), normal, at(corner[of] * 0.8f, side * 0.7f)}; };
            const Corner a = slope(outline[i], side * (half - depth), i), b = slope(outline[next], side * (half - depth), next);
            const Corner c = slope(inner[next], side * half, next), d = slope(inner[i], side * half, i);
            side > 0 ? Add(a, b, c, d) : Add(a, d, c, b);
        }
    }
    // The wall fills what the two bevels leave: with a thickness of 0.2 and a depth of 0.03 it
    // reaches 0.07 to either side. Without a width there are no slopes and it takes all of it.
    const float rim = half - (width > 0 ? depth : 0);
    for (int i = 0; i < count && rim > 1e-4f; i++) {
        const int next = (i + 1) % count;
        const auto wall = [&](int of, float z) {
            return Corner{at(outline[of], z), at(across[i], 0), at(corner[of] * 0.8f, z > 0 ? 0.7f : -0.7f)};
        };
        Add(wall(i, -rim), wall(next, -rim), wall(next, rim), wall(i, rim));
    }
}

SolidShape::SolidShape(const Solid& solid) : shape(solid.shape), size(solid.size), toLocal(solid.pose.Inverse()) {
    if (shape == Solid::Shape::Box) {
        RoundBox(std::min(solid.bevel < 0 ? Smallest(size) * 0.18f : solid.bevel, Smallest(size) / 2));
    } else if (shape == Solid::Shape::Plate) {
        section = solid.outline;
        for (Vec2& point : section) point = {point.x * size.x, point.y * size.y};
        // Kept after its corners are cut, so Distance measures the outline that Plate builds.
        section = CutCorners(section, solid.smooth, true);
        const float depth = solid.bevel < 0 ? std::min(size.z / 2, 0.03f) : solid.bevel;
        // A negative edge means as wide as deep, a bevel of 45°.
        Plate(section, depth, solid.edge < 0 ? depth : solid.edge);
    } else {
        const int sides = solid.sides ? solid.sides : SidesFor(size.x);
        std::vector<Vec2> profile = ProfileOf(solid, sides);
        const bool hasEnds = profile.size() <= 2 || profile.front().x <= 0.0005f || profile.back().x <= 0.0005f;
        // A lathe outline that stays off the axis at both ends is closed to a ring. Adding 100 to
        // `smooth` keeps it open: 102 cuts corners with 2 and has ends.
        const bool isRing = shape == Solid::Shape::Lathe && !hasEnds && solid.smooth < 100;
        if (shape == Solid::Shape::Lathe) profile = CutCorners(profile, solid.smooth % 100, isRing);
        Turn(profile, isRing, sides, shape == Solid::Shape::Ball ? -1 : 0.62f);
        section = profile;
        // The turned body is measured as if it were round, with the mean of its two widths;
        // Distance scales its point to match.
        for (Vec2& point : section) point.x *= (size.x + size.z) / 2;
        if (!isRing && section.front().x > 0) section.insert(section.begin(), Vec2{0, section.front().y});
    }

    // Turned shapes have their taper in the profile already.
    const bool isTapered = solid.taper != 1 && (shape == Solid::Shape::Box || shape == Solid::Shape::Plate);
    for (Corner& corner : corners) {
        if (!isTapered) break;
        Vec3& p = corner.point;
        const float wide = Lerp(1, solid.taper, Clamp01(p.y / size.y + 0.5f)), slope = (solid.taper - 1) / size.y;
        const Vec3 n = corner.normal;
        // Must come before the point is widened, as it needs the old x and z. The part taken from
        // y tips the normal up where the solid narrows upwards.
        corner.normal = Vec3{n.x / wide, n.y - (p.x * n.x + p.z * n.z) * slope / wide, n.z / wide}.Normalised();
        p.x *= wide, p.z *= wide;
    }
    // After the taper, so that the normals fit the final triangles. The hull stays smooth.
    for (size_t i = 0; i < corners.size() && solid.isFlat; i += 3) {
        const Vec3 normal = Cross(corners[i + 1].point - corners[i].point, corners[i + 2].point - corners[i].point).Normalised();
        for (size_t k = 0; k < 3; k++) corners[i + k].normal = normal;
    }

    const Affine& pose = solid.pose;
    // A mirroring pose turns every triangle inside out; swapping two corners at the end turns them
    // back.
    const bool isMirrored = Dot(Cross(pose.x, pose.y), pose.z) < 0;
    bounds = NoBox;
    for (Corner& corner : corners) {
        corner = {pose.Point(corner.point), pose.Direction(corner.normal), pose.Direction(corner.hull)};
        Grow(bounds, corner.point);
    }
    for (size_t i = 0; i < corners.size() && isMirrored; i += 3) std::swap(corners[i + 1], corners[i + 2]);
}

// ---------------------------------------------------------------------------------------------------- distances

static float DistanceToOutline(const std::vector<Vec2>& outline, Vec2 point) {
    // Compares squares and takes one root at the end. The sign comes from counting the edges to
    // the right of the point: an odd number means inside. The outline closes from its last point
    // to its first.
    float nearest = 1e18f;
    bool isInside = false;
    for (size_t i = 0, before = outline.size() - 1; i < outline.size(); before = i++) {
        const Vec2 a = outline[i], b = outline[before], way = b - a, from = point - a;
        // The nearest place on the edge, held between its ends; the lower limit keeps doubled
        // points from dividing by zero.
        const Vec2 off = from - way * std::clamp(Dot(from, way) / std::max(Dot(way, way), 1e-9f), 0.f, 1.f);
        nearest = std::min(nearest, Dot(off, off));
        // The ends lie on different sides of the point's height, so way.y is not 0 here.
        if ((a.y > point.y) != (b.y > point.y) && point.x < a.x + way.x * (point.y - a.y) / way.y) isInside = !isInside;
    }
    return isInside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

float SolidShape::Distance(Vec3 point) const {
    const Vec3 p = toLocal.Point(point);
    if (shape == Solid::Shape::Box) {
        // Measured to the core, with the bevel taken off at the end: for a cube of 1 with bevel
        // 0.1, a point at x = 1 has q.x = 0.6 and comes out at 0.5.
        const Vec3 q{std::abs(p.x) - size.x / 2 + bevel, std::abs(p.y) - size.y / 2 + bevel, std::abs(p.z) - size.z / 2 + bevel};
        const Vec3 outside{std::max(q.x, 0.f), std::max(q.y, 0.f), std::max(q.z, 0.f)};
        return outside.Length() + std::min(std::max({q.x, q.y, q.z}), 0.f) - bevel;
    }
    if (shape == Solid::Shape::Ball) {
        const Vec3 r = size / 2, unit{p.x / r.x, p.y / r.y, p.z / r.z}, slope{unit.x / r.x, unit.y / r.y, unit.z / r.z};
        const float far = unit.Length(), steep = slope.Length();
        // Exact for a sphere, an estimate for other ellipsoids: radius 2 and a point 3 away give
        // 1.5 * 0.5 / 0.75 = 1. At the centre the slope vanishes, so the smallest radius stands
        // in.
        return steep < 1e-4f ? -Smallest(r) : far * (far - 1) / steep;
    }
    if (shape == Solid::Shape::Plate) {
        // Beside the outline and in front of the face are two separate distances: 0.3 and 0.4 make
        // 0.5, and inside the one nearer to the surface counts.
        const Vec2 off{DistanceToOutline(section, {p.x, p.y}), std::abs(p.z) - size.z / 2};
        return std::min(std::max(off.x, off.y), 0.f) + Vec2{std::max(off.x, 0.f), std::max(off.y, 0.f)}.Length();
    }
    const float wide = (size.x + size.z) / 2;
    return DistanceToOutline(section, {Vec2{p.x * wide / size.x, p.z * wide / size.z}.Length(), p.y});
}
