#pragma once

#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"

namespace game {

// Both sides before the first blow. DuelBattle closes it.
class DuelPreBattleView : public basePanel {
public:
	struct Args {
		int duelID = 0;
		static Args from(const Value &data) { return {data["duelID"].toInt()}; }
	};
	explicit DuelPreBattleView(Node &layout);
	void onInit(const Args &args);

private:
	void slideIn(const char *side, const char *dust, double from);
};

// Who strikes next; who has fought can be revived for a price that grows.
class DuelHeroChooseView : public touchPanel {
public:
	struct Args {
		int duelID = 0;
		static Args from(const Value &data) { return {data["duelID"].toInt()}; }
	};
	explicit DuelHeroChooseView(Node &layout);
	void onInit(const Args &args);

private:
	void onMessageListener() override;
	void onRestore() override;
	void updateAllHeroInfos();
	void select(int heroID);
	void updateTime();
	void revive();

	int duelID_ = 0;
	bool isWeakestFirst_ = false;
	int fitHeroes_ = 0; // who could fight when the list was filled
	DuelCtrl::HeroFight selected_;
};

// Nobody can fight any more: revive somebody, or leave. After a skip also what it has done.
class DuelBattleDefeatView : public touchPanel {
public:
	struct Args {
		int duelID = 0;
		battle::DuelPower before = {}; // the skip, which has brought these rewards
		Value rewards = {};
		bool isAfterSkip = false;
		static Args from(const Value &data)
		{
			int duelID = data["duelID"].toInt();
			return {duelID, ctrl<DuelCtrl>().getPower(duelID), data["rewards"], !data["rewards"].empty()};
		}
	};
	explicit DuelBattleDefeatView(Node &layout);
	void onInit(const Args &args);
	Ref<Node> gameGuide_getTarget(const std::string &item) override;

private:
	void onDestroy(bool cleanup, bool byExit) override;
	Size size_ = child("nodeMain")->getContentSize(); // with room for rewards
};

// The rival has fallen: how he came down since the player entered, and what the last blow has brought.
class DuelSettlementView : public basePanel {
public:
	struct Args {
		int duelID = 0;
		battle::DuelPower onEnter = {};
		Value rewards = {};
		static Args from(const Value &data) { return {.duelID = data["duelID"].toInt(), .rewards = data["rewards"]}; }
	};
	explicit DuelSettlementView(Node &layout);
	void onInit(const Args &args);

private:
	void showSides(int duelID);
	void onDestroy(bool cleanup, bool byExit) override;
};

} // namespace game
