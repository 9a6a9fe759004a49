/*
 * Checks the helpers for numbers, vectors, rotations, bounds, curves, colours and random draws
 * against values worked out by hand or against each other. The tests share no state, so their
 * order does not matter. Exact comparison stands where a result must be hit exactly, and a
 * tolerance where float rounding may creep in.
 */
#include "Engine/Base/Bounds.h"
#include "Engine/Base/Curve.h"
#include "Engine/Base/Gradient.h"
#include "Engine/Base/Matrix4.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Records.h"
#include "Support/Matchers.h"

#include <set>

using namespace Engine;
using Testing::IsNear;

TEST(Math, EveryRoundingKeepsItsRule)
{
    struct Case
    {
        double Value;
        int Even, Away, Up, Truncated;
    };
    // Converting a double beyond the range of int, or NaN, is undefined in C++, so the helpers
    // must catch both: too large gives the largest int and NaN gives 0.
    constexpr int Largest = std::numeric_limits<int>::max();
    for (const Case& row : {Case{2.5, 2, 3, 3, 2},
                            {3.5, 4, 4, 4, 3},
                            {-2.5, -2, -3, -2, -2},
                            {1e20, Largest, Largest, Largest, Largest},
                            {NAN, 0, 0, 0, 0}})
    {
        SCOPED_TRACE(row.Value);
        EXPECT_EQ(Math::RoundToInt(row.Value), row.Even);
        EXPECT_EQ(Math::RoundHalfAwayToInt(row.Value), row.Away);
        EXPECT_EQ(Math::CeilToInt(row.Value), row.Up);
        EXPECT_EQ(Math::TruncateToInt(row.Value), row.Truncated);
    }
}

TEST(Math, SmoothingTakesTheShortWayWithoutOvershootAndSurvivesAStandingClock)
{
    float velocity = 0;
    // No time passes here, so the angle must stay at 10 instead of turning into NaN through a
    // division by zero.
    float angle = Math::SmoothDampAngle(10, 200, velocity, 0.2f, 0);
    EXPECT_EQ(angle, 10);
    for (int step = 0; step < 100; ++step)
    {
        const float next = Math::SmoothDampAngle(angle, 200, velocity, 0.2f, 0.02f);
        // From 10 to 200 is 190 degrees upwards but only 170 downwards, so the angle falls towards
        // -160, the same heading as 200. A rise would mean that it had overshot and was coming
        // back.
        ASSERT_LE(next, angle);
        angle = next;
    }
    EXPECT_NEAR(angle, -160, 0.01f);
}

// Without a usable length there is nothing to divide by, so each of these has a fixed answer
// instead of NaN.
TEST(Vector3, TinyVectorsHaveNoDirection)
{
    EXPECT_EQ(Vector3(1e-5f, 0, 0).Normalized(), Vector3::Zero);
    EXPECT_EQ(Angle(Vector3::Zero, Vector3::Up), 0);
    EXPECT_EQ(Project(Vector3::One, Vector3::Zero), Vector3::Zero);
    EXPECT_EQ(Quaternion::LookRotation(Vector3::Zero), Quaternion::Identity);
}

TEST(Quaternion, SpaceIsLeftHandedWithHeadingOutermost)
{
    EXPECT_THAT(Quaternion::FromEuler(0, 90, 0) * Vector3::Forward, IsNear(Vector3::Right));
    EXPECT_THAT(Quaternion::FromEuler(90, 0, 0) * Vector3::Forward, IsNear(Vector3::Down));
    // Roll comes first, then pitch, then heading: right goes to up, up to forward, and forward
    // back to right. The opposite order would end at left.
    EXPECT_THAT(Quaternion::FromEuler(90, 90, 90) * Vector3::Right, IsNear(Vector3::Right));
    EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward, Vector3::Left, Vector3::Up), -90);
    // Angles come back from 0 up to 360, so -20 returns as 340 and -30 as 330.
    EXPECT_THAT(Quaternion::FromEuler(-20, -30, 40).ToEuler(), IsNear(Vector3{340, 330, 40}));
}

TEST(Quaternion, AllFormsOfARotationAgree)
{
    Random random(1);
    // The hard cases come first: at a pitch of 90 or -90 heading and roll turn about the same
    // axis, and at half turns an axis or a sign is easily lost.
    std::vector<Vector3> angles = {{90, 30, 10}, {-90, 30, 10}, {0, 180, 0}, {180, 0, 0}, {0, 0, 180}, {}};
    while (angles.size() < 200)
        angles.push_back(random.PointInBall() * 360);
    for (const Vector3 euler : angles)
    {
        const Quaternion rotation = Quaternion::FromEuler(euler);
        const Vector3 forward = rotation * Vector3::Forward;
        const auto [degrees, axis] = rotation.ToAngleAxis();
        // The rotations are compared, not the angles, since several triples of angles describe the
        // same rotation.
        EXPECT_THAT(Quaternion::FromEuler(rotation.ToEuler()), IsNear(rotation));
        EXPECT_THAT(Quaternion::FromAngleAxis(degrees, axis), IsNear(rotation));
        EXPECT_THAT(Quaternion::LookRotation(forward, rotation * Vector3::Up), IsNear(rotation));
        // Only the direction of forward is compared, because FromTo does not know the roll about
        // it.
        EXPECT_THAT(Quaternion::FromTo(Vector3::Forward, forward) * Vector3::Forward, IsNear(forward));
        // The angles serve here as an arbitrary position. The point of ones becomes {1, 2, 3}
        // through the scale, is then rotated and moved last.
        EXPECT_THAT(Matrix4::FromPose(euler, rotation, {1, 2, 3}).TransformPoint(Vector3::One),
                    IsNear(euler + rotation * Vector3{1, 2, 3}));
        EXPECT_NEAR(Angle({}, Slerp({}, rotation, 0.25f)), Angle({}, rotation) / 4, 0.01f);
    }
}

