/*
 * Checks the binary protocol from the bottom up: records as bytes, the packing of zeros, messages
 * with their sessions, the schema's error messages and the cutting of a stream into packages. A
 * small schema given as text serves most tests. Records are compared with fixed bytes as well as
 * with their own way back, since an encoder and decoder with the same mistake would still agree
 * with each other. Client and server hosts remember open sessions, so the order of the calls
 * matters in the message test.
 */
#include "engine/net/Wire.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "support/Complaints.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

// Turns pairs of hex digits into bytes. Spaces may stand between pairs, not inside one.
std::string bytesOf(std::string_view hex)
{
	std::string bytes;
	for (size_t i = 0; i + 1 < hex.size(); i += hex[i] == ' ' ? 1 : 2)
		if (hex[i] != ' ')
			bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
	return bytes;
}

// Gaps between tags, up to 900, make the encoder write skips. gear is a table keyed by each item's
// id, and power keeps two decimals.
const char *schemaText = R"(# what the tests send
.package { type 0 : integer  session 1 : integer  ud 2 : integer }
.Hero {
	id 0 : integer  name 1 : string  gear 5 : *Item(id)  power 7 : integer(2)  friends 900 : *Hero
	.Item { id 0 : integer  count 1 : integer }
}
.Texts { name 0 : string  level 1 : integer  won 2 : boolean  gold 5 : integer }
.Lists { a 0 : *integer  b 2 : *string  c 3 : *boolean  d 4 : *double  e 5 : binary  f 6 : double }
.Numbers { a 0 : *integer  b 1 : integer  c 2 : integer  d 3 : integer }
.Body { name 0 : string  count 1 : integer }
heroLevelUp 12 { request Body  response { hero 0 : Hero } }
logout 13 { response nil }
push heroSync 14 { heroInfos 0 : *Hero }
)";

std::shared_ptr<const Schema> schema()
{
	auto read = std::make_shared<const Schema>(std::vector<Schema::Source>{{"test", schemaText}});
	EXPECT_EQ(read->errors(), std::vector<std::string>());
	return read;
}

} // namespace

TEST(Wire, BytesAreThoseOfTheServer)
{
	auto types = schema();
	struct Case {
		const char *record;
		Value value;
		const char *hex;
	};
	const Case cases[] = {
		{"Texts", Value::table({{"name", "Mira"}, {"level", 7}, {"won", true}, {"gold", 70000}}),
		 "05 00 00 00 10 00 04 00 03 00 00 00 04 00 00 00 4d 69 72 61 04 00 00 00 70 11 01 00"},
		{"Lists", Value::table({{"a", Value::list({1, 2, 70000})}, {"b", Value::list({"a", "bc"})}}),
		 "03 00 00 00 01 00 00 00 0d 00 00 00 04 01 00 00 00 02 00 00 00 70 11 01 00 0b 00 00 00 01 00 00 00 61 02 00 00 00 62 "
		 "63"},
		{"Numbers", Value::table({{"a", Value::list({1, int64_t(1) << 40})}, {"b", -1}, {"c", 32766}, {"d", 32767}}),
		 "04 00 00 00 00 00 fe ff 00 00 11 00 00 00 08 01 00 00 00 00 00 00 00 00 00 00 00 00 01 00 00 04 00 00 00 ff ff ff ff "
		 "04 00 00 00 ff "
		 "7f 00 00"},
	};
	for (auto &[name, value, hex] : cases) {
		auto &record = *types->record(name);
		EXPECT_EQ(toHex(encodeRecord(record, value)), toHex(bytesOf(hex))) << name;
		auto read = decodeRecord(record, bytesOf(hex));
		EXPECT_TRUE(read) << read.error;
		EXPECT_EQ(read.value, value) << read.value.dump();
	}
	WireHost host(types, WireHost::Side::client);
	std::string package = host.message("heroLevelUp", Value::table({{"name", "kingdom"}, {"count", 42}}), 3);
	// Each group of eight bytes starts with a byte whose bits, lowest first, mark the bytes that
	// aren't zero. 55 stands for 02 00 1a 00 08 00 02 00: two fields, type (12+1)*2, session
	// (3+1)*2, and the start of the body. 7f is followed by the seven letters of the name, and the
	// eighth byte is filling.
	EXPECT_EQ(toHex(package), toHex(bytesOf("55 02 1a 08 02 14 56 07 7f 6b 69 6e 67 64 6f 6d")));
}

