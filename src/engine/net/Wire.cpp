/*
 * Turns values into packages and back. A record becomes a count of 16-bit words, the words
 * themselves, and then a data block for every field whose value doesn't fit in its word. WireHost
 * encodes a header and a body one after the other and packs the zeros out of both together; its
 * open_ table links a response to the message that was asked. Framer works apart from this and
 * finds the packages in a stream. Trouble in writing is reported and the field left out, while
 * trouble in reading is thrown as Broken and ends as an error text in Decoded.
 */
#include "engine/net/Wire.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

namespace engine {

namespace {

using Kind = Schema::Kind;

// Holds for writing and reading alike, and bounds the recursion when a record can contain itself.
constexpr int deepest = 64;
constexpr int mostValues = 1 << 17; // fields and items of one record; a small package can't grow into a huge table
// A head word holds (number + 1) * 2, so 32766 becomes 65534, the largest even number in 16 bits.
constexpr int64_t largestInHead = 32766;

// Lowest byte first: 258 in two bytes is written as 2, 1. get() reads the same order.
void put(std::string &out, uint64_t number, size_t bytes)
{
	for (size_t i = 0; i < bytes; i++)
		out += static_cast<char>(number >> (8 * i) & 255);
}

void overwrite(std::string &out, size_t at, uint64_t number, size_t bytes)
{
	for (size_t i = 0; i < bytes; i++)
		out[at + i] = static_cast<char>(number >> (8 * i) & 255);
}

uint64_t get(std::string_view bytes, size_t at, size_t count)
{
	uint64_t number = 0;
	for (size_t i = 0; i < count; i++)
		number |= static_cast<uint64_t>(static_cast<unsigned char>(bytes[at + i])) << (8 * i);
	return number;
}

bool isSmall(int64_t number)
{
	return number >= std::numeric_limits<int32_t>::min() && number <= std::numeric_limits<int32_t>::max();
}

double scaleOf(int places)
{
	return std::pow(10.0, places);
}

class Encoder {
public:
	void record(std::string &out, const Schema::Record &record, const Value &value, int depth)
	{
		if (depth > deepest) {
			complain(record, "is nested too deeply");
			// A count of zero words is a whole, empty record, so the bytes around it stay
			// readable.
			put(out, 0, 2);
			return;
		}
		tellUnknown(record, value);
		// All words stand before the first block, so the two are gathered apart and joined at the
		// end.
		std::string head, data;
		int lastTag = -1;
		size_t words = 0;
		for (auto &field : record.fields) {
			const Value &entry = value[field.name];
			if (entry.isNothing())
				continue;
			uint64_t word = 0;
			size_t before = data.size();
			if (!this->field(data, record, field, entry, word, depth)) {
				// A field that fails may have written part of its block. Without this cut the next
				// word of 0 would be matched with the wrong block.
				data.resize(before);
				complain(record, field.name + " can't be a " + entry.kindName());
				continue;
			}
			// A gap in the tags becomes an odd word, 2 * gap - 1. From tag 1 to tag 5 three tags
			// are missing, which gives 5, and the decoder gets (5 + 1) / 2 = 3 back. A gap above
			// 32767 takes several words. This needs the fields in ascending order of their tags.
			for (int skip = field.tag - lastTag - 1; skip > 0; skip -= std::min(skip, 32767), words++)
				put(head, static_cast<uint64_t>(std::min(skip, 32767)) * 2 - 1, 2);
			put(head, word, 2);
			words++;
			lastTag = field.tag;
		}
		put(out, words, 2);
		out += head;
		out += data;
	}

private:
	static void complain(const Schema::Record &record, const std::string &what)
	{
		reportOnce(record.name + what, "protocol: " + record.name + ": " + what);
	}
	void tellUnknown(const Schema::Record &record, const Value &value) const
	{
		for (auto [key, entry] : value.entries())
			if (!record.field(key.text()))
				complain(record, "has no field " + key.toText());
	}
	// Finds the whole number that travels for a value. With two places 1.25 is sent as 125, and
	// the decoder divides by 100 again. The smallest int64_t stands for failure, so that number
	// itself can't be sent.
	static bool number(const Schema::Field &field, const Value &value, int64_t &whole)
	{
		constexpr int64_t none = std::numeric_limits<int64_t>::min();
		if (field.places && (value.isNumber() || value.isText())) {
			double scaled = std::round(value.toReal(std::nan("")) * scaleOf(field.places));
			// The comparison is false for NaN too, so the cast gets nothing that int64_t can't
			// hold.
			whole = std::fabs(scaled) < 9.2e18 ? static_cast<int64_t>(scaled) : none;
		} else {
			whole = value.isBool() ? value.toBool() : value.toWhole(none);
		}
		return whole != none;
	}

