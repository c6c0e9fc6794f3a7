/*
 * These tests reach types, fields, methods and constructors by name through ReflectionUtils and
 * check how Lua values are fitted to the declared types. The fixture leaves a type name, an object
 * and short helper functions as globals, which the rows of the tests use. Methods that return
 * nothing are checked by what they log. Another test walks the binding tables from C++ and asks
 * the members there for their types.
 */
#include "tests/support/LuaTest.h"

namespace {

// GoogleTest builds a new fixture for each test, so the constructor's script runs again before
// every one of them.
class ReflectionTest : public LuaTest {
protected:
    // The object t is constructed with 7, which is where the sevens expected further down come
    // from. The string pieces join into a single line, so the space at the end of each is needed
    // to part the statements.
    ReflectionTest() {
        run("R = ReflectionUtils "
            "T = 'TestNamespace.TestReflection' "
            "new = R.GetConstructorInfo(T, 'System.Int32') "
            "t = new:Invoke(7) "
            "function call(name, ...) return R.GetMethodInfo(T, name):Invoke(t, ...) end "
            "function get(name) return R.GetValueInfo(T, name):GetValue(t) end "
            "function set(name, value) R.GetValueInfo(T, name):SetValue(t, value) end");
    }
};

// A short name works only while one type has it. TestReflection is listed twice, so the Try form
// gives nil, whereas the full name is found. A by-reference type is distinct from its plain type,
// and lists of different element types are distinct too. The enumeration's values come with -1
// last, the order they have when compared as unsigned numbers.
TEST_F(ReflectionTest, TypesAreFoundByName) {
    check({
        {"return TestReflection, package.loaded[T].name", "nil, TestReflection"},
        {"return R.ReflectionGetType(T) == R.ReflectionGetType(T)", "true"},
        {"return R.ReflectionTryGetType('TestReflection')", "nil"}, // it is in the list twice
        {"return R.ReflectionTryGetType('TestClass') == R.ReflectionGetType('TestNamespace.TestClass')",
         "true"},
        {"return R.ReflectionGetType('Nothing')", "Can not find type: Nothing", error},
        {"return R.ReflectionGetType('System.Int32&') == R.ReflectionGetType('System.Int32')", "false"},
        {"return R.MakeArrayType('System.Int32') == R.ReflectionGetType('System.Int32[]')", "true"},
        {"return R.MakeListType('System.Int32') == R.MakeListType('System.Int64')", "false"},
        {"return table.concat(R.GetEnumValues('BehaviorType'), ' ')", "0 1 2 3 4 5 6 7 -1"},
        {"return R.GetEnumValues(T)", "is no enumeration", error},
    });
    // The failed search by short name logs its candidates, here the same full name two times.
    EXPECT_TRUE(logged("Including:\nTestNamespace.TestReflection\nTestNamespace.TestReflection"));
}

// Numbers going into an integer are rounded, with halves going to the even neighbour: 2.5 is
// stored as 2 and 3.5 as 4. A nil becomes 0, a string isn't converted, and 3e9 is beyond the
// 32-bit maximum of 2147483647.
TEST_F(ReflectionTest, FieldsAndPropertiesAreReadAndWritten) {
    // Order matters: InstanceProperty keeps the 4 from the second row, and the later rows that
    // copy it into instanceField expect that number. ReflectionGetValue and _Get_ return a boxed
    // userdata, so ToString or Convert is applied to it, while GetValue hands back a plain number.
    check({
        {"return get('instanceField'), get('InstanceProperty')", "7, 0"},
        {"set('instanceField', 2.5) set('InstanceProperty', 3.5) return get('instanceField'), "
         "get('InstanceProperty')",
         "2, 4"},
        {"set('instanceField', nil) return get('instanceField')", "0"},
        {"set('instanceField', '5')", "System.String doesn't fit into System.Int32", error},
        {"set('instanceField', 3e9)", "OverflowException", error},
        {"get('nothing')", "Can not find field or property: nothing", error},
        {"local i = R.GetValueInfo(T, 'staticField') i:SetValue(5) return i:GetValue(), i.IsStatic",
         "5, true"},
        {"return R.TryGetValueInfo(R.ReflectionGetType(T), 'nothing')", "nil"},
        {"return type(R.ReflectionGetValue(t, 'instanceField'))", "userdata"},
        {"R.ReflectionSetValue(t, 'instanceField', R.Convert(R.ReflectionGetValue(t, 'InstanceProperty'), "
         "R.ReflectionGetType('System.Int32'))) return get('instanceField')",
         "4"},
        {"return t:_Get_('InstanceProperty'):ToString()", "4"},
        {"t:_Set_('instanceField', t:_Get_('InstanceProperty')) return get('instanceField')", "4"},
        {"return R.GetValueInfo('LuaReflection.LuaMethodInfo', 'IsStatic'):SetValue(t, true)",
         "Can not set read-only property: IsStatic", error},
        {"return R.GetValueInfo(T, 'instanceField').GetValue(t)", "nullobj call\nstack traceback:", error},
    });
}

// An out parameter isn't passed by the caller: InstanceFieldWithOut is called with nothing and
// matches an empty list of types. With a result, an out and a ref parameter,
// InstanceFieldWithRetOutRef expects one argument, the ref, and returns three values.
TEST_F(ReflectionTest, MethodsAreCalledWithValuesOfTheirTypes) {
    // A name with several overloads is ambiguous unless the types are given. TryGetMethodInfo
    // shows the three outcomes: a table of five for OverloadMethod, one userdata for a single
    // match and nil for none. The string overload is invoked without an object, so its first
    // argument is already the parameter.
    check({
        {"return call('InstanceFieldWithRef', 1)", "7"},
        {"return call('InstanceFieldWithOut')", "7"},
        {"return call('InstanceFieldWithRetOutRef', 0)", "7, 7, 7"},
        {"return call('InstanceFieldWithRetOutRef')",
         "'InstanceFieldWithRetOutRef' arguments number mismatch, 1 expected, got 0", error},
        {"call('Nothing')", "Can not find method: Nothing", error},
        {"call('OverloadMethod', 1)", "AmbiguousMatchException", error},
        {"return #R.TryGetMethodInfo(T, 'OverloadMethod'), type(R.TryGetMethodInfo(T, 'InstanceMethod')), "
         "R.TryGetMethodInfo(T, 'Nothing')",
         "5, userdata, nil"},
        {"for _, types in ipairs{'Int32', 'Int32&', 'Single', 'Double'} do "
         "R.GetMethodInfo(T, 'OverloadMethod', 'System.' .. types):Invoke(t, 0.5) end "
         "R.GetMethodInfo(T, 'OverloadMethod', 'System.String'):Invoke('s')",
         ""},
        {"return R.GetMethodInfo(T, 'OverloadMethod', 'System.Int32'):IsMatch('System.Int32'), "
         "R.GetMethodInfo(T, 'OverloadMethod', 'System.Int32'):IsMatch(), "
         "R.GetMethodInfo(T, 'InstanceFieldWithOut'):IsMatch()",
         "true, false, true"},
        {"return rawequal(call('ChainMethod1'), t)", "true"},
        {"return R.TryGetMethodInfo('System.Array', 'GetValue')", "nil"}, // looks at its arguments itself
        {"R.GetMethodInfo(T, 'StaticMethodWithStruct'):Invoke(R.GetMethodInfo(T, "
         "'CreateTestStruct'):Invoke())",
         ""},
        {"call('InstanceMethodWithClass', R.NewInstance('TestNamespace.TestReflection+TestClass', 'mine'))",
         ""},
        {"call('InstanceMethodWithClass', nil)", "NullReferenceException", error},
        {"call('InstanceMethodWithClass', t)", "doesn't fit into TestNamespace.TestReflection+TestClass",
         error},
        {"R.GetConstructorInfo(T, 'System.Int32', 'System.String')",
         "Can not find constructor: TestReflection(System.Int32,System.String,)", error},
        {"return R.GetMethodInfo('TestClass', 'ToDesc'):Invoke(TestClass.TestClass(), 1)",
         "TestNamespace.TestClass"},
        {"return R.GetMethodInfo('TestClass', 'Echo').Invoke(nil)", "nullobj call", error},
    });
    // The log tells which overload ran. The same 0.5 shows as 0 in the two integer overloads,
    // where the half goes to the even number, and stays 0.5 for float and double.
    for (const char* line :
         {"OverloadMethod(int i = 0)", "OverloadMethod(ref int i = 0)", "OverloadMethod(float f = 0.5)",
          "OverloadMethod(double d = 0.5)", "OverloadMethod(string s = 's')",
          "StaticMethodWithStruct(TestStruct ts = 'created by CreateTestStruct')",
          "InstanceMethodWithClass(TestClass tc = 'mine')"})
        EXPECT_TRUE(logged(line)) << line;
}

// Containers are made from type names, filled through their own Add method and passed to the
// overload of Sum that is chosen by type.
TEST_F(ReflectionTest, ArraysListsAndDictionariesAreMadeAndPassed) {
    run("I = 'System.Int32' "
        "function sum(value, type) return R.GetMethodInfo(T, 'Sum', type):Invoke(t, value) end "
        "list, dictionary = R.NewList(I), R.NewDictionary('System.String', I) "
        "function add(to, type, ...) R.GetMethodInfo(type, 'Add'):Invoke(to, ...) end");
    // Adding 1.6 and 3 to a list of integers stores 2 and 3, hence 5. The next row passes that
    // list where an array is declared and gets the same sum, and the last one does so with
    // TestIntArray, which returns a userdata here but a Lua table when called directly. The
    // dictionary sums 4 + 5 = 9, and its key a is then refused a second time.
    check({
        {"return sum(R.NewArray(I, 3), R.MakeArrayType(I)), sum(R.NewArray(I, 'x'), R.MakeArrayType(I))",
         "0, 0"},
        {"local L = R.MakeListType(I) add(list, L, 1.6) add(list, L, 3) return sum(list, L)", "5"},
        {"return R.GetMethodInfo(T, 'Sum', R.MakeArrayType(I)):Invoke(t, list)", "5"},
        {"local D = R.MakeDictionaryType('System.String', I) add(dictionary, D, 'a', 4) add(dictionary, D, "
         "'b', 5) "
         "return sum(dictionary, D)",
         "9"},
        {"add(dictionary, R.MakeDictionaryType('System.String', I), 'a', 1)",
         "there is an entry for a already\nstack traceback:", error},
        {"local v = R.GetMethodInfo('TestClass', 'TestIntArray'):Invoke('', list, '') "
         "return type(v), sum(v, R.MakeArrayType(I))",
         "userdata, 5"},
    });
}

// Types are looked up by calling the functions stored in each shape, so the loop also proves that
// these calls work for every row that has a shape.
TEST_F(ReflectionTest, EveryBoundMemberCanTellItsTypes) {
    for (const LuaInterface::ClassTable& table : Bindings::allClasses())
        for (const LuaInterface::Row& row : table.rows) {
            // Some rows carry no shape and so have no types to tell.
            if (!row.shape) continue;
            for (const auto& parameter : row.shape->parameters)
                EXPECT_FALSE(parameter.type().fullName.empty()) << row.name;
            // The result function may be empty and must be tested before it is called.
            if (row.shape->result) {
                EXPECT_FALSE(row.shape->result().fullName.empty()) << row.name;
            }
        }
}

// Make takes the high half first: Make(1, 2) is 1 * 2^32 + 2 = 4294967298. Inverting 0 sets all 64
// bits, and masking that with Make(0, 7) leaves 7. The type has no global table, so reflection is
// the way a script gets to it.
TEST_F(ReflectionTest, UnsignedValuesOf64BitsAreReachedByIt) {
    check({
        {"function u(name, ...) return R.GetMethodInfo('LuaUInt64', name):Invoke(...) end "
         "return u('ToDouble', u('Make', 1, 2)), u('ToDouble', u('And', u('Not', u('FromDouble', 0)), "
         "u('Make', 0, 7)))",
         "4294967298, 7"},
        {"return LuaUInt64", "nil"},
    });
}

} // namespace
