#pragma once

#include "app/game/gameFlow/ctrl/CtrlBase.h"
#include "engine/base/Hidden.h"

#include <unordered_map>

namespace game {

// Holds all controllers, starts them stage by stage and logs them out.
//
// Every controller is there from the beginning, empty until its stage: ctrl<VisitCtrl>() always gives an
// object, and hasCtrl<VisitCtrl>() tells whether it lives yet. A logout clears the data and keeps the object.
class GameCtrl : public vandoContext {
public:
	static const StepTable &stepTable(); // s1, update, event
	const char *className() const override { return "GameCtrl"; }
	GameCtrl();
	~GameCtrl() override;

	CtrlBase *getCtrl(std::string_view name); // for names that come from data; null before its stage, and reported
	CtrlBase &instance(std::type_index type) const;
	bool isStarted(std::type_index type) const;

	Tab tabCtrlBefore() { return tabStage(Stage::BEFORE); }
	Tab tabCtrlEarly() { return tabStage(Stage::EARLY); }
	Tab tabCtrlEnterGame() { return tabStage(Stage::ENTERGAME); }
	Tab tabCtrlDelay() { return tabStage(Stage::DELAY); }
	Tab tabCtrlLogout(bool backToLogin = false);
	std::vector<std::string> names() const; // in the order in which they start

private:
	struct Row {
		const StagedClass<CtrlBase> *type;
		Ref<CtrlBase> ctrl;
		bool started = false;
	};
	void s1() { call("s2", tabCtrlBefore()); }
	void update(double seconds);
	Tab tabStage(Stage stage);
	void runStage(Stage stage);

	std::vector<Row> rows_;
	Hidden<std::unordered_map<std::type_index, size_t>> byType_; // places in rows_
};

extern GameCtrl *gGameCtrl;

template <class T> T &ctrl()
{
	return static_cast<T &>(gGameCtrl->instance(typeid(T)));
}
template <class T> bool hasCtrl()
{
	return gGameCtrl && gGameCtrl->isStarted(typeid(T));
}

} // namespace game
