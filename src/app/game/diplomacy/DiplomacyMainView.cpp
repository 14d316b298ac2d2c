/*
 * Shows the diplomacy screen and leaves the drawing of each carriage to its own item in the
 * layout. Opening, restoring or a system unlock sets the items up again from their numbers, a sync
 * or a granted request redraws just the carriage it names, and a timer moves the countdowns each
 * second. Carriage numbers run from 1 to DiplomacyCtrl::carriages and are part of the node names.
 */
#include "app/common/localized/i18n.h"
#include "app/game/diplomacy/carriage.h"
#include "app/game/mainBars/topBarPanel.h"
#include "server/ResourceEnum.h"

namespace game {

// Where carriages leave for other courts: a hero takes each tribute there and comes home with presents.
class DiplomacyMainView : public topBarPanel {
public:
	explicit DiplomacyMainView(Node &layout) : topBarPanel(layout)
	{
		setTopBarStyle(3, i18nt(100063));
		setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::CRYSTAL});
		node.schedule(
			[this](double) {
				for (int i = 1; i <= DiplomacyCtrl::carriages; i++)
					carriage(i)->updateTime();
			},
			1);
	}
	void onInit()
	{
		for (int i = 1; i <= DiplomacyCtrl::carriages; i++)
			carriage(i)->init(i);
	}

	// Guides point at a carriage, or at what is to be done with it: "carriage2", "choose2", "open2".
	Ref<Node> gameGuide_getTarget(const std::string &item) override
	{
		static const std::map<std::string, const char *> parts{
			{"carriage", "bgCarriage"}, {"choose", "btnChooseHero"}, {"open", "btnOpenRwd"}};
		// The last character is the carriage number, so "choose2" is split into "choose" and 2,
		// and the number must be a single digit. An unknown word goes to the base class.
		auto part = parts.find(item.substr(0, item.size() - 1));
		return part == parts.end() ? topBarPanel::gameGuide_getTarget(item) : carriage(item.back() - '0')->child(part->second);
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_DIPLOMACY_NEW_SYNC", [this](const Value &message) { refresh(message["queeuData"]["index"]); });
		listen("MESSAGE_SYSTEM_UNLOCK", [this] { onInit(); });
		for (const char *answer :
			 {"MESSAGE_DIPLOMACY_DISPATCH_RET", "MESSAGE_DIPLOMACY_QUICK_FINISH_RET", "MESSAGE_DIPLOMACY_OPEN_RET"})
			listen(answer, [this](const Value &message) {
				if (message["result"].toBool())
					refresh(message["queueIndex"]);
			});
	}
	void onRestore() override { onInit(); }

	void refresh(const Value &index)
	{
		// Other numbers are dropped, since carriage() would build a node name from them.
		if (index.toInt() >= 1 && index.toInt() <= DiplomacyCtrl::carriages)
			carriage(index.toInt())->updateQueue();
	}
	ViewRef<diplomacy::diplomacyCarriageItem> carriage(int index) const
	{
		return child("diplomacyCarriageItem" + std::to_string(index))->as<diplomacy::diplomacyCarriageItem>();
	}
};

const Screen<DiplomacyMainView> diplomacyMainViewScreen{"DiplomacyMainView"};

} // namespace game
