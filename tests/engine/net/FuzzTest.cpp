/*
 * Damages valid packages of the real protocol at random and feeds them to a reader, which may
 * refuse them but must neither crash nor ask for too much memory. Records are filled from the
 * schema, encoded by one side, changed by a few bytes and read by the other side. All chance comes
 * from one generator, so the same seed and number of rounds repeat a run.
 */
#include "engine/files/FileUtils.h"
#include "engine/net/Wire.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

using namespace engine;

namespace {

std::mt19937 random_;

// The highest number is included: upTo(4) gives 0 to 4, and is zero about one time in five.
int upTo(int highest)
{
	return static_cast<int>(random_() % static_cast<unsigned>(highest + 1));
}

Value valueFor(const Schema::Field &field, int depth);

// Leaves out about a fifth of the fields. Calls valueFor one level deeper, which calls back for
// nested records; the depth limits end this for records that contain themselves.
Value recordFor(const Schema::Record &record, int depth)
{
	Value value = Value::table();
	for (auto &field : record.fields)
		if (upTo(4))
			value.set(field.name, field.isList && depth < 3
									  ? Value(ValueList(static_cast<size_t>(upTo(4)), valueFor(field, depth + 1)))
								  : field.isList ? Value()
												 : valueFor(field, depth + 1));
	return value;
}

Value valueFor(const Schema::Field &field, int depth)
{
	switch (field.kind) {
	// The shifts spread the numbers over many sizes, so that short and long encodings both occur.
	case Schema::Kind::integer: return static_cast<int64_t>(random_()) << upTo(20) >> upTo(30);
	case Schema::Kind::boolean: return upTo(1) == 1;
	case Schema::Kind::real: return upTo(1000) / 7.0;
	case Schema::Kind::record: return depth < 4 ? recordFor(*field.record, depth) : Value();
	default: return std::string(static_cast<size_t>(upTo(12)), static_cast<char>(random_()));
	}
}

// A few bytes changed, a piece gone, doubled or moved.
void mutate(std::string &bytes)
{
	for (int changes = 1 + upTo(3); changes > 0 && !bytes.empty(); changes--) {
		size_t at = random_() % bytes.size(), length = std::min<size_t>(1 + random_() % 12, bytes.size() - at);
		switch (upTo(5)) {
		case 0: bytes.erase(at, length); break;
		case 1: bytes.insert(at, bytes.substr(at, length)); break;
		case 2: bytes.insert(random_() % bytes.size(), length, static_cast<char>(random_())); break;
		case 3: bytes[at] = static_cast<char>(upTo(1) ? 0xff : 0); break;
		default: bytes[at] = static_cast<char>(random_());
		}
	}
}

size_t largest = 0; // piece of memory that was asked for

// Runs inside the allocator, so it must not allocate anything itself.
void noteSize(const volatile void *, size_t size)
{
	largest = std::max(largest, size);
}

} // namespace

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*made)(const volatile void *, size_t),
														 void (*freed)(const volatile void *));

// KINGDOM_FUZZ=10000000 ./dev test Fuzz* takes it further than every build needs.
TEST(Fuzz, MutatedPackagesOfTheWholeProtocolDoNoHarm)
{
	test::TempFolder folder;
	auto schema = Schema::ofFolder("protocol");
	// Also keeps the choice of a message below from dividing by zero.
	ASSERT_GT(schema->messages().size(), 10u);
	auto wish = std::getenv("KINGDOM_FUZZ"), seed = std::getenv("KINGDOM_FUZZ_SEED");
	random_.seed(seed ? static_cast<unsigned>(std::atoi(seed)) : 1);
	int rounds = wish ? std::atoi(wish) : 20000, well = 0;
	std::string original, package;
	const Schema::Message *message = nullptr;
	// Static, so that a repeated test doesn't install the hooks twice. Without a sanitizer's
	// allocator there is nothing to measure, and the test stops.
	static const int hooks = __sanitizer_install_malloc_and_free_hooks(noteSize, [](auto) {});
	ASSERT_GT(hooks, 0);
	largest = 0;
	for (int round = 0; round < rounds; round++) {
		if (round % 50 == 0) {
			message = schema->messages()[random_() % schema->messages().size()];
			WireHost maker(schema, message->isPush ? WireHost::Side::server : WireHost::Side::client);
			Value content = message->request ? recordFor(*message->request, 0) : Value();
			original = maker.message(message->name, content, 1);
			// The undamaged package must be readable, or the failures below would prove nothing.
			auto back = WireHost(schema, message->isPush ? WireHost::Side::client : WireHost::Side::server).read(original);
			ASSERT_EQ(back.error, "") << message->name;
		}
		// Half of the damage hits the packed bytes. The other half is done to the unpacked ones
		// and packed again, so that it gets past the unpacking to the record decoder.
		bool isPacked = upTo(1);
		package = isPacked ? original : unpackZeros(original).value.toText();
		mutate(package);
		WireHost reader(schema, message->isPush ? WireHost::Side::client : WireHost::Side::server);
		auto read = reader.read(isPacked ? package : packZeros(package));
		well += read.error.empty();
	}
	EXPECT_LE(largest, largestPackage);
	// With 20000 rounds more than 200 must still be readable, but not all of them: otherwise the
	// changes would be too harsh or without effect.
	EXPECT_GT(well, rounds / 100);
	EXPECT_LT(well, rounds);
}
