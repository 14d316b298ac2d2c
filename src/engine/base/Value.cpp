/*
 * Implements a value of changing kind: small kinds lie in the value itself, while texts, lists,
 * tables, functions and handles lie in boxes on the heap with a count of holders. hold() and
 * drop() keep that count, and the kind alone says which box the pointer means. Reading something
 * absent gives a shared empty value or the caller's fallback. Changing goes through become(),
 * which swaps in a fresh list or table when the present kind doesn't suit. Equality and hashing at
 * the end must agree, since table lookup rests on both.
 */
#include "engine/base/Value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {

// A box starts with one holder, the value that makes it. There is no virtual destructor, so it
// must be deleted as its own type.
struct ValueBox {
	std::atomic<int> holders{1};
};

namespace {

struct TextBox : ValueBox {
	std::string text;
	mutable std::atomic<size_t> hash{0}; // 0: not asked for yet
};

struct ListBox : ValueBox {
	ValueList items;
};

struct FunctionBox : ValueBox {
	ValueFunction function;
};

struct HandleBox : ValueBox {
	std::shared_ptr<void> object;
	std::type_index type = typeid(void);
};

// Lookups return references, and this is what they refer to when nothing is found.
const Value none;

size_t hashText(std::string_view text)
{
	return std::hash<std::string_view>()(text);
}

// Reals without a fraction are the same key as the whole number.
bool wholeOf(double real, int64_t &whole)
{
	// The negated comparison also turns away NaN. The bounds lie just inside the 64-bit range, so
	// the cast below can't overflow.
	if (!(real >= -9.2e18 && real <= 9.2e18) || real != std::floor(real))
		return false;
	whole = static_cast<int64_t>(real);
	return true;
}

// Spaces around and plus signs in front are cut off first, because from_chars refuses them: " +12
// " gives 12. The whole rest must be a number, so "12a" fails and leaves the output untouched.
bool readNumber(std::string_view text, Value &number)
{
	while (!text.empty() && (text.front() == ' ' || text.front() == '+'))
		text.remove_prefix(1);
	while (!text.empty() && text.back() == ' ')
		text.remove_suffix(1);
	const char *end = text.data() + text.size();
	int64_t whole = 0;
	if (auto [stop, error] = std::from_chars(text.data(), end, whole); error == std::errc() && stop == end) {
		number = whole;
		return true;
	}
	double real = 0;
	if (auto [stop, error] = std::from_chars(text.data(), end, real);
		error == std::errc() && stop == end && std::isfinite(real)) {
		number = real;
		return true;
	}
	return false;
}

std::string writeReal(double real)
{
	int64_t whole = 0;
	if (wholeOf(real, whole))
		return std::to_string(whole);
	char text[40];
	// Gives the shortest digits that read back as the same real; these fit the buffer easily.
	auto end = std::to_chars(text, text + sizeof text, real).ptr;
	return {text, end};
}

} // namespace

// Entries in the order of their setting; an index by hash once there are more than a few. Removed
// entries leave a gap (a key that is nothing) until the next growth, so that a walk goes on safely.
struct ValueTable : ValueBox {
	struct Slot {
		Value key, value;
		// Kept so that a new index can be built without hashing the keys again.
		size_t hash = 0;
	};
	static constexpr size_t small = 8;

	std::vector<Slot> slots;
	std::vector<int32_t> index; // open addressing: slot number + 1, or 0
	// Entries without the gaps; slots.size() counts the gaps too.
	size_t count = 0;

	template <class Same> Slot *find(size_t hash, const Same &same)
	{
		if (index.empty()) {
			for (auto &slot : slots)
				if (slot.hash == hash && !slot.key.isNothing() && same(slot.key))
					return &slot;
			return nullptr;
		}
		// The index size is a power of two, so the mask wraps the walk round. It ends at a free
		// place, and there is one because the index is kept at most half full. Removed entries
		// keep their place in the index, or the search for keys entered behind them would stop too
		// early.
		for (size_t at = hash & (index.size() - 1); index[at]; at = (at + 1) & (index.size() - 1)) {
			auto &slot = slots[static_cast<size_t>(index[at]) - 1];
			if (slot.hash == hash && !slot.key.isNothing() && same(slot.key))
				return &slot;
		}
		return nullptr;
	}
	static size_t hashOfText(const Value &text) // texts never change, so they keep it
	{
		auto &kept = static_cast<TextBox *>(text.data_.box)->hash;
		// Relaxed order is enough: threads that meet here compute the same hash from the same
		// text.
		size_t hash = kept.load(std::memory_order_relaxed);
		if (!hash)
			kept.store(hash = hashText(text.text()), std::memory_order_relaxed);
		return hash;
	}
	Slot *find(const Value &key) { return find(std::hash<Value>()(key), key); }
	Slot *find(size_t hash, const Value &key)
	{
		return find(hash, [&](const Value &other) { return other == key; });
	}
	Slot *find(std::string_view key)
	{
		// Looks up a text without making a value of it; this needs the same hash as text keys get
		// in std::hash<Value>.
		return find(hashText(key), [&](const Value &other) { return other.isText() && other.text() == key; });
	}

