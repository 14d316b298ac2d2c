/*
 * Shows the partners in a grid and requests the chosen one for the player. Each cell draws one row
 * of the partner table, and recruit() takes the grid's current choice, checks with BeautyCtrl
 * whether it is owned already and otherwise sends a single resource request. The constructor fills
 * the grid before it chooses the first row, so the list must not be empty.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/developer/panel/grants.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

// Gives any partner whom the player doesn't have yet.
namespace game::developer {

namespace {

// Only a stored 1 gives 1. Another value, an unset one or a missing controller gives 2, so names
// and pictures are looked up with one of two numbers.
int shownSex()
{
	int sex = hasCtrl<PlayerBaseCtr>() ? ctrl<PlayerBaseCtr>().getSexualOrientation().value_or(0) : 0;
	return sex == 1 ? 1 : 2;
}

class beautyItem : public View {
public:
	using Record = Value; // a row
	explicit beautyItem(Node &cell) : View(cell) {}
	static int64_t idOf(const Value &row) { return row["partnerID"].toWhole(); }
	void init(const Value &row, int)
	{
		int faction = row["faction"].toInt();
		child<Sprite>("bgPartnerColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
		child<Sprite>("framePartnerColor")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
		child<Sprite>("iconPartnerAvatar")
			->setSpriteFrame(beautyRead::getBeautyAvatarCfg(idOf(row), shownSex())["headL"].toText(), false);
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = row["rarity"].toInt(), .forceDoLayout = true});
		setLocalString(child<Label>("lblItemName"), i18nt(beautyRead::getBeautyName(idOf(row), shownSex())));
	}
};

class testAddBeauty : public testPanel {
public:
	explicit testAddBeauty(Node &layout) : testPanel(layout)
	{
		auto all = beautyRead::getBeautys();
		grid_.show(all);
		grid_.choose(all.front());
		on("btnUse", [this] { recruit(); });
	}

private:
	void recruit()
	{
		// Without either controller the press does nothing.
		if (!hasCtrl<PlayerCheatCtr>() || !hasCtrl<BeautyCtrl>())
			return;
		int64_t partnerID = beautyItem::idOf(*grid_.choice());
		// A record alone doesn't mean that the partner is owned; isGet decides.
		if (auto known = ctrl<BeautyCtrl>().getBeautyInfoByID(partnerID); known && known->isGet)
			ZadaDShowMsgTip("已拥有伴侣");
		else
			ctrl<PlayerCheatCtr>().requestOptionResource(ResourceTypeEnum::PARTNER, partnerID, 1);
	}

	// The callback for a choice is empty because no other control here depends on the row.
	GrantGrid<beautyItem> grid_{child<ScrollView>("scrollView"), child("nodeItem"), {.columns = 5}, [](auto &) {}};
};

const Screen<testAddBeauty> testAddBeautyScreen{"testAddBeauty"};

} // namespace

} // namespace game::developer
