#include "bindings/util/math/module.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "util/math/AnimationCurve.h"
#include "util/math/Bounds.h"
#include "util/math/Math.h"
#include "util/math/Ray.h"
#include "util/math/RectOffset.h"

using namespace OmbraEngine;

namespace {

class MathScripts : public LuaTest<Bindings::utilMathModule> {
protected:
    MathScripts() {
        giveValue("box", Bounds{{0, 0, 10}, {1, 2, 3}});
        giveValue("ray", Ray({}, Vector3::forward()));
        give("margins", make<RectOffset>(1, 2, 3, 4).get());
    }
    template <class V> void giveValue(const char* name, V value) { give(name, make<Box<V>>(value).get()); }
};

TEST_F(MathScripts, PropertiesReadBack) {
    for (const std::string& chunk : {
             eachPair(Matrix4x4::Type, "Matrix4x4.get_zero()", {.skipped = "transpose rotation lossyScale"}),
             eachPair(Quaternion::Type, "Quaternion.get_identity()", {.skipped = "eulerAngles"}),
             eachPair(Color::Type, "Color.Color()", {.skipped = "gamma linear grayscale"}),
             eachPair(Bounds::Type, "box", {.linked = "center min max, size extents min max"}),
             eachPair(Ray::Type, "ray", {.values = "direction = v3(1, 0, 0)"}),
             eachPair(RectOffset::Type, "margins",
                      {.linked = "left horizontal, right horizontal, top vertical, bottom vertical"}),
             eachPair(AnimationCurve::Type, "AnimationCurve.AnimationCurve()", {.skipped = "keys"}),
         })
        EXPECT_EQ(run(chunk), "");
}

TEST_F(MathScripts, Matrices) {
    run("M = Matrix4x4 move, grow = M.Translate(v3(1, 2, 3)), M.expand_Scale(2, 2, 2)");
    check({
        {"return (move * grow):expand_MultiplyPoint(1)", "3, 2, 3"},
        {"return (grow * move):MultiplyPoint3x4(v3(1, 0, 0))", "Vector3(4, 4, 6)"},
        {"return move:get_m13(), M.op_Multiply_2(move, v4(1, 1, 1, 2))", "2, Vector4(3, 5, 7, 2)"},
        {"return move * v4(1, 1, 1, 1)", "#2", error},
        {"return M.Inverse(nil)", "OmbraEngine.Matrix4x4 expected, got nil", error},
        {"return M.get_inverse(nil)", "userdata expected", error},
        {"a, b = M.get_identity(), M.get_identity() b:set_m00(1.000001) "
         "return a == b, M.op_Inequality(a, b), a:Equals(b), a:Equals(nil), a == move",
         "true, false, false, false, false"},
        {"b:set_m00(1) b:set_m01(-1 / math.huge) "
         "return a:Equals(b), a:GetHashCode() == b:GetHashCode(), a:GetHashCode() == move:GetHashCode()",
         "true, true, false"},
        {"local same, turned = a, a:get_transpose() a:SetRow(0, v4(1, 2, 3, 4)) "
         "return same:GetColumn(3), turned:get_isIdentity()",
         "Vector4(4, 0, 0, 1), true"},
        {"a:SetRow(4, v4())", "not 4", error},
        {"a:GetColumn(-1)", "not -1", error},
        {"a:expand_SetTRS(1, 2, 3, 0, 0, 0, 1, 2, 2, 2) return a == move * grow", "true"},
        {"local p = M.Frustum(-1, 2, -3, 4, 1, 9) return M.Frustum_2(p:get_frustumPlanes()) == p", "true"},
    });
}

TEST_F(MathScripts, Rotations) {
    run("Q = Quaternion a, b = Q.Quaternion(0.5, 0.5, 0.5, 0.5), Q.Quaternion(1, 0, 0, 0)");
    check({
        {"return (a * b):ToString(), (b * a):ToString()", "(0.5, 0.5, -0.5, -0.5), (0.5, -0.5, 0.5, -0.5)"},
        {"return Q.expand__MultiplyQuaternion(0.5, 0.5, 0.5, 0.5, 1, 0, 0, 0)", "0.5, 0.5, -0.5, -0.5"},
        {"return a * v3(1, 2, 3), Q.expand_MultiplyVector(0.5, 0.5, 0.5, 0.5, 1, 2, 3)",
         "Vector3(3, 1, 2), 3, 1, 2"},
        {"return Q.expand_MultiplyVector(0, 0, 0, 1, 1, 2)", "#7", error},
        {"return a * 2", "Quaternion_mul #2 must be Quaternion or table", error},
        {"return a * Color.get_red()", "OmbraEngine.Quaternion expected, got OmbraEngine.Color", error},
        {"return 2 * a", "userdata expected", error},
        {"return nil * a", "userdata expected", error},
        {"return Q.get_identity() == Q.get_identity()", "false"},
        {"b:SetLookRotationEx(v3(1, 0, 0), v3(0, 0, 1)) return Q.Angle(a, b) < 1e-3", "true"},
        {"b:expand_set_eulerAngles(0, 90) return Q.Angle(b, Q.LookRotation(v3(1, 0, 0))) < 1e-3", "true"},
    });
}

TEST_F(MathScripts, Colors) {
    run("function channels(c) return c:get_r(), c:get_g(), c:get_b(), c:get_a() end");
    check({
        {"return channels(Color.Color())", "0, 0, 0, 0"},
        {"return channels(Color.Color(0.5))", "0.5, 0.5, 0.5, 0.5"},
        {"return channels(Color.Color(1, 0.5))", "1, 0.5, 0.5, 0.5"},
        {"return channels(Color.Color('0.5', 'x', nil))", "0.5, 0, 0, 1"},
        {"return channels(Color.Color(2, -1, 0, 0.25, 7))", "2, -1, 0, 0.25"},
        {"local c = Color.get_cyan() Color.Color(c, 5):set_g(0) return channels(Color.Color(c))",
         "0, 1, 1, 1"},
        {"return Color.Color(box)", "OmbraEngine.Color expected, got OmbraEngine.Bounds", error},
        {"return channels(Color.ColorFromInt(0xFFFF0000))", "1, 0, 0, 1"},
        {"return channels(Color.ColorFromInt(-16711936))", "0, 1, 0, 1"},
        {"return channels(Color.ColorFromInt(2^32 + 255.9))", "0, 0, 1, 0"},
        {"return channels(Color.ColorFromInt(0 / 0))", "0, 0, 0, 0"},
        {"local c = Color.Color(0.5, 0.02, 1, 0.5):get_linear() return c:ToString(), "
         "c:get_gamma():ToString()",
         "(0.214, 0.002, 1.000, 0.500), (0.500, 0.020, 1.000, 0.500)"},
    });
}

TEST_F(MathScripts, BoxesRaysAndMargins) {
    giveValue("twin", Bounds{{0, 0, 10}, {1, 2, 3}});
    check({
        {"return box == twin, Bounds.op_Inequality(box, twin), box:Equals(twin), box:Equals(ray)",
         "true, false, true, false"},
        {"return box:IntersectsRay_2(ray)", "true, 7"},
        {"ray:set_direction(v3(5, 0, 0)) return ray:GetPoint(2), box:IntersectsRay_2(ray)",
         "Vector3(2, 0, 0), false, 0"},
        {"return box:ClosestPoint(v3(4, 1, 3)), box:expand_SquaredDistance(4, 1, 3)", "Vector3(1, 1, 7), 25"},
        {"box:expand_SetCorners(0, 0, 0, 2) box:Expand(2) box:Expand_2(v3(0, 4, 0)) return box:get_max()",
         "Vector3(3, 3, 1)"},
        {"box:Include(v3(-5, 0, 0)) box:Include_2(twin) return box:get_min(), box:get_max()",
         "Vector3(-5, -3, -1), Vector3(3, 3, 13)"},
        {"return twin:ToString_2('F0'), twin:ToString_2(nil) == twin:ToString()",
         "center (0, 0, 10), extents (1, 2, 3), true"},
        {"return ray:ToString_2('0.00')", "from (0.00, 0.00, 0.00) along (1.00, 0.00, 0.00)"},
        {"return ray:ToString_2('{}')", "is no format", error},
        {"return ray:ToString_2('F2000000000')", "is no format", error},
        {"local outer = margins:Enlarge(rect(0, 0, 10, 10)) return outer, margins:Reduce(outer)",
         "Rect(-1, -4, 13, 17), Rect(0, 0, 10, 10)"},
        {"margins:set_left(2^31 - 1) return margins:get_horizontal()", "-2147483647"},
    });
}

TEST_F(MathScripts, Curves) {
    run("c = AnimationCurve.Linear(1, 10, 3, 30) far = AnimationCurve.Constant(5, 6, 0):get_keys()[1]");
    check({
        {"return c:Evaluate(0), c:Evaluate(1.5), c:Evaluate(1 / 0)", "10, 15, 30"},
        {"c:set_wrapModeBefore(WrapMode.PingPong) c:set_wrapModeAfter(WrapMode.Loop) "
         "return c:Evaluate(0.5), c:Evaluate(-1.5), c:Evaluate(7.5), c:Evaluate(3), c:Evaluate(1 / 0)",
         "15, 25, 15, 30, 10"},
        {"return AnimationCurve.EaseInOut(0, 0, 4, 32):Evaluate(1), "
         "AnimationCurve.AnimationCurve():Evaluate(1)",
         "5, 0"},
        {"return c:AddKey(2, 20), c:AddKey(2, 0), c:Evaluate(2.25)", "1, -1, 22.5"},
        {"return c:MoveKey(0, far), c:MoveKey(0, far), c:MoveKey(2, far), c:get_keyCount()", "2, -1, 2, 3"},
        {"c:RemoveKey(3)", "has no key 3", error},
        {"c:AddKey(0 / 0, 1)", "can't be at the time", error},
        {"c:set_keys{far, 5}", "userdata expected", error},
        {"local k = c:get_keys() c:set_keys{k[3], k[1]} return #k, c:Evaluate(2), c:Evaluate(5)", "3, 20, 0"},
        {"c:set_keys() return c:get_keyCount()", "0"},
    });
}

TEST_F(MathScripts, RecordsWithoutATableAreReadByReflection) {
    giveValue("pixel", Color32{1, 2, 3, 4});
    check({
        {"return pixel:_Get_('b'):ToString(), Color32", "3, nil"},
        {"return AnimationCurve.Linear(0, 0, 2, 6):get_keys()[2]:_Get_('inTangent'):ToString()", "3"},
    });
}

} // namespace
