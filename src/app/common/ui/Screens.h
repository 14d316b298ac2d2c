#pragma once

#include "engine/base/Value.h"
#include "engine/node/Node.h"

#include <any>

namespace game {

class basePanel;
class touchPanel;

// What a screen is opened with: its own Args, or a free record when the opening comes from data.
// Kept while the opening waits in a queue.
class ScreenArgs {
public:
	ScreenArgs() = default;
	ScreenArgs(Value data) : data_(std::move(data)) {}
	template <class Args> static ScreenArgs of(Args args)
	{
		ScreenArgs made;
		made.typed_ = std::move(args);
		return made;
	}

	const Value &data() const { return data_; }
	// The screen's Args. A free record becomes them where they can be made from one.
	template <class Args> Args as() const
	{
		if (auto typed = std::any_cast<Args>(&typed_))
			return *typed;
		if constexpr (std::is_same_v<Args, Value>)
			return data_;
		else if constexpr (std::is_constructible_v<Args, const Value &> && !std::is_aggregate_v<Args>)
			return Args(data_);
		else if constexpr (requires { Args::from(data_); })
			return Args::from(data_);
		else
			return Args{};
	}

private:
	std::any typed_;
	Value data_;
};

// One screen class: its name is also its layout's, unless that is given apart.
struct ScreenClass {
	std::string name, layout;
	std::shared_ptr<basePanel> (*build)(Node &layout);
	void (*init)(basePanel &screen, const ScreenArgs &args);
	bool isBox; // stands over the screen below it
};

// Every screen that can be opened, by name. A screen enters itself with one line in its .cpp:
//	const Screen<AcademyExpansionView> academyExpansionViewScreen{"AcademyExpansionView"};
class Screens {
public:
	static const ScreenClass *find(std::string_view name);
	static std::vector<std::string> names(); // sorted
	static void add(const ScreenClass &entry);
};

template <class T> struct Screen {
	explicit Screen(std::string name, std::string layout = {})
	{
		Screens::add({name, layout.empty() ? name : layout,
					  [](Node &node) -> std::shared_ptr<basePanel> { return std::make_shared<T>(node); },
					  [](basePanel &screen, const ScreenArgs &args) {
						  if constexpr (requires(T &view, typename T::Args a) { view.onInit(a); })
							  static_cast<T &>(screen).onInit(args.as<typename T::Args>());
						  else if constexpr (requires(T &view) { view.onInit(); })
							  static_cast<T &>(screen).onInit();
					  },
					  std::is_base_of_v<touchPanel, T>});
		nameOf() = name;
	}
	static std::string &nameOf() // for show<T>()
	{
		static std::string name;
		return name;
	}
};

} // namespace game
