#pragma once

#include "app/common/ItemInfo.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/basePanel.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/duel/DuelPartners.h"
#include "battle/DuelPower.h"
#include "engine/media/VideoSprite.h"

namespace game {

// The stage of a duel: the hero who strikes next, the rival with his power, what partners add, and the controls. It decides
// nothing; DuelBattle tells it what to play, and each of its shows ends by itself.
class DuelBattleView : public basePanel {
public:
	struct Args {
		int duelID = 0;
		static Args from(const Value &data) { return {data["duelID"].toInt()}; }
	};
	explicit DuelBattleView(Node &layout);
	void onInit(const Args &args);

	Tab tabEnter();                // the rival, and then the controls
	Tab tabChangeHero(int heroID); // 0: nobody can fight
	Tab tabChangeRival(int64_t powerIdx);
	Tab tabAttack(bool isKill);
	Tab tabTakeEffect(int64_t damage, const battle::DuelPower &power, const Value &rewards); // takes out what it shows

	bool showsRivalOf(int64_t powerIdx) const; // who holds that segment
	void enableFight(bool isEnabled);
	void updateAutoFight();
	void hidePartnerDetail() { partners_->showDetail(false); }
	void showRivalPower(const battle::DuelPower &power);
	void restoreMusic() const; // what played before the duel

private:
	void showScene(int64_t sceneID);
	void showRival(int64_t powerIdx);
	void showAllianceBonus();
	void showChest(int64_t powerIdx);
	void showChests() const;
	Tab comeIn(const char *side, int faction, double from);
	void dash(const char *from, const char *to);
	Ref<engine::VideoSprite> playVideo(const std::string &name, const char *parent, Point place, double scale, int z);
	void shake(int strength);
	void showDamage(int64_t damage);
	void openChest(int64_t powerIdx, const Value &rewards);
	Flow<> attack(Context &c, bool isKill);
	Flow<> takeEffect(Context &c, int64_t damage, battle::DuelPower power, Value rewards);
	Flow<> chestShow(Context &c, int64_t powerIdx);

	int duelID_ = 0, faction_ = 0;
	std::string music_;
	std::vector<ItemInfo> spoils_; // out of chests, until the player has seen them
	ViewRef<gameUnitBaseView> hero_, rival_;
	ViewRef<DuelPartners> partners_;
};

} // namespace game
