#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

#include <functional>
#include <map>
#include <optional>
#include <tuple>

namespace engine {

class Label;

// The node kinds that layouts can name, each with its typed properties. A kind is a few lines beside
// the class or in Kinds.cpp, and has all that its parent kind has:
//
//	const auto label = layoutKind<Label>("Label", "Node")
//		.set("text", [](Label &l, const std::string &text) { l.setString(text); })
//		.pick("align", {{"left", HAlign::left}, {"right", HAlign::right}}, [](Label &l, HAlign a) { l.setHAlign(a); });
//
// A property takes a bool, int, double, std::string, Color, Point, Size, Insets, Rect or list of
// numbers. Properties are applied in the order in which they stand here, the parent's first.
class LayoutKind {
public:
	using Apply = std::function<void(Node &)>;
	// Turns the text of a value into what sets it; throws std::invalid_argument with a line for people.
	using Read = std::function<Apply(const std::string &value)>;
	struct Property {
		std::string name;
		int order;
		Read read;
	};

	std::string name, parent;
	bool isText = false; // finds its second side by itself when one is set
	std::function<Ref<Node>()> make;
	std::vector<Property> properties;

	static const LayoutKind *find(std::string_view name); // null: no such kind
	static std::vector<std::string> names();
	const Property *property(std::string_view name) const; // its own or its parents'
	int place(const Property &property) const;             // in the order of applying

	static LayoutKind &add(std::string name, std::string_view parent, std::function<Ref<Node>()> make);
	void addProperty(std::string name, Read read);

private:
	int depth() const;
};

// What a value's text says; throws std::invalid_argument.
template <class T> T readSetting(const std::string &value);
template <> bool readSetting<bool>(const std::string &value);
template <> int readSetting<int>(const std::string &value);
template <> double readSetting<double>(const std::string &value);
template <> Color readSetting<Color>(const std::string &value); // #rrggbb, #rrggbbaa or a name of the palette
template <> std::pair<Color, Color> readSetting<std::pair<Color, Color>>(const std::string &value); // top,bottom or one for both
template <> Point readSetting<Point>(const std::string &value);                                     // x,y; a lone number is both
template <> Size readSetting<Size>(const std::string &value);
template <> Insets readSetting<Insets>(const std::string &value); // all, or left,right,top,bottom
template <> Rect readSetting<Rect>(const std::string &value);
template <> std::vector<double> readSetting<std::vector<double>>(const std::string &value);

// Texts are given as they stand or as "@id", which is looked up each time the layout is built.
std::function<std::string()> readText(const std::string &value);
// The same for a label, which says it in the player's language also when that changes. "@^id" says it in capitals.
struct LabelText {
	std::string plain;
	Value id = {}; // a number or a name
	bool isUpper = false;
	void showOn(Label &label) const;
};
template <> LabelText readSetting<LabelText>(const std::string &value);
extern std::function<void(Label &label, const Value &id, bool isUpper)> sayInLanguage; // how; the app sets it with Layouts::texts

template <class T> class KindOf {
	template <class F, class Argument> static std::decay_t<Argument> argumentOf(void (F::*)(T &, Argument) const);
	template <class F> using ArgumentOf = decltype(argumentOf(&F::operator()));

public:
	explicit KindOf(LayoutKind &kind) : kind_(kind) {}
	~KindOf() {} // so that a constant of this type is no unused variable

	KindOf &text()
	{
		kind_.isText = true;
		return *this;
	}

	template <class F> KindOf &set(std::string name, F setter)
	{
		using Type = ArgumentOf<F>;
		kind_.addProperty(std::move(name), [setter](const std::string &value) -> LayoutKind::Apply {
			if constexpr (std::is_same_v<Type, std::string>)
				return [setter, text = readText(value)](Node &node) { setter(static_cast<T &>(node), text()); };
			else
				return [setter, read = readSetting<Type>(value)](Node &node) { setter(static_cast<T &>(node), read); };
		});
		return *this;
	}

	template <class F> KindOf &pick(std::string name, std::initializer_list<std::pair<const char *, ArgumentOf<F>>> of, F setter)
	{
		std::map<std::string, ArgumentOf<F>> choices(of.begin(), of.end());
		kind_.addProperty(std::move(name), [choices, setter](const std::string &value) -> LayoutKind::Apply {
			auto at = choices.find(value);
			if (at == choices.end()) {
				std::string all;
				for (auto &choice : choices)
					all += (all.empty() ? "" : ", ") + choice.first;
				throw std::invalid_argument("\"" + value + "\" is none of " + all);
			}
			return [setter, picked = at->second](Node &node) { setter(static_cast<T &>(node), picked); };
		});
		return *this;
	}

private:
	LayoutKind &kind_;
};

template <class T> KindOf<T> layoutKind(std::string name, std::string_view parent = "Node")
{
	return KindOf<T>(LayoutKind::add(std::move(name), parent, [] { return Ref<Node>(make<T>()); }));
}
// A kind whose nodes are made in a way of their own: layoutKind<Container>("Row", "Container", [] { ... })
template <class T> KindOf<T> layoutKind(std::string name, std::string_view parent, std::function<Ref<Node>()> make)
{
	return KindOf<T>(LayoutKind::add(std::move(name), parent, std::move(make)));
}

} // namespace engine