TEST(Wire, EveryKindComesBack)
{
	auto types = schema();
	Value lists = Value::table({{"a", Value::list()},
								{"c", Value::list({true, false})},
								{"d", Value::list({1.5, -2.25})},
								{"e", std::string("\0\xff\0", 3)},
								{"f", 1e300}});
	EXPECT_EQ(decodeRecord(*types->record("Lists"), encodeRecord(*types->record("Lists"), lists)).value, lists);
	Value gear = Value::table({{4, Value::table({{"id", 4}, {"count", 9}})}, {11, Value::table({{"id", 11}})}});
	Value hero = Value::table(
		{{"id", 1}, {"gear", gear}, {"power", 12.34}, {"friends", Value::list({Value::table({{"id", 2}, {"power", -0.5}})})}});
	Value back = decodeRecord(*types->record("Hero"), encodeRecord(*types->record("Hero"), hero)).value;
	EXPECT_EQ(back, hero) << back.dump();
	Value item = hero["gear"][11];
	item.remove("id"); // the key tells it
	EXPECT_EQ(decodeRecord(*types->record("Hero"), encodeRecord(*types->record("Hero"), hero)).value, back);

	std::mt19937 random(1);
	for (int round = 0; round < 200; round++) {
		std::string bytes(random() % 5000, '\0');
		for (char &c : bytes)
			c = random() % (round % 8 + 1) ? '\0' : static_cast<char>(random());
		if (round == 0)
			bytes.assign(8 * 300, 'x'); // longer than one run of unpacked words
		auto unpacked = unpackZeros(packZeros(bytes));
		ASSERT_TRUE(unpacked) << unpacked.error;
		// Packing works in words of eight bytes, so the end comes back filled with zeros: 5 bytes
		// return as 8, and 0 stay 0.
		bytes.resize((bytes.size() + 7) / 8 * 8);
		ASSERT_EQ(unpacked.value.text(), bytes);
	}
}

TEST(Wire, RequestsAnswersAndPushesFindTheirTypes)
{
	WireHost client(schema(), WireHost::Side::client), server(schema(), WireHost::Side::server);
	// Writing the request makes the client remember session 7, and reading it does the same for
	// the server; the answers further down carry no name and depend on both.
	auto asked = server.read(client.message("heroLevelUp", Value::table({{"count", 1}}), 7));
	EXPECT_EQ(asked.name, "heroLevelUp");
	EXPECT_EQ(asked.content["count"].toInt(), 1);
	auto bye = server.read(client.message("logout", {}, 8));
	EXPECT_TRUE(bye.content.isNothing());

	auto push = client.read(server.message("heroSync", Value::table({{"heroInfos", Value::list({Value::table({{"id", 5}})})}})));
	EXPECT_FALSE(push.isResponse);
	EXPECT_EQ(push.name, "heroSync");
	EXPECT_EQ(push.content["heroInfos"].at(1)["id"].toInt(), 5);
	// Session 8 is answered before 7, so the type must be found by the session and not by the
	// order of asking.
	auto refused = client.read(server.response(8, {}, 2852)); // in another order than asked
	EXPECT_EQ(refused.name, "logout");
	EXPECT_EQ(refused.userData.toInt(), 2852);
	std::string answer = server.response(7, Value::table({{"hero", Value::table({{"id", 5}})}}));
	EXPECT_EQ(client.read(answer).content["hero"]["id"].toInt(), 5);
	EXPECT_FALSE(client.read(answer).error.empty()) << "nobody waits for it any more";
	// The first answer closed session 7 on the server as well, so there is nothing left to answer.
	EXPECT_TRUE(server.response(7, {}).empty());
	EXPECT_FALSE(server.read(server.message("heroSync", {})).error.empty()) << "a client pushes nothing";

	// A client with a newer schema asks for something the server doesn't know. The server must
	// read it without an error and still be able to refuse it with a number.
	std::string more = std::string(schemaText) + "wish 4711 { request Body  response Body }\n";
	WireHost newer(std::make_shared<const Schema>(std::vector<Schema::Source>{{"newer", more}}), WireHost::Side::client);
	EXPECT_EQ(server.read(newer.message("wish", Value::table({{"count", 1}}), 9)).error, "");
	auto unknown = newer.read(server.response(9, {}, 1));
	EXPECT_EQ(unknown.name, "wish");
	EXPECT_EQ(unknown.userData.toInt(), 1);
}

