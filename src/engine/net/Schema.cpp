/*
 * Turns schema texts into records and messages that point at each other, in two passes. A Reader
 * first goes through the sources one by one, files what it finds in the Schema's maps and notes
 * down each record name used as a type. Its link() then turns those names into pointers, which has
 * to wait until the last source is read, since a field may name a record from a later one. A
 * syntax error ends the reading of its own source, while a double or unknown name adds a line to
 * errors_ and the reading goes on.
 */
#include "engine/net/Schema.h"

#include "engine/base/Faults.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace engine {

namespace {

constexpr int highestTag = 32767; // tag * 2 and the like must stay within a head word

// ASCII letters whatever the locale; next() hands out a byte of any other letter as a sign of its
// own, which name() then refuses.
bool isWordLetter(char c)
{
	return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

// The whole word must be a number from 0 to highest: "12a" ends too early, and "" or a number too
// big for an int is an error of from_chars.
std::optional<int> numberOf(std::string_view text, int highest)
{
	int number = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size() || number < 0 || number > highest)
		return {};
	return number;
}

} // namespace

// Reads the texts one after another; names of records are looked up when all are known.
class Schema::Reader {
public:
	explicit Reader(Schema &schema) : schema_(schema) {}

	void read(const Source &source)
	{
		file_ = source.file;
		left_ = source.text;
		line_ = 1;
		next();
		try {
			while (!word_.empty())
				readItem();
		} catch (const Wrong &wrong) { // the rest of this file can't be trusted
			report({file_, wrong.line}, wrong.what);
		}
	}

	void link()
	{
		for (auto &open : openFields_) {
			auto &field = open.record->fields[open.index];
			field.record = find(open.type, open.record->name);
			if (!field.record)
				report(open.place, "no record is called " + open.type);
			else if (!field.key.empty() && !field.record->field(field.key))
				report(open.place, open.type + " has no field " + field.key);
		}
		// Looked up with nothing around it, so a part of a message can name a top-level record but
		// no inner one.
		for (auto &open : openParts_) {
			*open.part = find(open.type, "");
			if (!*open.part)
				report(open.place, "no record is called " + open.type);
		}
		// Fields may move only from here on: open.index counts them in the order they were read,
		// and a record that is still null marks those to drop.
		for (auto &[name, record] : schema_.records_) {
			std::erase_if(record->fields, [](const Field &field) { return field.kind == Kind::record && !field.record; });
			std::sort(record->fields.begin(), record->fields.end(), [](auto &a, auto &b) { return a.tag < b.tag; });
		}
	}

private:
	// Brings a syntax error from any depth of the read methods up to read().
	struct Wrong {
		int line;
		std::string what;
	};
	// Holds an index and not a pointer to the field, because the list of fields still grows and
	// may move in memory.
	struct OpenField {
		Record *record;
		size_t index;
		std::string type;
		Place place;
	};
	// Can point straight at request or response, as each Message has its own place on the heap and
	// stays there.
	struct OpenPart {
		const Record **part;
		std::string type;
		Place place;
	};

	// One word or one sign at a time; an empty one is the end.
	void next()
	{
		while (!left_.empty()) {
			char c = left_.front();
			if (c == '#') {
				// Stops before the line break so that the next turn counts it; a comment on the
				// last line may have none, hence the min.
				left_.remove_prefix(std::min(left_.find('\n'), left_.size()));
				continue;
			}
			if (c != ' ' && c != '\t' && c != '\r' && c != '\n' && c != ',')
				break;
			line_ += c == '\n';
			left_.remove_prefix(1);
		}
		size_t length = 0;
		while (length < left_.size() && isWordLetter(left_[length]))
			length++;
		// A run of word letters or else a single sign: "0:integer" comes as "0", ":" and
		// "integer".
		word_ = left_.substr(0, std::max<size_t>(length, left_.empty() ? 0 : 1));
		left_.remove_prefix(word_.size());
	}
	// line_ is still that of word_, since next() counts only the line breaks before the word it
	// takes.
	[[noreturn]] void fail(const std::string &what) const { throw Wrong{line_, what}; }
	std::string shown() const { return word_.empty() ? "the end" : "\"" + std::string(word_) + "\""; }
	bool take(std::string_view sign)
	{
		if (word_ != sign)
			return false;
		next();
		return true;
	}
	void expect(std::string_view sign)
	{
		if (!take(sign))
			fail("expected \"" + std::string(sign) + "\", found " + shown());
	}
	std::string name(const char *whose)
	{
		if (word_.empty() || !isWordLetter(word_.front()) || (word_.front() >= '0' && word_.front() <= '9'))
			fail(std::string("expected the name of ") + whose + ", found " + shown());
		std::string found(word_);
		next();
		return found;
	}
	int number(const char *what, int highest)
	{
		auto found = numberOf(word_, highest);
		if (!found)
			fail(std::string("expected ") + what + ", found " + shown());
		next();
		return *found;
	}