	// The field's head word, or 0 and a data block.
	bool field(std::string &data, const Schema::Record &record, const Schema::Field &field, const Value &value, uint64_t &word,
			   int depth)
	{
		int64_t whole = 0;
		if (!field.isList && field.kind == Kind::integer) {
			if (!number(field, value, whole))
				return false;
			// A 5 travels as the word 12. Negative and larger numbers leave the word at 0, which
			// tells the decoder to take the next block.
			if (whole >= 0 && whole <= largestInHead) {
				word = (static_cast<uint64_t>(whole) + 1) * 2;
				return true;
			}
		}
		if (!field.isList && field.kind == Kind::boolean) {
			// These are the words of the numbers 1 and 0; a plain 0 would announce a block.
			word = value ? 4 : 2;
			return value.isBool() || value.isNumber();
		}
		size_t at = data.size();
		// The size isn't known until the content stands, so four bytes are held open and filled in
		// below. They don't count themselves.
		put(data, 0, 4);
		if (field.isList ? !list(data, record, field, value, depth) : !single(data, field, value, whole, depth))
			return false;
		overwrite(data, at, data.size() - at - 4, 4);
		return true;
	}

	// Some kinds are written first and tested afterwards. On false, field() makes record() drop
	// the bytes, while list() keeps the item and complains, so the items after it keep their
	// places.
	bool single(std::string &data, const Schema::Field &field, const Value &value, int64_t whole, int depth)
	{
		switch (field.kind) {
		// The decoder learns the width from the size of the block.
		case Kind::integer: put(data, static_cast<uint64_t>(whole), isSmall(whole) ? 4 : 8); return true;
		case Kind::real: put(data, std::bit_cast<uint64_t>(value.toReal()), 8); return value.isNumber();
		case Kind::record: record(data, *field.record, value, depth + 1); return value.isTable() || value.isList();
		default: data += value.toText(); return value.isText() || value.isNumber();
		}
	}

	bool list(std::string &data, const Schema::Record &record, const Schema::Field &field, const Value &value, int depth)
	{
		if (!value.isList() && !value.isTable())
			return false;
		// An empty list is a block of size 0, without the width byte that numbers have in front.
		if (value.empty())
			return true;
		if (field.kind == Kind::integer)
			return integers(data, field, value);
		// A list of numbers begins with the width of its items; '\b' is 8, the size of a double.
		if (field.kind == Kind::real)
			data += '\b';
		for (auto [key, item] : value.entries()) {
			bool fits = true;
			// A table may hold a key of its items outside them. With the key field "id", an entry
			// 7 = {name = "a"} is sent as {id = 7, name = "a"}, from which the decoder can build
			// the same table again.
			if (!field.key.empty() && value.isTable() && item.isTable() && !item.has(field.key)) {
				Value whole = Value::table({{field.key, key}});
				for (auto [name, entry] : item.entries())
					whole.set(name, entry);
				item = whole;
			}
			if (field.kind == Kind::boolean) {
				data += item ? '\1' : '\0';
			} else if (field.kind == Kind::real) {
				put(data, std::bit_cast<uint64_t>(item.toReal()), 8);
				fits = item.isNumber();
			} else {
				size_t at = data.size();
				put(data, 0, 4);
				fits = single(data, field, item, 0, depth);
				overwrite(data, at, data.size() - at - 4, 4);
			}
			if (!fits)
				complain(record, field.name + " holds a " + item.kindName());
		}
		return true;
	}