	void set(const Value &key, Value value)
	{
		size_t hash = std::hash<Value>()(key);
		if (Slot *slot = find(hash, key)) {
			if (!value.isNothing()) {
				slot->value = std::move(value);
				return;
			}
			Value oldKey, oldValue; // their ends may run code, so after the table is in order again
			slot->key.swap(oldKey);
			slot->value.swap(oldValue);
			count--;
			return;
		}
		// A table holds no entry whose key or value is nothing, so setting nothing for an absent
		// key changes nothing.
		if (value.isNothing() || key.isNothing())
			return;
		Slot added{key, std::move(value), hash}; // the key may stand in this table
		// Packs once the gaps outnumber the entries by 8: with 10 entries, at 28 slots. Packing
		// moves slots, so adding during a walk can shift what the walk stands on, while removing
		// can't.
		if (slots.size() >= 2 * count + small)
			pack();
		slots.push_back(std::move(added));
		count++;
		if (slots.size() > small) {
			// The ninth slot builds the first index, of 32 places; the seventeenth makes 34 > 32
			// and leads to one of 64.
			if (slots.size() * 2 > index.size())
				reindex();
			else
				enter(slots.size() - 1);
		}
	}

private:
	void pack()
	{
		std::erase_if(slots, [](const Slot &slot) { return slot.key.isNothing(); });
		// Slot numbers have changed, so the old index is of no use even if no new one is needed.
		index.clear();
		if (slots.size() > small)
			reindex();
	}
	void reindex()
	{
		size_t size = 32;
		while (size < slots.size() * 3)
			size *= 2;
		index.assign(size, 0);
		for (size_t i = 0; i < slots.size(); i++)
			enter(i);
	}
	void enter(size_t slot)
	{
		size_t at = slots[slot].hash & (index.size() - 1);
		while (index[at])
			at = (at + 1) & (index.size() - 1);
		// One more than the slot number, since 0 marks a free place.
		index[at] = static_cast<int32_t>(slot) + 1;
	}
};

// These three cast without a check; the kind must have been tested before.
#define TEXT (static_cast<TextBox *>(data_.box)->text)
#define LIST (static_cast<ListBox *>(data_.box)->items)
#define TABLE (*static_cast<ValueTable *>(data_.box))

Value::Value(const char *text) : Value(std::string(text ? text : "")) {}
Value::Value(std::string_view text) : Value(std::string(text)) {}
Value::Value(const std::string &text) : Value(std::string(text)) {}

Value::Value(std::string &&text)
{
	auto box = new TextBox;
	box->text = std::move(text);
	data_.box = box;
	kind_ = Kind::text;
}

Value::Value(ValueFunction function)
{
	auto box = new FunctionBox;
	box->function = std::move(function);
	data_.box = box;
	kind_ = Kind::function;
}

Value::Value(ValueList items)
{
	become(Kind::list);
	LIST = std::move(items);
}

Value Value::list(std::initializer_list<Value> items)
{
	return Value(ValueList(items));
}

Value Value::table(std::initializer_list<std::pair<Value, Value>> entries)
{
	Value table;
	table.become(Kind::table);
	static_cast<ValueTable *>(table.data_.box)->slots.reserve(entries.size());
	// Of equal keys the last one wins, and pairs with nothing as their value are left out.
	for (auto &[key, value] : entries)
		table.set(key, value);
	return table;
}

Value Value::handleOf(std::shared_ptr<void> object, std::type_index type)
{
	auto box = new HandleBox;
	box->object = std::move(object);
	box->type = type;
	Value handle;
	handle.data_.box = box;
	handle.kind_ = Kind::handle;
	return handle;
}

const void *Value::handleAs(std::type_index type) const noexcept
{
	if (kind_ != Kind::handle)
		return nullptr;
	auto box = static_cast<HandleBox *>(data_.box);
	// The type must be the very one the handle was made with; asking for a base class gives null.
	return box->type == type ? box->object.get() : nullptr;
}

void Value::hold() const noexcept
{
	// Relies on the order of the kinds: text and all that follow it have a box.
	if (kind_ >= Kind::text)
		data_.box->holders.fetch_add(1, std::memory_order_relaxed);
}

