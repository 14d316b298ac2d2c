/*
 * Compares what the tower produces and stores at the player's level with the same at the next
 * level. Everything is filled once, in onInit, from two neighbouring rows of sentrytower_config.
 * An empty next row is taken as the end of the levels and changes the layout.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/text/Label.h"

namespace game {

namespace {

// What the watchtower gathers and holds at the player's level, and at the next one.
class SentryTowerLevelUpView : public touchPanel {
public:
	explicit SentryTowerLevelUpView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		int level = ctrl<PlayerBaseCtr>().getLevel();
		Value now = gConfig->getServerConfig("sentrytower_config", level, true),
			  next = gConfig->getServerConfig("sentrytower_config", level + 1, true);
		// Each tuple gives a row of the layout, the config column and the place in it: place 1 is
		// gold, place 2 food.
		for (auto [name, column, at] : {std::tuple("rowProduceGold", "produce", 1),
										{"rowProduceFood", "produce", 2},
										{"rowStorageGold", "storage", 1},
										{"rowStorageFood", "storage", 2}}) {
			Ref<Node> row = child(name);
			childOf<Label>(*row, "lblCur")->setString(groupThousands(now[column].at(at).toText()));
			childOf<Label>(*row, "lblNext")->setString(groupThousands(next[column].at(at).toText()));
			// The arrow and the "max" mark exclude each other, as both hang on whether there is a
			// next row.
			childOf<Node>(*row, "arrow")->setVisible(bool(next));
			childOf<Node>(*row, "max")->setVisible(!next);
		}
		setLocalString(child<Label>("lblLevelBefore"), i18nt(140010, {{"level", level}}));
		setLocalString(child<Label>("lblLevelNext"), i18nt(140010, {{"level", level + 1}}));
		child("headNext")->setVisible(bool(next));
		child("iconChange")->setVisible(bool(next));
		// The next head is hidden at the last level, so the remaining one moves to the middle of
		// nodeMain.
		if (!next)
			child("headBefore")->setPositionX(child("nodeMain")->getContentSize().width / 2);
		for (const char *head : {"nodePlayerHead", "nodePlayerHeadNext"})
			UIUtil::updateMyHeadNode(*child(head));
	}
};
const Screen<SentryTowerLevelUpView> sentryTowerLevelUpViewScreen{"SentryTowerLevelUpView"};

} // namespace

} // namespace game
