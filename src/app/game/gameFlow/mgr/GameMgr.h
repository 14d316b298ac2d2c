#pragma once

#include "app/game/gameFlow/Staged.h"

#include <unordered_map>

namespace game {

// Base of the long-lived services that belong to no feature's data.
class MgrBase : public vandoContext {
public:
	STEPS(MgrBase, s1, event)
	virtual void onMessageRegister() {} // once
	virtual void onEnterGame() {}       // at every login
	virtual void mgrLogout() {}         // only those of the stage DELAY

protected:
	virtual void s1() {}
};

template <class T> using Manager = StagedEntry<MgrBase, T>;

// Holds the managers. They are made once, at their stage, and never cleared.
class GameMgr : public vandoContext {
public:
	STEPS(GameMgr, event)

	MgrBase *getMgr(std::string_view name) const; // null before its stage, and reported
	template <class T> T *getMgr(std::string_view name) const { return dynamic_cast<T *>(getMgr(name)); }
	Tab tabMgr(Stage stage);
	Tab tabMgrLogout();

private:
	struct Row {
		const StagedClass<MgrBase> *type;
		Ref<MgrBase> mgr;
	};
	std::vector<Row> mgrs_;
};

extern GameMgr *gGameMgr;

} // namespace game
