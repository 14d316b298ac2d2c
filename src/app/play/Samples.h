#pragma once

#include "app/common/ui/UIMgr.h"

namespace game {

// What a screen is opened with to be looked at or tested. The samples stand in res/samples/screens by its name, with
// whatever follows a blank: "CommonMsgTip with a price". What is no screen by itself, as a bar, has false there. For pictures
// (./dev shot) "server" may hold commands that are given before, as in play scripts: ["event start 920700001"].
struct Sample {
	std::string name, screen;
	Value arguments;

	static std::vector<Sample> all(); // of every screen there is; one without arguments for those that have none
	static std::vector<Sample> of(const std::string &screen); // or of several: "Alliance*"
	UIMgr::ViewPtr open(const Value &with) const;             // boxes as boxes, others as panels
	UIMgr::ViewPtr open() const { return open(arguments); }
};

} // namespace game