	// All items share one width, so they are gathered before it is written: a single number beyond
	// 32 bits makes each take 8 bytes. An item that is no number fails the whole field, unlike in
	// the other lists.
	bool integers(std::string &data, const Schema::Field &field, const Value &value)
	{
		std::vector<int64_t> numbers;
		bool small = true;
		for (const Value &item : value.items()) {
			int64_t whole = 0;
			if (!number(field, item, whole))
				return false;
			numbers.push_back(whole);
			small = small && isSmall(whole);
		}
		size_t width = small ? 4 : 8;
		data += static_cast<char>(width);
		for (int64_t whole : numbers)
			put(data, static_cast<uint64_t>(whole), width);
		return true;
	}
};

struct Broken {
	std::string why;
};

// Reads what Encoder writes, but relies on none of it: sizes are compared with the bytes at hand
// before these are read. One object serves one decodeRecord() call, because values_ counts on
// through nested records and lists.
class Decoder {
public:
	Value record(const Schema::Record &record, std::string_view bytes, size_t &used, int depth)
	{
		if (depth > deepest)
			throw Broken{"nested too deeply"};
		if (bytes.size() < 2)
			throw Broken{record.name + " is cut short"};
		size_t words = get(bytes, 0, 2);
		// From here on data is where the next unread block begins. It moves past each block that
		// is taken and never beyond the end of bytes.
		size_t data = 2 + 2 * words;
		if (data > bytes.size())
			throw Broken{record.name + " is cut short"};
		Value value = Value::table();
		auto field = record.fields.begin();
		int64_t tag = 0;
		for (size_t i = 0; i < words; i++) {
			uint64_t word = get(bytes, 2 + 2 * i, 2);
			if (word & 1) {
				tag += static_cast<int64_t>(word + 1) / 2;
				continue;
			}
			std::string_view block;
			// The block is taken before the field is looked up, so a tag that the record lacks
			// still moves data on and the later blocks stay matched.
			if (word == 0) {
				block = take(bytes, data, record.name);
				data += 4 + block.size();
			}
			// Tags rise on both sides, so one pass over the fields is enough.
			while (field != record.fields.end() && field->tag < tag)
				++field;
			if (field != record.fields.end() && field->tag == tag) {
				count();
				value.set(field->name, word ? inHead(*field, static_cast<int64_t>(word / 2) - 1) : inBlock(*field, block, depth));
			}
			tag++;
		}
		used = data;
		return value;
	}

private:
	static std::string_view take(std::string_view bytes, size_t at, const std::string &where)
	{
		// Subtracting from the end, once four bytes are known to be there, avoids a sum that could
		// wrap around with a huge size. It needs an at that isn't beyond the end.
		if (bytes.size() - at < 4 || get(bytes, at, 4) > bytes.size() - at - 4)
			throw Broken{where + " holds a size beyond its end"};
		return bytes.substr(at + 4, get(bytes, at, 4));
	}
	void count()
	{
		if (++values_ > mostValues)
			throw Broken{"too many values"};
	}
	static Value number(const Schema::Field &field, int64_t whole)
	{
		return field.places ? Value(static_cast<double>(whole) / scaleOf(field.places)) : Value(whole);
	}
	static Value inHead(const Schema::Field &field, int64_t whole)
	{
		if (field.isList || (field.kind != Kind::integer && field.kind != Kind::boolean))
			throw Broken{field.name + " is a number"};
		return field.kind == Kind::boolean ? Value(whole != 0) : number(field, whole);
	}
	static int64_t wholeAt(std::string_view bytes, size_t at, size_t width)
	{
		uint64_t raw = get(bytes, at, width);
		// Four bytes hold a signed number: 0xffffffff has to pass through int32_t to become -1 and
		// not 4294967295.
		return width == 4 ? static_cast<int32_t>(static_cast<uint32_t>(raw)) : static_cast<int64_t>(raw);
	}