	void readItem()
	{
		if (take(".")) {
			std::string type = name("a record");
			readRecord(type);
			return;
		}
		Place place{file_, line_};
		Message message{name("a message")};
		// "push" is a name itself when a tag follows: "push 7" is a message called push, "push
		// heroSync 1202" a push called heroSync.
		if (message.name == "push" && !numberOf(word_, highestTag)) {
			message.isPush = true;
			message.name = name("a push");
		}
		message.tag = number("a tag", highestTag);
		readMessage(std::move(message), place);
	}

	void readMessage(Message message, const Place &place)
	{
		std::string called = message.name;
		auto same = schema_.messages_.find(called);
		auto sameTag = schema_.byTag_.find(message.tag);
		bool isDouble = same != schema_.messages_.end() || sameTag != schema_.byTag_.end();
		if (same != schema_.messages_.end())
			report(place, "message " + called + " is already in " + shown(places_["message " + called]));
		else if (sameTag != schema_.byTag_.end())
			report(place, "tag " + std::to_string(message.tag) + " of " + called + " is already that of " +
							  sameTag->second->name + " in " + shown(places_["message " + sameTag->second->name]));
		auto kept = std::make_unique<Message>(std::move(message));
		Message &at = *kept;
		if (isDouble) {
			doubles_.push_back(std::move(kept)); // read on, so that the lines after it are checked
		} else {
			places_["message " + called] = place;
			schema_.byTag_[at.tag] = &at;
			schema_.inOrder_.push_back(&at);
			schema_.messages_[called] = std::move(kept);
		}
		// A push has no parts, just one body; it is kept as the request, under a name like
		// "heroSync.push".
		if (at.isPush) {
			at.request = readRecord(called + ".push", isDouble);
			return;
		}
		expect("{");
		while (!take("}")) {
			std::string part = name("a part of the message");
			if (part != "request" && part != "response")
				fail("a message has request and response, not " + part);
			auto &to = part == "request" ? at.request : at.response;
			at.isAnswered |= part == "response";
			// Three forms: a record written on the spot, stored under a name like
			// "heroLevelUp.request"; "nil", which leaves the pointer null; or the name of a
			// record, left for link().
			if (word_ == "{") {
				to = readRecord(called + "." + part, isDouble);
			} else if (Place here{file_, line_}; !take("nil")) {
				std::string type = name("a record");
				openParts_.push_back({&to, type, here});
			}
		}
	}

	const Record *readRecord(const std::string &called, bool isDouble = false)
	{
		Place place{file_, line_};
		auto record = std::make_unique<Record>(Record{called, {}});
		Record *at = record.get();
		// Filed before its body is read, because openFields_ will point into it and a Wrong may
		// cut the body short.
		if (auto same = schema_.records_.find(called); isDouble || same != schema_.records_.end()) {
			if (!isDouble)
				report(place, "record " + called + " is already in " + shown(places_[called]));
			doubleRecords_.push_back(std::move(record));
		} else {
			places_[called] = place;
			schema_.records_[called] = std::move(record);
		}
		expect("{");
		// The end of the text can't keep this loop going: readField() asks for a name and fails on
		// the empty word.
		while (!take("}")) {
			if (take(".")) {
				std::string inner = name("a record");
				readRecord(called + "." + inner, isDouble);
			} else {
				readField(*at);
			}
		}
		return at;
	}