TEST(Wire, SmallPackagesCanNotGrowWithoutBounds)
{
	auto types = schema();
	// a record that holds itself ever deeper, and very many empty things in few bytes
	std::string deep(2, '\0');
	auto &lists = *types->record("Lists");
	// The odd 5 skips (5+1)/2 = 3 tags and so reaches c, a list of booleans. Its length is
	// 0x100000, and each byte is a value of its own: over a million values from one megabyte.
	std::string many = bytesOf("02 00 05 00 00 00") + std::string("\0\0\x10\0", 4) + std::string(0x100000, '\1');
	EXPECT_EQ(decodeRecord(lists, many).error, "too many values");
	// Each round wraps the record so far as the single friend of a new one. 0x0707 is 1799, which
	// skips (1799+1)/2 = 900 tags. Every level adds 14 bytes, so a hundred of them fit into 1402.
	for (int i = 0; i < 100; i++) {
		std::string size(4, '\0'), item(4, '\0');
		for (size_t k = 0; k < 4; k++) {
			item[k] = static_cast<char>(deep.size() >> (8 * k));
			// The list also holds the item's four length bytes, hence 4 more than the item itself.
			size[k] = static_cast<char>((deep.size() + 4) >> (8 * k));
		}
		deep = bytesOf("02 00 07 07 00 00") + size + item + deep; // tag 900
	}
	EXPECT_EQ(decodeRecord(*types->record("Hero"), deep).error, "nested too deeply");
	// A packed zero byte stands for eight zero bytes, so this input would unpack to just over the
	// limit.
	EXPECT_FALSE(unpackZeros(std::string(largestPackage / 8 + 1, '\0')));
}

TEST(Schema, NamesWhatIsWrongWithItsFileAndLine)
{
	struct Case {
		const char *text, *error;
	};
	const Case cases[] = {
		{".A { a 0 : integer\n b 0 : string }", "two:2: A has b 0 beside a 0"},
		{"\n.A { a 0 : *Nobody }", "two:2: no record is called Nobody"},
		{".A { a 0 : *B(key) }\n.B { id 0 : integer }", "two:1: B has no field key"},
		{"ask 5 { request {} }", "two:1: message ask is already in one:2"},
		{"push tell 5 {}", "two:1: tag 5 of tell is already that of ask in one:2"},
		{".Shared { }", "two:1: record Shared is already in one:1"},
		{"hm 7 { question {} }", "two:1: a message has request and response, not question"},
		{"hm 7 { request\n{ a : integer } }", "two:2: expected a tag, found \":\""},
		{"hm 7 {", "two:1: expected the name of a part of the message, found the end"},
		{".A { a 0 : string(3) }", "two:1: only integer and lists of records take something in brackets"},
	};
	for (auto &[text, error] : cases) {
		// The faulty text is always the second source, which lets the messages point into both
		// files.
		Schema read({{"one", ".Shared { id 0 : integer }\nask 5 { request Shared }"}, {"two", text}});
		// Exactly one message: a mistake must not cause further ones.
		EXPECT_EQ(read.errors(), std::vector<std::string>{error});
		// What the first source declares stays usable in spite of the errors in the second.
		EXPECT_NE(read.message("ask"), nullptr);
	}
}

TEST(Wire, WhatTheSchemaLacksIsToldAndLeftOut)
{
	test::expectComplaint("protocol: ");
	std::vector<std::string> lines;
	auto former = setLogSink([&](std::string_view line) { lines.emplace_back(line); });
	auto types = schema();
	auto &body = *types->record("Body");
	// The unknown field and the list are left out, while the text "12" counts as a number, so the
	// same bytes come out as for count 12 alone.
	EXPECT_EQ(encodeRecord(body, Value::table({{"cuont", 5}, {"name", Value::list()}, {"count", "12"}})),
			  encodeRecord(body, Value::table({{"count", 12}})));
	WireHost client(types, WireHost::Side::client);
	// heroSync exists, but as a push, so a client can't send it and gets an empty package.
	EXPECT_EQ(client.message("heroSync", {}, 1), "");
	// Must happen before lines goes out of scope, because the sink writes into it.
	setLogSink(former);
	EXPECT_EQ(lines, (std::vector<std::string>{"protocol: Body: has no field cuont", "protocol: Body: name can't be a list",
											   "protocol: no request is called heroSync"}));
}

TEST(Framer, CutsPackagesFromAnyPieces)
{
	// The middle package is longer than 65536 bytes, so even the pieces of that size can't hold it
	// whole.
	std::string stream = Framer::frame("first") + Framer::frame(std::string(70000, 'x')) + Framer::frame("z");
	for (size_t piece : {size_t(1), size_t(7), size_t(65536), stream.size()}) {
		Framer framer;
		std::vector<size_t> sizes;
		std::string package;
		for (size_t at = 0; at < stream.size(); at += piece) {
			framer.add(std::string_view(stream).substr(at, piece));
			// Asked until nothing is left, since one piece may complete several packages and a
			// short one none.
			while (framer.next(package))
				sizes.push_back(package.size());
		}
		EXPECT_EQ(sizes, (std::vector<size_t>{5, 70000, 1})) << piece;
	}
	// A length of zero and one that is too large: both are refused from the four bytes alone, with
	// an error instead of a wait for more.
	for (std::string bad : {std::string(4, '\0'), std::string("\0\x80\0\1", 4)}) {
		Framer framer;
		std::string package;
		framer.add(bad);
		EXPECT_FALSE(framer.next(package));
		EXPECT_FALSE(framer.error().empty());
	}
}