	Value inBlock(const Schema::Field &field, std::string_view block, int depth)
	{
		if (field.isList)
			return list(field, block, depth);
		bool isWide = block.size() == 8, isNumber = isWide || block.size() == 4;
		switch (field.kind) {
		case Kind::integer:
		case Kind::boolean:
			if (!isNumber)
				throw Broken{field.name + " is no number"};
			return field.kind == Kind::boolean ? Value(wholeAt(block, 0, block.size()) != 0)
											   : number(field, wholeAt(block, 0, block.size()));
		case Kind::real:
			if (!isWide)
				throw Broken{field.name + " is no number"};
			return std::bit_cast<double>(get(block, 0, 8));
		case Kind::record: {
			size_t used = 0;
			return record(*field.record, block, used, depth + 1);
		}
		default: return block;
		}
	}

	Value list(const Schema::Field &field, std::string_view block, int depth)
	{
		Value items = field.key.empty() ? Value::list() : Value::table();
		if (block.empty())
			return items;
		if (field.kind == Kind::integer || field.kind == Kind::real) {
			size_t width = static_cast<unsigned char>(block[0]);
			// A width of 0 is refused by the first half, so the division is never reached with it.
			// A block of 13 bytes with width 4 holds (13 - 1) / 4 = 3 numbers.
			if ((width != 8 && (width != 4 || field.kind == Kind::real)) || (block.size() - 1) % width != 0)
				throw Broken{field.name + " is no list of numbers"};
			for (size_t at = 1; at < block.size(); at += width) {
				count();
				items.push(field.kind == Kind::real ? Value(std::bit_cast<double>(get(block, at, 8)))
													: number(field, wholeAt(block, at, width)));
			}
			return items;
		}
		for (size_t at = 0; at < block.size();) {
			count();
			if (field.kind == Kind::boolean) {
				items.push(block[at++] != 0);
				continue;
			}
			std::string_view bytes = take(block, at, field.name);
			at += 4 + bytes.size();
			if (field.kind != Kind::record) {
				items.push(bytes);
				continue;
			}
			size_t used = 0;
			Value item = record(*field.record, bytes, used, depth + 1);
			// With a key field the items go into a table under their own keys; an item that lacks
			// its key is left out.
			if (field.key.empty())
				items.push(item);
			else if (const Value &key = item[field.key]; !key.isNothing())
				items.set(key, item);
		}
		return items;
	}

