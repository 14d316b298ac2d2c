#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The messages and records that go over the wire, read from schema texts.
//
//	# a comment
//	.Hero { id 0 : integer   name 1 : string   gear 2 : *Item(id)   power 3 : integer(2) }
//	heroLevelUp 1201 { request { heroID 0 : integer } response { hero 0 : Hero } }
//	push heroSync 1202 { heroInfos 0 : *Hero }
//
// Each feature has its file with a range of tags of its own; all are read as one. What is wrong is left
// out and named in errors(), with its file and line; of two things of one name or tag the first stays.
class Schema {
public:
	struct Source {
		std::string file, text;
	};
	enum class Kind : uint8_t { integer, boolean, string, binary, real, record };
	struct Record;
	struct Field {
		std::string name;
		int tag = 0;
		Kind kind = Kind::integer;
		bool isList = false;
		int places = 0;                 // of a decimal, which goes as a whole number
		std::string key;                // a list of records that is a table by this field
		const Record *record = nullptr; // of kind record
	};
	struct Record {
		std::string name;
		std::vector<Field> fields; // by tag
		const Field *field(std::string_view called) const;
	};
	struct Message {
		std::string name;
		int tag = 0;
		bool isPush = false;                                  // the server sends it on its own
		bool isAnswered = false;                              // by a response, if only by "response nil"
		const Record *request = nullptr, *response = nullptr; // none: no body
	};

	explicit Schema(const std::vector<Source> &sources);
	static std::shared_ptr<const Schema> ofFolder(std::string_view folder); // every file in it; errors go to the log

	const std::vector<std::string> &errors() const { return errors_; }
	const Record *record(std::string_view name) const; // null: there is none
	const Message *message(std::string_view name) const;
	const Message *message(int tag) const;
	const std::vector<const Message *> &messages() const { return inOrder_; }

private:
	class Reader;
	struct Place {
		std::string file;
		int line = 0;
	};
	std::vector<std::string> errors_;
	std::map<std::string, std::unique_ptr<Record>, std::less<>> records_; // an inner one as "Outer.Inner"
	std::map<std::string, std::unique_ptr<Message>, std::less<>> messages_;
	std::map<int, const Message *> byTag_;
	std::vector<const Message *> inOrder_;
};

} // namespace engine