	void readField(Record &record)
	{
		Place place{file_, line_};
		Field field{name("a field")};
		field.tag = number("a tag", highestTag);
		expect(":");
		field.isList = take("*");
		std::string type = name("a kind");
		static const std::map<std::string, Kind, std::less<>> kinds = {{"integer", Kind::integer},
																	   {"boolean", Kind::boolean},
																	   {"string", Kind::string},
																	   {"binary", Kind::binary},
																	   {"double", Kind::real}};
		// A word that isn't in the list is taken for the name of a record; link() finds out
		// whether there is one.
		auto kind = kinds.find(type);
		field.kind = kind == kinds.end() ? Kind::record : kind->second;
		if (take("(")) {
			if (field.kind == Kind::integer)
				field.places = number("a number of places", 15);
			else if (field.kind == Kind::record && field.isList)
				field.key = name("a field");
			else
				fail("only integer and lists of records take something in brackets");
			expect(")");
		}
		// Compared only now that the field is read to its end, so that dropping it leaves the
		// reader at the next one.
		for (auto &other : record.fields)
			if (other.tag == field.tag || other.name == field.name) {
				report(place, record.name + " has " + field.name + " " + std::to_string(field.tag) + " beside " + other.name +
								  " " + std::to_string(other.tag));
				return;
			}
		// Must come before the push_back: the size is then the index the field is about to get.
		if (field.kind == Kind::record)
			openFields_.push_back({&record, record.fields.size(), type, place});
		record.fields.push_back(std::move(field));
	}

	// From the inside out: in "A.B" the name C is A.B.C, A.C or C.
	const Record *find(const std::string &type, std::string inside) const
	{
		while (true) {
			auto found = schema_.records_.find(inside.empty() ? type : inside + "." + type);
			if (found != schema_.records_.end())
				return found->second.get();
			if (inside.empty())
				return nullptr;
			// Goes one level out: a Hero named in "heroSync.push" is tried as
			// "heroSync.push.Hero", "heroSync.Hero" and at last "Hero".
			auto dot = inside.rfind('.');
			inside.resize(dot == inside.npos ? 0 : dot);
		}
	}

	static std::string shown(const Place &place) { return place.file + ":" + std::to_string(place.line); }
	void report(const Place &place, const std::string &what) { schema_.errors_.push_back(shown(place) + ": " + what); }

	Schema &schema_;
	std::string file_;
	std::string_view left_, word_;
	int line_ = 1;
	// Holds records and messages together; the space in "message heroSync" keeps it apart from
	// record names, which have none.
	std::map<std::string, Place> places_;
	std::vector<OpenField> openFields_;
	std::vector<OpenPart> openParts_;
	// Doubles must live as long as the reader, since openParts_ and openFields_ still point into
	// them during link().
	std::vector<std::unique_ptr<Message>> doubles_;
	std::vector<std::unique_ptr<Record>> doubleRecords_;
};

Schema::Schema(const std::vector<Source> &sources)
{
	Reader reader(*this);
	for (auto &source : sources)
		reader.read(source);
	reader.link();
}

std::shared_ptr<const Schema> Schema::ofFolder(std::string_view folder)
{
	// Folders inside this one are passed over. The order of the list decides which of two doubles
	// counts as the first.
	std::vector<Source> sources;
	for (auto &entry : files().list(folder))
		if (!entry.isFolder)
			sources.push_back({entry.name, files().read(std::string(folder) + "/" + entry.name)});
	auto schema = std::make_shared<const Schema>(sources);
	for (auto &error : schema->errors())
		reportFault("protocol " + error);
	return schema;
}

const Schema::Field *Schema::Record::field(std::string_view called) const
{
	for (auto &field : fields)
		if (field.name == called)
			return &field;
	return nullptr;
}

const Schema::Record *Schema::record(std::string_view name) const
{
	auto found = records_.find(name);
	return found == records_.end() ? nullptr : found->second.get();
}

const Schema::Message *Schema::message(std::string_view name) const
{
	auto found = messages_.find(name);
	return found == messages_.end() ? nullptr : found->second.get();
}

const Schema::Message *Schema::message(int tag) const
{
	auto found = byTag_.find(tag);
	return found == byTag_.end() ? nullptr : found->second;
}

} // namespace engine