void Value::drop() noexcept
{
	// Unlike hold() this doesn't test the kind, so it may be called only while there is a box. The
	// stronger memory order lets the last holder see what the others wrote before it deletes the
	// box.
	if (data_.box->holders.fetch_sub(1, std::memory_order_acq_rel) != 1)
		return;
	switch (kind_) {
	case Kind::text: delete static_cast<TextBox *>(data_.box); break;
	case Kind::list: delete static_cast<ListBox *>(data_.box); break;
	case Kind::table: delete static_cast<ValueTable *>(data_.box); break;
	case Kind::function: delete static_cast<FunctionBox *>(data_.box); break;
	case Kind::handle: delete static_cast<HandleBox *>(data_.box); break;
	default: break;
	}
}

void Value::become(Kind kind)
{
	Value old;
	// The former content ends with this local, when the new box is already in place.
	swap(old);
	if (kind == Kind::list)
		data_.box = new ListBox;
	else
		data_.box = new ValueTable;
	kind_ = kind;
}

const char *Value::kindName() const noexcept
{
	// In the order of the kinds; whole and real share a name.
	static constexpr const char *names[] = {"nothing", "boolean", "number",   "number", "text",
											"list",    "table",   "function", "handle"};
	return names[static_cast<int>(kind_)];
}

int64_t Value::toWhole(int64_t fallback) const noexcept
{
	if (kind_ == Kind::whole)
		return data_.whole;
	if (kind_ == Kind::real) {
		int64_t whole = 0;
		// Cuts towards zero: -2.7 gives -2. Endless or too large reals give the fallback, and a
		// text such as "2.9" is read as a number first and gives 2.
		return wholeOf(std::trunc(data_.real), whole) ? whole : fallback;
	}
	Value number;
	return kind_ == Kind::text && readNumber(TEXT, number) ? number.toWhole(fallback) : fallback;
}

int Value::toInt(int fallback) const noexcept
{
	// A number beyond the range of int, such as 3000000000, gives the fallback and isn't cut off.
	int64_t whole = toWhole(fallback);
	return whole < std::numeric_limits<int>::min() || whole > std::numeric_limits<int>::max() ? fallback
																							  : static_cast<int>(whole);
}

double Value::toReal(double fallback) const noexcept
{
	if (kind_ == Kind::real)
		return data_.real;
	if (kind_ == Kind::whole)
		return static_cast<double>(data_.whole);
	Value number;
	return kind_ == Kind::text && readNumber(TEXT, number) ? number.toReal(fallback) : fallback;
}

std::string Value::toText(std::string_view fallback) const
{
	switch (kind_) {
	case Kind::text: return TEXT;
	case Kind::whole: return std::to_string(data_.whole);
	case Kind::real: return writeReal(data_.real);
	case Kind::boolean: return data_.boolean ? "true" : "false";
	default: return std::string(fallback);
	}
}

std::string_view Value::text() const noexcept
{
	// The view points into the box and is good only as long as the box lives.
	return kind_ == Kind::text ? std::string_view(TEXT) : std::string_view();
}

size_t Value::size() const noexcept
{
	return kind_ == Kind::list ? LIST.size() : kind_ == Kind::table ? TABLE.count : 0;
}

const Value &Value::operator[](const Value &key) const & noexcept
{
	if (kind_ == Kind::list)
		return key.isNumber() ? at(key.toWhole()) : none;
	if (kind_ != Kind::table)
		return none;
	auto slot = TABLE.find(key);
	return slot ? slot->value : none;
}

const Value &Value::operator[](std::string_view key) const & noexcept
{
	if (kind_ != Kind::table)
		return none;
	auto slot = TABLE.find(key);
	return slot ? slot->value : none;
}

const Value &Value::at(int64_t position) const & noexcept
{
	// Kinds other than list and table have size 0 and leave here, so the cast below is sound.
	if (position < 1 || position > static_cast<int64_t>(size()))
		return none;
	if (kind_ == Kind::list)
		return LIST[static_cast<size_t>(position) - 1];
	// For a table the position counts entries in the order of their setting, whatever their keys,
	// and each call walks from the start.
	for (auto &slot : TABLE.slots)
		if (!slot.key.isNothing() && --position == 0)
			return slot.value;
	return none;
}

