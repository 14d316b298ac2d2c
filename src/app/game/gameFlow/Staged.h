#pragma once

#include "app/common/tabMachine/vandoContext.h"

#include <typeindex>

namespace game {

// When, on the way into the game, a controller or manager begins to live.
enum class Stage {
	BEFORE = 1, // before any login
	EARLY,      // the server has let the player in, and the data is about to come
	ENTERGAME,  // the data has come
	DELAY,      // last, when the city is about to open
};

// One class of controllers or managers. They stand in lists that each class enters with a line of its own.
template <class Base> struct StagedClass {
	std::string name;
	Stage stage;
	bool update; // gets every frame
	std::type_index type;
	Base *(*make)();
	Tab (*start)(Base *object); // what runs this very object as a child

	static std::vector<StagedClass> &all() // filled before main(), never changed after
	{
		static std::vector<StagedClass> list;
		return list;
	}
};

template <class Base, class T> struct StagedEntry {
	explicit StagedEntry(std::string name, Stage stage, bool update = false)
	{
		StagedClass<Base>::all().push_back({std::move(name), stage, update, typeid(T), []() -> Base * { return new T(); },
											[](Base *object) {
												return Tab(
													std::shared_ptr<const StepTable>(std::shared_ptr<void>(), &T::stepTable()),
													[object]() -> vandoContext * { return object; });
											}});
	}
};

} // namespace game
