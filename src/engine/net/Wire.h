#pragma once

#include "engine/base/Value.h"
#include "engine/net/Schema.h"

#include <unordered_map>

namespace engine {

constexpr size_t largestPackage = 8 * 1024 * 1024; // packed or not; more ends the connection

// Records as bytes. What a record can't take (a field it lacks, a text for a number) is reported once and left out.
std::string encodeRecord(const Schema::Record &record, const Value &value);

struct Decoded {
	Value value;
	std::string error; // why the bytes are no such record; empty when they are
	explicit operator bool() const { return error.empty(); }
};
// Trusts nothing. Fields that the record lacks are passed over, and so are bytes after its end.
Decoded decodeRecord(const Schema::Record &record, std::string_view bytes, size_t *used = nullptr);

// Leaves out zero bytes; what comes back has up to seven zeros more at its end.
std::string packZeros(std::string_view bytes);
Decoded unpackZeros(std::string_view packed, size_t largest = largestPackage); // value: the bytes as a text

// One end of a connection: makes and reads whole packages, each a header and a body.
//
// It remembers which answer a session will bring, so that an answer needs no name. One object a
// connection and side; it sends nothing itself.
class WireHost {
public:
	enum class Side { client, server };
	WireHost(std::shared_ptr<const Schema> schema, Side side);

	// A request of the client (with a session) or a push of the server; nothing when the schema lacks it.
	std::string message(std::string_view name, const Value &content, int64_t session = 0, const Value &userData = {});
	// The answer to a request that came in; once a session.
	std::string response(int64_t session, const Value &content, const Value &userData = {});

	struct Incoming {
		std::string error; // then the rest is empty
		bool isResponse = false;
		std::string name; // "tag 4711": a request that the server's schema lacks
		int64_t session = 0;
		Value content;  // nothing when the message has no body
		Value userData; // the result code, when there is one
	};
	Incoming read(std::string_view package);
	void clear(const std::vector<int64_t> &kept); // the connection has gone; the next one may still bring these answers

private:
	std::string package(int tag, int64_t session, const Value &userData, const Schema::Record *body, const Value &content) const;

	std::shared_ptr<const Schema> schema_;
	const Schema::Record *header_;
	Side side_;
	std::unordered_map<int64_t, const Schema::Message *> open_; // requests without their answer; null: an unknown one
};

// Cuts a stream of bytes into packages: a length of four bytes, highest first, then the package.
class Framer {
public:
	static std::string frame(std::string_view package);
	void add(std::string_view bytes);
	bool next(std::string &package);                    // false: none is whole yet
	const std::string &error() const { return error_; } // the stream can't be cut any more: close it
	void clear();

private:
	std::string bytes_, error_;
	size_t read_ = 0;
};

} // namespace engine
