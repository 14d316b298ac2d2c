#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

namespace engine {

class Value;
struct ValueBox; // shared contents of texts, lists, tables, functions and handles
struct ValueTable;
using ValueList = std::vector<Value>;
using ValueFunction = std::function<Value(const ValueList &arguments)>;

// A free record: table rows, server messages, bus payloads, settings, notifications.
//
// Copies share lists and tables, so a change through one is seen through all; clone() ends that.
// Only nothing and false count as false: 0 and "" are true. Reading what is absent gives nothing,
// and writing to nothing makes the table or list. Positions count from 1. Copies may be held by
// several threads, but the contents are not locked: hand another thread a clone().
//
// Features turn a Value into a struct at their border; it is no substitute for one.
class Value {
public:
	enum class Kind : uint8_t { nothing, boolean, whole, real, text, list, table, function, handle };
	struct Entry;  // {key, value}, copies, so the table may change meanwhile
	class Entries; // range over a table's entries in their order, or a list's with its positions
	class Items;   // range over the values alone

	Value() noexcept = default;
	Value(std::nullptr_t) noexcept {}
	template <class T, std::enable_if_t<std::is_arithmetic_v<T> || std::is_enum_v<T>, int> = 0> Value(T number) noexcept
	{
		if constexpr (std::is_same_v<T, bool>) {
			kind_ = Kind::boolean;
			data_.boolean = number;
		} else if constexpr (std::is_floating_point_v<T>) {
			kind_ = Kind::real;
			data_.real = static_cast<double>(number);
		} else {
			kind_ = Kind::whole;
			data_.whole = static_cast<int64_t>(number);
		}
	}
	Value(const char *text);
	Value(std::string_view text);
	Value(const std::string &text);
	Value(std::string &&text);
	Value(ValueFunction function);
	Value(ValueList items);
	template <class T> Value(const std::vector<T> &items) : Value(ValueList(items.begin(), items.end())) {}

	// Value::list({1, "a"}), Value::table({{"id", 7}, {"name", "Mira"}})
	static Value list(std::initializer_list<Value> items = {});
	static Value table(std::initializer_list<std::pair<Value, Value>> entries = {});
	template <class T> static Value handle(T object); // any copyable thing, such as a Ref or a shared_ptr

	Value(const Value &other) noexcept : kind_(other.kind_), data_(other.data_) { hold(); }
	Value(Value &&other) noexcept : kind_(other.kind_), data_(other.data_) { other.kind_ = Kind::nothing; }
	Value &operator=(const Value &other) noexcept
	{
		Value copy(other);
		swap(copy);
		return *this;
	}
	Value &operator=(Value &&other) noexcept
	{
		Value taken(std::move(other));
		swap(taken);
		return *this;
	}
	~Value()
	{
		if (kind_ >= Kind::text)
			drop();
	}
	void swap(Value &other) noexcept
	{
		std::swap(kind_, other.kind_);
		std::swap(data_, other.data_);
	}

	Kind kind() const noexcept { return kind_; }
	const char *kindName() const noexcept;
	explicit operator bool() const noexcept { return kind_ > Kind::boolean || (kind_ == Kind::boolean && data_.boolean); }
	bool isNothing() const noexcept { return kind_ == Kind::nothing; }
	bool isBool() const noexcept { return kind_ == Kind::boolean; }
	bool isWhole() const noexcept { return kind_ == Kind::whole; }
	bool isNumber() const noexcept { return kind_ == Kind::whole || kind_ == Kind::real; }
	bool isText() const noexcept { return kind_ == Kind::text; }
	bool isList() const noexcept { return kind_ == Kind::list; }
	bool isTable() const noexcept { return kind_ == Kind::table; }
	bool isFunction() const noexcept { return kind_ == Kind::function; }
	bool isHandle() const noexcept { return kind_ == Kind::handle; }