TEST(Matrix4, InvertsAlsoAPerspective)
{
    Matrix4 matrix = Matrix4::FromPose({1, 2, 3}, Quaternion::FromEuler(10, 20, 30), {2, 3, 4});
    for (int column = 0; column < 4; ++column)
        matrix.At(3, column) = 0.1f * column - 0.7f;
    const Matrix4 product = matrix.Inverse() * matrix;
    for (int index = 0; index < 16; ++index)
        EXPECT_NEAR(product.At(index / 4, index % 4), Matrix4::Identity.At(index / 4, index % 4), 1e-4f);
}

TEST(Bounds, FollowsAPoseAndStopsRays)
{
    const Bounds box =
        Bounds{{}, {2, 4, 6}}.Transformed(Matrix4::FromPose({10, 0, 0}, Quaternion::FromEuler(0, 90, 0)));
    // The quarter turn swaps the sizes along X and Z, so the box is 6 x 4 x 2 around X = 10 and
    // starts at 10 - 3 = 7. Its top is at 2, which is why the ray at height 3 misses.
    EXPECT_THAT(box.Min(), IsNear(Vector3{7, -2, -1}));
    EXPECT_NEAR(box.Cast({{}, Vector3::Right}).value(), 7, 1e-4f);
    EXPECT_FALSE(box.Cast({{}, Vector3::Left}));
    EXPECT_FALSE(box.Cast({{0, 3, 0}, Vector3::Right}));
}

TEST(Curve, IsCubicBetweenKeysAndLevelOutside)
{
    const Curve ease = Curve::Ease(1, 10, 3, 20);
    EXPECT_EQ(ease.Evaluate(0), 10);
    // A quarter of the way gives 3 * 0.25² - 2 * 0.25³ = 0.15625 of the rise of 10.
    EXPECT_FLOAT_EQ(ease.Evaluate(1.5f), 11.5625f);
    EXPECT_EQ(ease.Evaluate(9), 20);
    // The keys are given out of order and have to be sorted: half a second after the key at 2, a
    // slope of -4 has taken 8 down to 6.
    EXPECT_FLOAT_EQ(Curve::Linear({{4, 0}, {0, 0}, {2, 8}}).Evaluate(2.5f), 6);
    // An infinite tangent makes a step, so the value stays at 1 until the next key.
    EXPECT_EQ(Curve({{0, 1, 0, Math::Infinity}, {1, 2}}).Evaluate(0.9f), 1);
    EXPECT_EQ(Curve().Evaluate(1), 0);
}

TEST(Curve, IsShortToWriteInFiles)
{
    // Keys of two numbers are joined by straight lines, while four numbers also give the tangents.
    // So 0.5 lies on a line of slope 4, and 3.25 on a level ease from 0 to 1.
    const Curve curve = Records::FromText<Curve>("[[0, 0], [2, 8], [3, 0, 0, 0], [4, 1, 0, 0]]");
    EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), 2);
    EXPECT_FLOAT_EQ(curve.Evaluate(3.25f), 0.15625f);
    EXPECT_EQ(Records::FromText<Curve>(Records::ToText(curve)), curve);
    for (const char* text : {"[[]]", "[[0, 1, 2]]", "[[1, 0], [0, 0]]"})
        EXPECT_THROW(Records::FromText<Curve>(text), JsonError) << text;
}

TEST(Color, ParsesAndBlends)
{
    EXPECT_EQ(Color::Parse("#ff8000c0")->ToHex(), "#FF8000C0");
    EXPECT_EQ(Color::Parse("#f00"), Color::Red);
    // The last text has the right length, but a number parser would accept its sign.
    for (const char* text : {"", "#", "ff0000", "#ff00g0", "#12345", "#-10000"})
        EXPECT_FALSE(Color::Parse(text)) << text;
    EXPECT_EQ(Color::FromHsv(1.0f / 6, 1, 1).ToHex(), "#FFFF00");
    EXPECT_EQ(Gradient(Color::Black, Color::White).Evaluate(0.5f), Color::Gray);
    EXPECT_EQ(Gradient(Color::Black, Color::White).Evaluate(-1), Color::Black);
}

TEST(Random, RepeatsWithItsSeedAndCoversItsRange)
{
    Random random(7);
    Random twin(7);
    std::set<int> numbers;
    std::set<std::vector<int>> orders;
    for (int draw = 0; draw < 100; ++draw)
    {
        EXPECT_EQ(random.Value(), twin.Value());
        std::vector<int> order{1, 2, 3};
        // A new generator for each seed shows that neighbouring seeds already differ in their
        // first draws: all six orders of three numbers must turn up.
        Random other(draw);
        other.Shuffle(order);
        orders.insert(order);
        // The upper end is left out, so 2 is never drawn. An empty range, as below, returns its
        // start.
        numbers.insert(other.Range(-1, 2));
    }
    EXPECT_THAT(numbers, testing::ElementsAre(-1, 0, 1));
    EXPECT_EQ(orders.size(), 6u);
    EXPECT_EQ(random.Range(3, 3), 3);
}
