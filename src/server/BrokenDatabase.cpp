#include "server/BrokenDatabase.h"

#include <algorithm>
#include <limits>
#include <optional>

namespace server {

namespace {

const RecordName lowest{-1}, highest{std::numeric_limits<int64_t>::max()};

// The store makes databases of one kind, so that nothing in the header has to be right.
constexpr size_t pageSize = 4096, root = 2; // bytes; the page where the table's tree begins

// How the library lays the table out, as far as it matters here:
// - The table is a tree of pages, ordered by the records' names. Inner pages hold records too, and beside each the number of the
//   page with those that come before it; the page with those behind the last one stands in the head.
// - A page begins with its kind, the count of its records and a list of their places. Records lie anywhere behind that list. A
//   long one goes on in a chain of further pages.
// - The file's head begins a list of pages that are free, and these may still hold records that have been removed.
//
// So the tree is walked first, from its root: there each record is known to be a living one, and what doesn't fit between its
// neighbours is known to be wrong. Then the free pages are crossed out, and whatever is left is looked through one by one: pages
// that belong to the tree, but can't be reached because a page above them is broken. That one had records of its own, between
// theirs.
class Pages {
public:
	Pages(std::string_view file, BrokenDatabase &into) : file_(file), into_(into)
	{
		visit(root, lowest, highest);
		size_t gaps = into_.gaps.size(); // of those below only these tell: what is missing there is missing in the tree, too
		noteFree(number(32, 4));
		std::vector<BrokenDatabase::Gap> unreached;
		for (size_t page = root; page <= count_; page++) {
			added_.clear();
			walk(page, lowest, highest);
			if (!added_.empty())
				unreached.push_back({*added_.begin(), *added_.rbegin()});
		}
		into_.gaps.resize(gaps);
		for (auto &lost : unreached)
			if (std::ranges::none_of(into_.gaps, [&](auto &gap) { return gap.first <= lost.first && lost.last <= gap.last; }))
				into_.gaps.push_back(around(lost.first, lost.last));
	}

private:
	using Record = std::pair<RecordName, std::string>;

	BrokenDatabase::Gap around(const RecordName &from, const RecordName &to) const
	{
		auto first = into_.records.find(from), behind = into_.records.upper_bound(to);
		return {first == into_.records.begin() ? lowest : std::prev(first)->first,
				behind == into_.records.end() ? highest : behind->first};
	}

	uint64_t number(size_t at, size_t bytes) const
	{
		uint64_t value = 0;
		for (size_t i = at; i < at + bytes; i++)
			value = value << 8 | (i < file_.size() ? static_cast<unsigned char>(file_[i]) : 0u);
		return value;
	}

	// Crosses the free pages out. A broken list may name pages of the tree, too; that harms little, as these have been read.
	void noteFree(size_t page)
	{
		while (page && page <= count_ && seen_.insert(page).second) {
			size_t at = (page - 1) * pageSize, count = std::min<size_t>(number(at + 4, 4), pageSize / 4 - 2);
			for (size_t i = 0; i < count; i++)
				seen_.insert(number(at + 8 + 4 * i, 4));
			page = number(at, 4);
		}
	}

	void visit(size_t page, const RecordName &from, const RecordName &to)
	{
		if (!walk(page, from, to))
			into_.gaps.push_back({from, to});
	}

	// Takes the records of a page and of all below it, which stand between these two. False: no page of the table belongs there.
	bool walk(size_t page, const RecordName &from, const RecordName &to)
	{
		constexpr uint64_t inner = 2, leaf = 10;
		if (page < root || page > count_ || seen_.contains(page))
			return false;
		size_t at = (page - 1) * pageSize, end = at + pageSize, count = number(at + 3, 2);
		uint64_t kind = number(at, 1);
		size_t list = at + (kind == leaf ? 8 : 12), cells = list + 2 * count;
		if ((kind != inner && kind != leaf) || cells > end)
			return false;
		std::vector<std::pair<size_t, Record>> found; // each with the page of those before it
		RecordName last = from;
		for (size_t i = 0; i < count; i++) {
			size_t cell = at + number(list + 2 * i, 2);
			auto record = cell < cells || cell >= end ? std::nullopt : recordAt(kind == leaf ? cell : cell + 4, end);
			if (!record || record->first <= last || record->first >= to)
				continue;
			last = record->first;
			found.emplace_back(number(cell, 4), std::move(*record));
		}
		// Nothing fits here, so a broken page has named the wrong one. It isn't crossed out: its right place may still come.
		if (found.empty())
			return false;
		seen_.insert(page);
		last = from;
		for (auto &[before, record] : found) {
			if (kind == inner)
				visit(before, last, record.first);
			last = record.first;
			if (into_.records.insert(std::move(record)).second)
				added_.insert(last);
		}
		if (kind == inner)
			visit(number(at + 8, 4), last, to);
		if (found.size() < count)
			into_.gaps.push_back({from, to});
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
		size_t size = varint(page, at), most = (pageSize - 12) * 64 / 255 - 23, least = (pageSize - 12) * 32 / 255 - 23;
		if (size > file_.size())
			return {};
		size_t here = size <= most ? size : least + (size - least) % (pageSize - 4);
		if (here > most)
			here = least;
		if (at + here > end)
			return {};
		std::string payload(file_.substr(at, here));
		size_t next = size > here ? number(at + here, 4) : 0;
		while (payload.size() < size) {
			if (next < 2 || next > count_)
				return {};
			size_t start = (next - 1) * pageSize;
			payload += file_.substr(start + 4, std::min(pageSize - 4, size - payload.size()));
			next = number(start, 4);
		}
		return payload;
	}

	std::optional<Record> recordAt(size_t at, size_t end) const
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
		return Record(RecordName{numbers[0], std::move(texts[0]), numbers[1]}, std::move(texts[1]));
	}

	std::string_view file_;
	BrokenDatabase &into_;
	size_t count_ = file_.size() / pageSize;
	std::set<size_t> seen_;
	std::set<RecordName> added_; // since it was emptied
};

} // namespace

BrokenDatabase::BrokenDatabase(std::string_view file)
{
	Pages(file, *this);
}

} // namespace server
