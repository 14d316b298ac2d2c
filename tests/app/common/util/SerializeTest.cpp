/*
 * Checks that tables survive being written as text and read back, and that two readers differ in
 * what they take: the strict one accepts just the form the writer makes, the other also reads data
 * scripts written by hand. The sphere test joins both worlds, as its mesh is written as a script
 * and read again.
 */
#include "app/common/util/serialize.h"
#include "app/common/primitive/utilPrimitive.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Value;

TEST(Serialize, WhatIsWrittenComesBack)
{
	// All byte values, among them zero, quotes and line ends, which need care inside a quoted
	// text.
	std::string bytes;
	for (int i = 0; i < 256; i++)
		bytes += static_cast<char>(i);
	// INT64_MAX has no exact double, so it comes back equal only if whole numbers are kept whole.
	Value table = Value::table(
		{{"ok", true}, {3, -0.25}, {"say \"hi\"\n", bytes}, {"big", INT64_MAX}, {"list", Value::list({1, Value::list({"x"})})}});
	std::string text = util::serialize(table);
	EXPECT_EQ(util::unserialize(text), table) << text;
	EXPECT_EQ(util::serialize(Value::table()), "{}");
	EXPECT_EQ(util::serialize(Value::list({1, "a", 0.5})), "{[1]=1,[2]=\"a\",[3]=0.5}");
}

TEST(Serialize, RefusesWhatItCantWrite)
{
	Value loop = Value::table();
	loop.set("self", loop);
	EXPECT_THROW(util::serialize(loop), std::invalid_argument);
	loop.clear(); // or it would never be freed
	engine::ValueFunction function = [](const engine::ValueList &) { return Value(); };
	EXPECT_THROW(util::serialize(Value::list({function})), std::invalid_argument);
	// The same list twice is no loop. It is written out twice, so a check must look at the
	// enclosing tables, not at all those seen before.
	Value twice = Value::list({1});
	EXPECT_EQ(util::serialize(Value::list({twice, twice})), "{[1]={[1]=1},[2]={[1]=1}}");
}

TEST(Serialize, RefusesEveryOtherText)
{
	// Some of these are valid Lua, such as {1,2} or {a=1}, but not in the writer's form with its
	// bracketed keys.
	for (const char *text : {"", "1", "\"a\"", "os.exit()", "{[1]=os.exit()}", "{[1]=1", "{[1]=1}}", "{1,2}", "{a=1}", "{[{}]=1}",
							 "{[1]=nil}", "{[1]=\"a\\q\"}", "{[1]=\"a", "{[1]=0x10}", "{[1]=1e999}", "{[1]=1--2\n}",
							 "{[1]=function() end}", "{[1]=1}\nos.exit()"}) {
		std::string error;
		EXPECT_TRUE(util::unserialize(text, &error).isNothing()) << text;
		EXPECT_FALSE(error.empty()) << text;
	}
	// So deep a nesting must end in an error before it uses up the stack.
	std::string deep(100000, '{'), error;
	EXPECT_TRUE(util::unserialize(deep, &error).isNothing());
}

TEST(Serialize, ReadsDataScripts)
{
	Value map = util::readTableText("--[[ two\nlines ]]\nlocal map = {\n\tname = 'one', -- first\n\t{x = 1, y = -2.5,}; {x = "
									"3},\n\t[7] = {},\n}\n\nreturn map\n");
	EXPECT_EQ(map["name"], "one");
	// Items without a key are counted from 1 by themselves; the named one before them takes no
	// number.
	EXPECT_EQ(map[1]["y"], -2.5);
	EXPECT_EQ(map[2]["x"], 3);
	EXPECT_TRUE(map[7].isTable());

	std::string error;
	EXPECT_TRUE(util::readTableText("local a = {\n1,\nprint(2)}\nreturn a", &error).isNothing());
	// Lines count from 1 over the whole text, and print stands after the second line end.
	EXPECT_EQ(error, "line 3: no value: print");
	EXPECT_TRUE(util::readTableText("local a = {}", &error).isNothing());
}

TEST(Sphere, LooksOutwardsAndComesBackFromItsText)
{
	MeshData ball = createSphere(2, 4);
	// Four steps each way give 5 * 5 vertices and 4 * 4 * 2 triangles, with three numbers for
	// each.
	EXPECT_EQ(ball.vertices.size(), 25u * 3);
	ASSERT_EQ(ball.triangles.size(), 32u * 3);
	auto vertex = [&](int i) { return math::Vec3(ball.vertices[i * 3], ball.vertices[i * 3 + 1], ball.vertices[i * 3 + 2]); };
	// The last vertex of a ring repeats its first, which closes the seam.
	EXPECT_TRUE(vertex(9).equals(vertex(5)));
	EXPECT_TRUE(vertex(24).equals({0, 2, 0}));
	for (size_t i = 0; i < ball.triangles.size(); i += 3) {
		math::Vec3 a = vertex(ball.triangles[i]), b = vertex(ball.triangles[i + 1]), c = vertex(ball.triangles[i + 2]);
		math::Vec3 outwards = a.clone().add(b).add(c);
		// The corners' sum points away from the centre, so a positive product means the triangle's
		// front faces outwards.
		EXPECT_GT(b.subtract(a).cross(c.subtract(a)).dot(outwards), -1e-9); // those at the poles are flat
	}

	Value read = util::readTableText(utilPrimitive::strHeadInfo(ball, "ball") + utilPrimitive::strMeshData(ball));
	EXPECT_EQ(read["triangles"].size(), ball.triangles.size());
	// Keys start at 1, so 2 is the height of the first vertex, at the lower pole.
	EXPECT_EQ(read["vertices"][2], -2);
	EXPECT_EQ(read["is3d"], true);
}
