#include "app/common/ui/basePanel.h"
#include "app/game/battleView/BattlePlayer.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

namespace game {

namespace {

// For developers: what the rules have told, in words, a line each. Only who has switched the logs on (BattleLogs::setting)
// before the battle sees any.
class BattleLogView : public basePanel {
public:
	explicit BattleLogView(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		bindBtnClose();
	}
	void onInit(const Args &) { showNewLines(); }

private:
	void onMessageListener() override
	{
		listen("MESSAGE_BATTLE_PLAY_ACTION", [this] { node.after(0, [this] { showNewLines(); }); });
	}
	void showNewLines()
	{
		auto battle = GameBattle::current();
		if (!battle)
			return;
		auto lines = child("lines");
		for (const auto &logs = battle->battlePlayer->actionLogs(); shown_ < logs.size(); shown_++) {
			auto line = child("item")->clone();
			line->setVisible(true);
			static_cast<Label &>(*line).setString(logs[shown_]);
			lines->addChild(line);
		}
		child<ScrollView>("logScrollView")->jumpToBottom();
	}
	size_t shown_ = 0;
};

const Screen<BattleLogView> battleLogViewScreen{"BattleLogView"};

} // namespace

} // namespace game