void Value::set(const Value &key, Value value)
{
	if (kind_ == Kind::list) {
		int64_t position = key.isNumber() ? key.toWhole() : 0;
		auto count = static_cast<int64_t>(size());
		if (position >= 1 && position <= count) {
			// The former item leaves in the parameter and ends after the list has its new one.
			LIST[static_cast<size_t>(position) - 1].swap(value);
			return;
		}
		if (position == count + 1) {
			push(std::move(value));
			return;
		}
		// a list that gets another key goes on as a table, under the same identity only for this holder
		Value table = Value::table();
		// Items that are nothing drop out here: a list of a, nothing, c becomes a table with the
		// keys 1 and 3.
		for (int64_t i = 1; i <= count; i++)
			table.set(i, at(i));
		table.set(key, std::move(value));
		*this = std::move(table);
		return;
	}
	// Any other kind loses its content and begins as an empty table.
	if (kind_ != Kind::table)
		become(Kind::table);
	TABLE.set(key, std::move(value));
}

void Value::push(Value value)
{
	// The key is the number of entries plus one, whatever the keys are: pushing onto {x = 1} sets
	// key 2.
	if (kind_ == Kind::table) {
		set(static_cast<int64_t>(size()) + 1, std::move(value));
		return;
	}
	if (kind_ != Kind::list)
		become(Kind::list);
	LIST.push_back(std::move(value));
}

void Value::insert(int64_t position, Value value)
{
	if (kind_ != Kind::list) {
		push(std::move(value));
		return;
	}
	// Positions below 1 go to the front, and those past the end append.
	position = std::clamp<int64_t>(position, 1, static_cast<int64_t>(size()) + 1);
	LIST.insert(LIST.begin() + (position - 1), std::move(value));
}

void Value::remove(const Value &key)
{
	if (kind_ == Kind::table) {
		TABLE.set(key, {});
	} else if (kind_ == Kind::list && key.isNumber()) {
		int64_t position = key.toWhole();
		if (position < 1 || position > static_cast<int64_t>(size()))
			return;
		// Taken out before the erase, so that code run by its end finds the list already closed
		// up.
		Value gone;
		gone.swap(LIST[static_cast<size_t>(position) - 1]);
		LIST.erase(LIST.begin() + (position - 1));
	}
}

void Value::clear()
{
	if (kind_ == Kind::list) {
		// The content is moved out first and ends last, so code run by its end sees an empty
		// container.
		ValueList gone;
		gone.swap(LIST);
	} else if (kind_ == Kind::table) {
		std::vector<ValueTable::Slot> gone;
		gone.swap(TABLE.slots);
		TABLE.index.clear();
		TABLE.count = 0;
	}
}

Value::Entries Value::entries() const
{
	return Entries(*this);
}
Value::Items Value::items() const
{
	return Items(*this);
}

Value::Entries::Iterator Value::Entries::begin() const
{
	Iterator first(of_);
	if (of_.kind_ == Kind::table) {
		auto &slots = static_cast<ValueTable *>(of_.data_.box)->slots;
		// Gaps at the front are passed here and later ones in ++, so * always meets a live entry.
		while (first.index_ < slots.size() && slots[first.index_].key.isNothing())
			first.index_++;
	}
	return first;
}

Value::Entry Value::Entries::Iterator::operator*() const
{
	if (of_->kind_ == Kind::list)
		return {static_cast<int64_t>(index_) + 1, static_cast<ListBox *>(of_->data_.box)->items[index_]};
	auto &slot = static_cast<ValueTable *>(of_->data_.box)->slots[index_];
	return {slot.key, slot.value};
}

Value::Entries::Iterator &Value::Entries::Iterator::operator++()
{
	index_++;
	if (of_->kind_ == Kind::table) {
		auto &slots = static_cast<ValueTable *>(of_->data_.box)->slots;
		while (index_ < slots.size() && slots[index_].key.isNothing())
			index_++;
	}
	return *this;
}

bool Value::Entries::Iterator::operator!=(std::nullptr_t) const
{
	// The size is read anew at each step, so a walk also reaches entries appended meanwhile. Kinds
	// without entries end at once.
	if (of_->kind_ == Kind::list)
		return index_ < static_cast<ListBox *>(of_->data_.box)->items.size();
	return of_->kind_ == Kind::table && index_ < static_cast<ValueTable *>(of_->data_.box)->slots.size();
}

// Copies lists and tables all the way down; texts, functions, handles and the keys of tables stay
// shared. The copy of a table has no gaps.
Value Value::clone() const
{
	if (kind_ == Kind::list) {
		ValueList items;
		items.reserve(size());
		for (auto &item : LIST)
			items.push_back(item.clone());
		return items;
	}
	if (kind_ != Kind::table)
		return *this;
	Value copy = table();
	for (auto &slot : TABLE.slots)
		if (!slot.key.isNothing())
			copy.set(slot.key, slot.value.clone());
	return copy;
}

