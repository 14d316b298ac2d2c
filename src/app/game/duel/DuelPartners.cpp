/*
 * Fills the column of partners and the detail above it, both through showRows with differently
 * named rows. show comes first, for it keeps the element in faction_, which showRows and
 * showDetail read; from then on the detail can be opened and closed at will and is filled anew at
 * each opening. A new hero refreshes an open detail too.
 */
#include "app/game/duel/DuelPartners.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/DuelCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

namespace {

constexpr int places = 4;

} // namespace

DuelPartners::DuelPartners(Node &screen) : View(screen)
{
	child<Button>("btnBGMask")->setClickCallback([this] { showDetail(false); });
	child<Button>("btnBGMask")->setSwallowTouches(false);
}

void DuelPartners::show(int faction)
{
	constexpr double apart = 0.03;
	child("nodePartners")->setVisible(faction != 0);
	if (!faction) {
		showDetail(false);
		return;
	}
	faction_ = faction;
	showRows("partner", "headL");
	int count = int(std::min<size_t>(ctrl<DuelCtrl>().getAllBeautyList(faction).size(), places));
	for (int i = 1; i <= count; i++) { // the last one is the uppermost, and comes first
		Ref<Node> row = child("partner" + std::to_string(i));
		childOf<Sprite>(*row, "framePartnerHead")->setSpriteFrame("frame_duel_" + gemRead::getElementWord(faction), false);
		row->stopAllActions();
		row->setCascadeOpacityEnabledEx(true);
		row->setOpacity(0);
		// With four partners the waits are 0.09, 0.06, 0.03 and 0 seconds from partner1 to
		// partner4.
		row->run(sequence({delay((count - i) * apart), fadeIn(0.1)}));
	}
	showDetail(isDetailShown());
}

// Those of the element, each with what she adds to its heroes; who isn't the player's yet stands in grey, with what she would
// add.
void DuelPartners::showRows(const std::string &names, const char *picture)
{
	auto partners = ctrl<DuelCtrl>().getAllBeautyList(faction_);
	for (int i = 1; i <= places; i++) {
		Ref<Node> row = child(names + std::to_string(i));
		row->setVisible(size_t(i) <= partners.size());
		if (size_t(i) > partners.size())
			continue;
		const auto &partner = partners[size_t(i) - 1];
		Value avatar = ctrl<BeautyCtrl>().getBeautyAvatarCfg(partner.partnerID);
		childOf<Sprite>(*row, "imgPartner")->setSpriteFrame(avatar[picture].toText(), false);
		childOf<Label>(*row, "labNum")->setString("+" + percentText(double(partner.powerValue)));
		// The same code fills both kinds of row, so a name or a button that a row doesn't have is
		// skipped.
		if (Ref<Label> name = row->find<Label>("labName"))
			setLocalString(name, i18nt(ctrl<BeautyCtrl>().getPartnerLookCfgData(partner.partnerID, "name")));
		if (Ref<Button> button = row->find<Button>("btnPartner"))
			resItemFactory::onBtnItem(button, {{ResourceTypeEnum::PARTNER, partner.partnerID}});
		// Rows are used again for other partners: the plain Hsl{} takes off a grey that the last
		// one left.
		UIUtil::SetHSL(*row, partner.isUnlock ? UIUtil::Hsl{} : UIUtil::Hsl{0, -75, -40}, true);
	}
}

void DuelPartners::showDetail(bool shows)
{
	Ref<Node> detail = child("nodePartnerDetail");
	detail->setVisible(shows);
	child("btnBGMask")->setVisible(shows);
	if (!shows)
		return;
	showRows("detail", "halfBody");
	int64_t sum = 0;
	auto partners = ctrl<DuelCtrl>().getAllBeautyList(faction_);
	for (const auto &partner : partners)
		sum += partner.powerValue; // also of those who are still to be won
	setLocalString(child<Label>("labTotalAddtion"), i18nt(141031, {{"num", "+" + percentText(double(sum))}}));
	// With no partner there is no row to point at, and the name below would be partner0; the sum
	// is already set to zero.
	if (partners.empty())
		return;
	Ref<Node> top = child("partner" + std::to_string(std::min<size_t>(partners.size(), places))); // its arrow points there
	// The row's upper edge is brought into the detail's parent, and 24 above it lies the detail's
	// lower edge. With the edge at 300 and a height of 200 the middle goes to 300 + 24 + 100 =
	// 424.
	detail->setPositionY(detail->getParent()->toNode(top->toWorld({0, top->getContentSize().height})).y + 24 +
						 detail->getContentSize().height / 2);
}

} // namespace game