	int values_ = 0;
};

} // namespace

std::string encodeRecord(const Schema::Record &record, const Value &value)
{
	std::string out;
	Encoder().record(out, record, value, 0);
	return out;
}

Decoded decodeRecord(const Schema::Record &record, std::string_view bytes, size_t *used)
{
	try {
		size_t read = 0;
		Value value = Decoder().record(record, bytes, read, 0);
		// Tells where the bytes after this record begin. It is left untouched when the decoding
		// fails.
		if (used)
			*used = read;
		return {value, {}};
	} catch (const Broken &broken) {
		return {{}, broken.why};
	}
}

// Puts a byte before each group of eight, whose bit k says that byte k isn't zero: 0 5 0 0 0 0 0 7
// becomes 0x82 5 7. A group without zeros opens a run instead: 0xff, the count of groups that
// follow the first, and then the groups as they are.
std::string packZeros(std::string_view bytes)
{
	auto wordAt = [&](size_t at) {
		std::array<char, 8> word{};
		// The last group may be short and is filled up with zeros.
		std::memcpy(word.data(), bytes.data() + at, std::min<size_t>(8, bytes.size() - at));
		return word;
	};
	std::string out;
	out.reserve(bytes.size());
	size_t run = 0; // where the count of the words that stand unpacked is; 0: none do
	for (size_t at = 0; at < bytes.size(); at += 8) {
		auto word = wordAt(at);
		auto zeros = std::count(word.begin(), word.end(), '\0');
		// An open run also takes groups with one or two zeros, though these can't open one. Its
		// count is a single byte, so a run ends at 256 groups. The count always stands behind a
		// 0xff, so run is never 0 while one is open.
		if (run && zeros <= 2 && static_cast<unsigned char>(out[run]) < 255) {
			out[run] = static_cast<char>(out[run] + 1);
			out.append(word.data(), 8);
			continue;
		}
		run = 0;
		if (zeros == 0) {
			out += '\xff';
			run = out.size();
			out += '\0';
			out.append(word.data(), 8);
			continue;
		}
		size_t bits = out.size();
		out += '\0';
		for (size_t k = 0; k < 8; k++)
			if (word[k]) {
				out[bits] = static_cast<char>(out[bits] | 1 << k);
				out += word[k];
			}
	}
	return out;
}

Decoded unpackZeros(std::string_view packed, size_t largest)
{
	std::string out;
	for (size_t at = 0; at < packed.size();) {
		auto bits = static_cast<unsigned char>(packed[at++]);
		bool isRun = bits == 0xff;
		if (isRun && at == packed.size())
			return {{}, "packed bytes are cut short"};
		// After 0xff, a count of 2 means three groups, 24 bytes as they are. Otherwise the set
		// bits tell how many bytes follow.
		size_t words = isRun ? static_cast<unsigned char>(packed[at++]) + size_t(1) : 1;
		size_t held = isRun ? words * 8 : static_cast<size_t>(std::popcount(bits));
		if (held > packed.size() - at)
			return {{}, "packed bytes are cut short"};
		// Tested before anything is added, because a single 0 byte unpacks to eight and a small
		// package could grow large.
		if (out.size() + words * 8 > largest)
			return {{}, "larger than a package may be"};
		if (isRun) {
			out += packed.substr(at, held);
			at += held;
		} else {
			for (int k = 0; k < 8; k++)
				out += bits >> k & 1 ? packed[at++] : '\0';
		}
	}
	return {std::move(out), {}};
}

// schema_ is declared before header_ and so is set when header_ is looked up in it. Sharing the
// schema keeps alive the records and messages that header_ and open_ point to.
WireHost::WireHost(std::shared_ptr<const Schema> schema, Side side)
	: schema_(std::move(schema)), header_(schema_->record("package")), side_(side)
{
	if (!header_)
		reportTrouble("protocol: there is no record called package, nothing can be sent");
}

std::string WireHost::package(int tag, int64_t session, const Value &userData, const Schema::Record *body,
							  const Value &content) const
{
	if (!header_)
		return {};
	Value header = Value::table({{"ud", userData}});
	// A header without a type is how read() knows a response, so response() passes -1.
	if (tag >= 0)
		header.set("type", tag);
	if (session)
		header.set("session", session);
	std::string bytes = encodeRecord(*header_, header);
	if (body)
		bytes += encodeRecord(*body, content);
	return packZeros(bytes);
}

std::string WireHost::message(std::string_view name, const Value &content, int64_t session, const Value &userData)
{
	auto message = schema_->message(name);
	// A client makes requests and a server makes pushes; read() on the other side asks for the
	// same.
	if (!message || message->isPush != (side_ == Side::server)) {
		reportOnce(name,
				   "protocol: no " + std::string(side_ == Side::server ? "push" : "request") + " is called " + std::string(name));
		return {};
	}
	// The response will name just its session, so read() needs this entry to know how to decode
	// it.
	if (session && message->isAnswered)
		open_[session] = message;
	return package(message->tag, session, userData, message->request, content);
}

std::string WireHost::response(int64_t session, const Value &content, const Value &userData)
{
	auto open = open_.find(session);
	if (open == open_.end())
		return {};
	auto message = open->second;
	// Taken out before the package is made, so a second response to the same session gives "". A
	// null message, from a tag the schema lacks, is answered with a header alone.
	open_.erase(open);
	return package(-1, session, userData, content.isNothing() || !message ? nullptr : message->response, content);
}

void WireHost::clear(const std::vector<int64_t> &kept)
{
	std::erase_if(open_, [&](auto &one) { return std::find(kept.begin(), kept.end(), one.first) == kept.end(); });
}

WireHost::Incoming WireHost::read(std::string_view package)
{
	auto broken = [](std::string why) { return Incoming{.error = std::move(why)}; };
	Decoded bytes = unpackZeros(package);
	if (!bytes || !header_)
		return broken(bytes.error.empty() ? "no header is known" : bytes.error);
	size_t used = 0;
	// After this, used is where the body starts.
	Decoded header = decodeRecord(*header_, bytes.value.text(), &used);
	if (!header)
		return broken(header.error);

	Incoming incoming;
	incoming.session = header.value["session"].toWhole();
	incoming.userData = header.value["ud"];
	incoming.isResponse = header.value["type"].isNothing();
	const Schema::Message *message = nullptr;
	if (incoming.isResponse) {
		auto open = open_.find(incoming.session);
		if (side_ == Side::server || open == open_.end())
			return broken("an answer to session " + std::to_string(incoming.session) + ", which nobody waits for");
		message = open->second;
		// A session brings one answer: a second one is refused above, and a body that turns out
		// broken uses the session up as well.
		open_.erase(open);
	} else {
		message = schema_->message(header.value["type"].toInt(-1));
		if (!message && side_ == Side::server) { // of a newer client, who wants an answer
			open_[incoming.session] = nullptr;
			incoming.name = "tag " + header.value["type"].toText();
			return incoming;
		}
		if (!message || message->isPush != (side_ == Side::client))
			return broken("no message has the tag " + header.value["type"].toText());
		if (side_ == Side::server && incoming.session && message->isAnswered)
			open_[incoming.session] = message;
	}
	incoming.name = message->name;
	auto body = incoming.isResponse ? message->response : message->request;
	std::string_view rest = bytes.value.text().substr(used);
	// a refused request is answered without a body: only the zeros of the packing may follow the header
	bool hasBody = body && rest.find_first_not_of('\0') != rest.npos;
	if (!hasBody) {
		// An empty record is two zero bytes and looks like the filling of the last group. With a
		// result code of 0 it is therefore read as an empty table; with another code the content
		// stays nothing.
		if (body && incoming.userData.toWhole() == 0)
			incoming.content = Value::table();
		return incoming;
	}
	Decoded content = decodeRecord(*body, rest);
	if (!content)
		return broken(message->name + ": " + content.error);
	incoming.content = content.value;
	return incoming;
}

// A package of 300 bytes gets 0, 0, 1, 44 in front.
std::string Framer::frame(std::string_view package)
{
	std::string framed;
	for (int shift = 24; shift >= 0; shift -= 8)
		framed += static_cast<char>(package.size() >> shift & 255);
	return framed.append(package);
}

void Framer::add(std::string_view bytes)
{
	if (!error_.empty())
		return;
	// What next() has read is removed here in one go, so next() needn't move the remaining bytes
	// for every package.
	bytes_.erase(0, std::exchange(read_, 0));
	bytes_ += bytes;
}

bool Framer::next(std::string &package)
{
	if (!error_.empty() || bytes_.size() - read_ < 4)
		return false;
	size_t size = 0;
	for (size_t i = 0; i < 4; i++)
		size = size << 8 | static_cast<unsigned char>(bytes_[read_ + i]);
	if (size == 0 || size > largestPackage) {
		error_ = "a package of " + std::to_string(size) + " bytes";
		return false;
	}
	// read_ hasn't moved, so the length is simply read again when more bytes have come.
	if (bytes_.size() - read_ - 4 < size)
		return false;
	package.assign(bytes_, read_ + 4, size);
	read_ += 4 + size;
	return true;
}

void Framer::clear()
{
	bytes_.clear();
	error_.clear();
	read_ = 0;
}

} // namespace engine
