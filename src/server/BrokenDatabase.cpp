#include "server/BrokenDatabase.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <optional>

namespace server {

namespace {

const RecordName lowest{-1}, highest{std::numeric_limits<int64_t>::max()};

class Pages {
public:
	Pages(std::string_view file, BrokenDatabase &into) : file_(file), into_(into)
	{
		bool hasHeader = file.starts_with("SQLite format 3"), hasMaps = false;
		if (hasHeader && file.size() >= 100) { // else it is as the library makes them
			size_t size = number(16, 2) == 1 ? 65536 : number(16, 2), unused = number(20, 1);
			if (size >= 512 && std::has_single_bit(size) && size - unused >= 480) {
				size_ = size;
				usable_ = size - unused;
			}
			hasMaps = number(52, 4) != 0;
			noteFree(number(32, 4));
		}
		visit(hasMaps ? 3 : 2, lowest, highest);
		for (size_t page = 2; page <= file_.size() / size_; page++) // what stood below a broken one
			walk(page, lowest, highest);
	}

private:
	uint64_t number(size_t at, size_t bytes) const
	{
		uint64_t value = 0;
		for (size_t i = at; i < at + bytes; i++)
			value = value << 8 | (i < file_.size() ? static_cast<unsigned char>(file_[i]) : 0u);
		return value;
	}

	// Free pages still hold what has been removed.
	void noteFree(size_t page)
	{
		while (page && page <= file_.size() / size_ && seen_.insert(page).second) {
			size_t at = (page - 1) * size_, count = std::min<size_t>(number(at + 4, 4), size_ / 4 - 2);
			for (size_t i = 0; i < count; i++)
				seen_.insert(number(at + 8 + 4 * i, 4));
			page = number(at, 4);
		}
	}

	void visit(size_t page, const RecordName &from, const RecordName &to)
	{
		if (!walk(page, from, to))
			into_.gaps.push_back({from.owner, to.owner});
	}

	// Takes the records of a page and of all below it, which stand between these two. False: it is no page of the table.
	bool walk(size_t page, const RecordName &from, const RecordName &to)
	{
		constexpr uint64_t inner = 2, leaf = 10;
		if (page < 2 || page > file_.size() / size_)
			return false;
		size_t at = (page - 1) * size_, end = at + size_, count = number(at + 3, 2);
		uint64_t kind = number(at, 1);
		size_t list = at + (kind == leaf ? 8 : 12), cells = list + 2 * count;
		if ((kind != inner && kind != leaf) || !count || cells > end)
			return false;
		if (!seen_.insert(page).second)
			return true;
		RecordName last = from;
		bool isWhole = true;
		for (size_t i = 0; i < count; i++) {
			size_t cell = at + number(list + 2 * i, 2);
			auto record = cell < cells || cell >= end ? std::nullopt : recordAt(kind == leaf ? cell : cell + 4, end);
			if (!record || record->first <= last || record->first >= to) {
				isWhole = false;
				continue;
			}
			if (kind == inner)
				visit(number(cell, 4), last, record->first);
			last = record->first;
			into_.records.insert(std::move(*record));
		}
		if (kind == inner)
			visit(number(at + 8, 4), last, to);
		if (!isWhole)
			into_.gaps.push_back({from.owner, to.owner});
		return true;
	}

	static uint64_t varint(std::string_view bytes, size_t &at)
	{
		uint64_t value = 0;
		for (int i = 0; i < 9 && at < bytes.size(); i++) {
			auto byte = static_cast<unsigned char>(bytes[at++]);
			if (i == 8)
				return value << 8 | byte;
			value = value << 7 | (byte & 0x7fu);
			if (byte < 0x80)
				break;
		}
		return value;
	}

	// What doesn't fit into its page goes on in a chain of others.
	std::string payloadAt(size_t at, size_t end) const
	{
		std::string_view page = file_.substr(0, end);
		size_t size = varint(page, at), most = (usable_ - 12) * 64 / 255 - 23, least = (usable_ - 12) * 32 / 255 - 23;
		if (size > file_.size())
			return {};
		size_t here = size <= most ? size : least + (size - least) % (usable_ - 4);
		if (here > most)
			here = least;
		if (at + here > end)
			return {};
		std::string payload(file_.substr(at, here));
		size_t next = size > here ? number(at + here, 4) : 0;
		while (payload.size() < size) {
			if (next < 2 || next > file_.size() / size_)
				return {};
			size_t start = (next - 1) * size_;
			payload += file_.substr(start + 4, std::min(usable_ - 4, size - payload.size()));
			next = number(start, 4);
		}
		return payload;
	}

	std::optional<std::pair<const RecordName, std::string>> recordAt(size_t at, size_t end) const
	{
		std::string payload = payloadAt(at, end);
		size_t head = 0, body = varint(payload, head);
		int64_t numbers[2] = {};
		std::string texts[2];
		for (size_t column = 0; column < 4; column++) { // owner, state, key, content
			if (head >= body || body > payload.size())
				return {};
			uint64_t type = varint(payload, head);
			constexpr size_t widths[] = {0, 1, 2, 3, 4, 6, 8, 0, 0, 0};
			bool isText = type >= 13 && type % 2, isNumber = type && type < 10 && type != 7;
			size_t size = isText ? (type - 13) / 2 : isNumber ? widths[type] : 0;
			if (isText != (column % 2 == 1) || isNumber == isText || size > payload.size() - body)
				return {};
			if (isText) {
				texts[column / 2] = payload.substr(body, size);
			} else {
				bool isNegative = size && static_cast<signed char>(payload[body]) < 0;
				uint64_t value = isNegative ? ~uint64_t(0) : type == 9; // 8 and 9 are the numbers 0 and 1 themselves
				for (size_t i = 0; i < size; i++)
					value = value << 8 | static_cast<unsigned char>(payload[body + i]);
				numbers[column / 2] = static_cast<int64_t>(value);
			}
			body += size;
		}
		if (body != payload.size())
			return {};
		return std::pair<const RecordName, std::string>(RecordName{numbers[0], std::move(texts[0]), numbers[1]},
														std::move(texts[1]));
	}

	std::string_view file_;
	BrokenDatabase &into_;
	size_t size_ = 4096, usable_ = 4096; // of a page, in bytes
	std::set<size_t> seen_;
};

} // namespace

BrokenDatabase::BrokenDatabase(std::string_view file)
{
	Pages(file, *this);
}

} // namespace server