	// The value as a C++ one, or the fallback when it is of another kind. Numbers convert into one
	// another (reals lose their fraction), and texts that are numbers are read as such.
	bool toBool(bool fallback = false) const noexcept { return kind_ == Kind::nothing ? fallback : bool(*this); }
	int64_t toWhole(int64_t fallback = 0) const noexcept;
	int toInt(int fallback = 0) const noexcept;
	double toReal(double fallback = 0) const noexcept;
	std::string toText(std::string_view fallback = {}) const; // numbers are written out
	std::string_view text() const noexcept;                   // no copy; "" for all but texts; lives as long as the value
	template <class T> const T *as() const noexcept;          // what a handle holds; null when it is another type

	// Lists and tables. Keys are texts, numbers, booleans or handles; 2.0 is the same key as 2.
	size_t size() const noexcept; // entries; 0 for all else
	bool empty() const noexcept { return size() == 0; }
	const Value &operator[](const Value &key) const & noexcept; // a list's positions count from 1
	const Value &operator[](std::string_view key) const & noexcept;
	const Value &operator[](const char *key) const & noexcept { return (*this)[std::string_view(key)]; }
	const Value &operator[](const std::string &key) const & noexcept { return (*this)[std::string_view(key)]; }
	const Value &at(int64_t position) const & noexcept; // the nth entry in order, from 1
	// For temporary values, such as a function's result: returns a copy, which may be kept.
	template <class Key> Value operator[](const Key &key) && noexcept { return std::as_const(*this)[key]; }
	Value at(int64_t position) && noexcept { return std::as_const(*this).at(position); }
	bool has(const Value &key) const noexcept { return !(*this)[key].isNothing(); }
	void set(const Value &key, Value value); // Value() removes a table's entry
	void push(Value value);                  // to a list's end
	void insert(int64_t position, Value value);
	void remove(const Value &key); // later items of a list move up
	void clear();
	Entries entries() const;
	Items items() const;
	Value clone() const; // lists and tables copied all the way down; functions and handles stay shared

	Value call(const ValueList &arguments = {}) const; // nothing when this is no function

	// Same content; lists and tables are compared entry by entry, in any order of keys.
	friend bool operator==(const Value &a, const Value &b) noexcept;
	bool is(const Value &other) const noexcept; // the very same list, table, function or handle; else ==

	std::string dump(int depth = 8) const; // for people: {id = 7, name = "Mira"}

private:
	friend struct ValueTable;
	void hold() const noexcept;
	void drop() noexcept;
	void become(Kind kind);
	static Value handleOf(std::shared_ptr<void> object, std::type_index type);
	const void *handleAs(std::type_index type) const noexcept;

	Kind kind_ = Kind::nothing;
	union Data {
		bool boolean;
		int64_t whole;
		double real;
		ValueBox *box;
	} data_{.whole = 0};
};

struct Value::Entry {
	Value key, value;
};

class Value::Entries {
public:
	class Iterator {
	public:
		Entry operator*() const;
		Iterator &operator++();
		bool operator!=(std::nullptr_t) const;

	private:
		friend class Entries;
		explicit Iterator(const Value &of) : of_(&of) {}
		const Value *of_;
		size_t index_ = 0;
	};
	explicit Entries(Value of) : of_(std::move(of)) {}
	Iterator begin() const;
	std::nullptr_t end() const { return nullptr; }

private:
	Value of_;
};

class Value::Items {
public:
	class Iterator {
	public:
		explicit Iterator(Entries::Iterator at) : at_(at) {}
		Value operator*() const { return (*at_).value; }
		Iterator &operator++()
		{
			++at_;
			return *this;
		}
		bool operator!=(std::nullptr_t) const { return at_ != nullptr; }

	private:
		Entries::Iterator at_;
	};
	explicit Items(Value of) : of_(std::move(of)) {}
	Iterator begin() const { return Iterator(of_.begin()); }
	std::nullptr_t end() const { return nullptr; }

private:
	Entries of_;
};

template <class T> Value Value::handle(T object)
{
	return handleOf(std::make_shared<T>(std::move(object)), typeid(T));
}

template <class T> const T *Value::as() const noexcept
{
	return static_cast<const T *>(handleAs(typeid(T)));
}

} // namespace engine

template <> struct std::hash<engine::Value> {
	size_t operator()(const engine::Value &value) const noexcept;
};
