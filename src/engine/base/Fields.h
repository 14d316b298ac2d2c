#pragma once

#include "engine/base/Value.h"

#include <map>
#include <optional>

// Between structs and free records: a struct names its fields once and turns into a Value and back.
//
//	struct Seat {
//		int posID = 0, heroID = 0;
//		std::optional<int64_t> beginTime;
//		FIELDS(posID, heroID, beginTime)
//	};
//	struct Friend : Dress { std::string nickname; FIELDS_AND(Dress, nickname) }; // Dress's fields stand beside
//
//	Seat seat = fromRecord<Seat>(message["seat"]); // what is missing keeps its default
//	Value record = toRecord(seat);                 // an empty optional is left out
//
// Fields may be numbers, enumerations, booleans, texts, Values, such structs, and vectors, optionals and maps of these.

#define FIELDS_PARENS ()
#define FIELDS_EXPAND(...) FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(FIELDS_EXPAND3(__VA_ARGS__))))
#define FIELDS_EXPAND3(...) FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(FIELDS_EXPAND2(__VA_ARGS__))))
#define FIELDS_EXPAND2(...) FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(FIELDS_EXPAND1(__VA_ARGS__))))
#define FIELDS_EXPAND1(...) __VA_ARGS__
#define FIELDS_EACH(first, ...)                                                                                                  \
	visit(#first, self.first);                                                                                                   \
	__VA_OPT__(FIELDS_AGAIN FIELDS_PARENS(__VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_EACH

#define FIELDS(...)                                                                                                              \
	template <class Self, class Visit> static void eachField(Self &self, Visit &&visit)                                          \
	{                                                                                                                            \
		FIELDS_EXPAND(FIELDS_EACH(__VA_ARGS__))                                                                                  \
	}
#define FIELDS_AND(Base, ...)                                                                                                    \
	template <class Self, class Visit> static void eachField(Self &self, Visit &&visit)                                          \
	{                                                                                                                            \
		Base::eachField(self, visit);                                                                                            \
		FIELDS_EXPAND(FIELDS_EACH(__VA_ARGS__))                                                                                  \
	}

namespace engine {

template <class T> struct FieldKind; // by the type of a field: how it goes into a Value and back

template <class T> Value toRecord(const T &field)
{
	return FieldKind<T>::toRecord(field);
}
template <class T> void readRecord(const Value &value, T &field) // keeps the field when the value is nothing
{
	if (!value.isNothing())
		FieldKind<T>::read(value, field);
}
template <class T> void writeRecord(Value record, const T &from) // into one that others hold, too
{
	T::eachField(from, [&](const char *name, auto &field) { record.set(name, toRecord(field)); });
}
template <class T> T fromRecord(const Value &value)
{
	T field{};
	readRecord(value, field);
	return field;
}

template <class T> struct FieldKind {
	static Value toRecord(const T &field)
	{
		if constexpr (std::is_constructible_v<Value, const T &>) {
			return Value(field);
		} else {
			Value record = Value::table();
			writeRecord(record, field);
			return record;
		}
	}
	static void read(const Value &value, T &field)
	{
		if constexpr (std::is_same_v<T, Value>)
			field = value;
		else if constexpr (std::is_same_v<T, bool>)
			field = value.toBool();
		else if constexpr (std::is_enum_v<T>)
			field = static_cast<T>(value.toWhole(static_cast<int64_t>(field)));
		else if constexpr (std::is_same_v<T, int>)
			field = value.toInt(field);
		else if constexpr (std::is_integral_v<T>)
			field = static_cast<T>(value.toWhole(static_cast<int64_t>(field)));
		else if constexpr (std::is_floating_point_v<T>)
			field = static_cast<T>(value.toReal(field));
		else if constexpr (std::is_same_v<T, std::string>)
			field = value.toText(field);
		else
			T::eachField(field, [&](const char *name, auto &part) { readRecord(value[name], part); });
	}
};

template <class T> struct FieldKind<std::optional<T>> {
	static Value toRecord(const std::optional<T> &field) { return field ? engine::toRecord(*field) : Value(); }
	static void read(const Value &value, std::optional<T> &field) { field = fromRecord<T>(value); }
};

template <class T> struct FieldKind<std::vector<T>> {
	static Value toRecord(const std::vector<T> &field)
	{
		Value list = Value::list();
		for (const T &item : field)
			list.push(engine::toRecord(item));
		return list;
	}
	static void read(const Value &value, std::vector<T> &field)
	{
		field.clear();
		for (const Value &item : value.items())
			field.push_back(fromRecord<T>(item));
	}
};

template <class K, class T> struct FieldKind<std::map<K, T>> {
	static Value toRecord(const std::map<K, T> &field)
	{
		Value table = Value::table();
		for (auto &[key, item] : field)
			table.set(engine::toRecord(key), engine::toRecord(item));
		return table;
	}
	static void read(const Value &value, std::map<K, T> &field)
	{
		field.clear();
		for (auto [key, item] : value.entries())
			field.emplace(fromRecord<K>(key), fromRecord<T>(item));
	}
};

} // namespace engine