Value Value::call(const ValueList &arguments) const
{
	if (kind_ != Kind::function)
		return {};
	Value held = *this; // the function may replace the value that it is called through
	auto &function = static_cast<FunctionBox *>(held.data_.box)->function;
	return function ? function(arguments) : Value();
}

bool operator==(const Value &a, const Value &b) noexcept
{
	using Kind = Value::Kind;
	// Two whole numbers are compared exactly, because large ones lose digits as reals; a mixed
	// pair is compared as reals, so 2 equals 2.0.
	if (a.isNumber() && b.isNumber())
		return a.kind_ == Kind::whole && b.kind_ == Kind::whole ? a.data_.whole == b.data_.whole : a.toReal() == b.toReal();
	if (a.kind_ != b.kind_) {
		// An empty list and an empty table are equal, as the hash below takes into account.
		auto noEntries = [](const Value &v) { return v.kind_ == Kind::list || v.kind_ == Kind::table ? v.empty() : false; };
		return noEntries(a) && noEntries(b);
	}
	switch (a.kind_) {
	case Kind::nothing: return true;
	case Kind::boolean: return a.data_.boolean == b.data_.boolean;
	case Kind::text: return a.data_.box == b.data_.box || a.text() == b.text();
	case Kind::list:
		return a.data_.box == b.data_.box ||
			   static_cast<ListBox *>(a.data_.box)->items == static_cast<ListBox *>(b.data_.box)->items;
	case Kind::table: {
		if (a.data_.box == b.data_.box)
			return true;
		if (a.size() != b.size())
			return false;
		// With equal sizes it is enough that each entry of one is found in the other; the order of
		// setting doesn't matter.
		for (auto &slot : static_cast<ValueTable *>(a.data_.box)->slots)
			if (!slot.key.isNothing() && !(b[slot.key] == slot.value))
				return false;
		return true;
	}
	default: return a.data_.box == b.data_.box;
	}
}

bool Value::is(const Value &other) const noexcept
{
	// From lists on, identity counts: two lists with equal items are different here. Texts and
	// simple kinds are compared by content.
	if (kind_ >= Kind::list || other.kind_ >= Kind::list)
		return kind_ == other.kind_ && data_.box == other.data_.box;
	return *this == other;
}

std::string Value::dump(int depth) const
{
	switch (kind_) {
	case Kind::nothing: return "nothing";
	case Kind::text: {
		std::string quoted = "\"";
		for (char c : TEXT)
			quoted += c == '"' ? "\\\"" : c == '\n' ? "\\n" : std::string(1, c);
		return quoted + "\"";
	}
	case Kind::function: return "function";
	case Kind::handle: return "handle";
	case Kind::list:
	case Kind::table: {
		// Each level takes one off the depth, so even a table that holds itself comes to an end.
		if (depth <= 0)
			return "{...}";
		std::string text = "{";
		for (auto [key, value] : entries()) {
			if (text.size() > 1)
				text += ", ";
			// Lists show their items alone; tables show text keys bare and others in brackets, as
			// in {a = 1, [2] = 3}.
			if (kind_ == Kind::table)
				text += (key.isText() ? key.toText() : "[" + key.dump(1) + "]") + " = ";
			text += value.dump(depth - 1);
		}
		return text + "}";
	}
	default: return toText();
	}
}

} // namespace engine

size_t std::hash<engine::Value>::operator()(const engine::Value &value) const noexcept
{
	using Kind = engine::Value::Kind;
	switch (value.kind()) {
	case Kind::nothing: return 0;
	case Kind::boolean: return value ? 1 : 2;
	case Kind::text: return engine::ValueTable::hashOfText(value);
	case Kind::whole:
	case Kind::real: {
		int64_t whole = 0;
		// A real without a fraction takes the way of the whole number, so 2.0 finds the entry of
		// 2.
		if (value.isWhole() || engine::wholeOf(value.toReal(), whole))
			whole = value.isWhole() ? value.toWhole() : whole;
		else
			return std::hash<double>()(value.toReal());
		// ids run in steps of 10 or 1000: spread them over the low bits
		auto mixed = static_cast<uint64_t>(whole) * 0x9e3779b97f4a7c15ull;
		// The index uses only the low bits, so the well-mixed upper half is folded into them.
		return static_cast<size_t>(mixed ^ (mixed >> 32));
	}
	// Only the size counts, which gives an empty list and an empty table the same 3. Functions and
	// handles all share 4 and are told apart by comparison.
	default: return value.kind() == Kind::list || value.kind() == Kind::table ? value.size() + 3 : 4;
	}
}
