/*
 * Two test screens: one sends attack effects up the screen, the other shows the gems of each skin
 * in a list. A flying effect carries its own speed and removes itself at its goal. The skin is a
 * setting shared with the game, so a row switches it only while it makes its gems and then puts it
 * back. Choosing a skin sets it for good and makes the gems of an open battle anew.
 */
#include "app/common/helpers/animations.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/developer/testPanel.h"
#include "app/game/developer/workshop/GemQueue.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "battle/gem/GemMatchUtils.h"
#include "engine/base/Random.h"
#include "engine/text/Label.h"

// How gems fly at the enemies, and how they look in each of their skins.
namespace game::developer {

namespace {

// --- flights

class testGemAttack : public testPanel {
public:
	explicit testGemAttack(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		on("btnAttack", [this] {
			for (int left = randomWhole(1, 40); left > 0; left--)
				fly();
		});
	}

private:
	void fly()
	{
		auto attacker = ZadaDCreateCreatorNode(gemRead::getAttackerEfx(randomWhole(1, 5)));
		if (!attacker)
			return;
		attacker->setPosition(randomWhole(50, 600), 0);
		node.addChild(attacker, 1);
		ZadaDPlayCreatorAnim(*this, {.target = attacker, .loop = true});
		double height = randomWhole(850, 1000);
		// The callback holds a bare pointer, since it belongs to the node itself: a Ref would let
		// the node keep itself alive. Each flight has its own copy of now, which changes from
		// frame to frame.
		attacker->schedule([attacker = attacker.get(), height, now = gemRead::getGemAttackSpeed(1, 3)](double seconds) mutable {
			// The acceleration grows too. With speed 100, acce 50, acce_acce 20 and 0.1 seconds,
			// acce becomes 52, the speed 105.2 and the way 10.52.
			now.acce += now.acce_acce * seconds;
			now.speed = std::min(now.speed + now.acce * seconds, now.maxSpeed);
			// Never beyond the goal, so the test below is met exactly there.
			attacker->setPositionY(std::min(height, attacker->getPositionY() + now.speed * seconds));
			if (attacker->getPositionY() >= height)
				attacker->removeFromParent();
		});
	}
};

const Screen<testGemAttack> attack{"testGemAttack"};

// --- skins

class SkinRow : public View {
public:
	using Record = gemRead::Skin;
	using View::View;
	void init(const gemRead::Skin &skin, int)
	{
		using battle::GemEffectTypeEnum;
		child<Label>("labSkin")->setString("珠子皮肤 " + i18n(gemRead::getGemSkinName(skin)));
		auto gems = child("nodeGems");
		// A row can be filled more than once, and the old gems would stay below the new ones.
		gems->removeAllChildren();
		// gemNode() is given no skin, so the shared one is changed for as long as the gems are
		// made.
		gemRead::Skin own = gemRead::getGemSkin();
		gemRead::setGemSkin(skin);
		int i = 0;
		for (int faction = battle::GemFactionTypeEnum::FIRE; faction <= battle::GemFactionTypeEnum::HOLY; faction++)
			for (int effect : {GemEffectTypeEnum::PENTA, GemEffectTypeEnum::QUAD, GemEffectTypeEnum::NORMAL}) {
				auto gem = GemQueue::gemNode(battle::EncodeGemConfigID(faction, battle::GemKindTypeEnum::NORMAL, effect), 80);
				gem->setPosition(45 + i % 5 * 84, 40 + i / 5 * 84);
				gems->addChild(gem);
				i++;
			}
		// Without this, looking at the list would change the skin that is in use.
		gemRead::setGemSkin(own);
	}
};

class testGemSkin : public testPanel {
public:
	explicit testGemSkin(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		std::vector<gemRead::Skin> skins{gemRead::Skin::glass, gemRead::Skin::runes, gemRead::Skin::stones};
		child<ScrollView>("caseScrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<SkinRow>(child("rowSkin"), skins, [](SkinRow &row, const gemRead::Skin &skin, int) {
				row.child<Button>("btnChoose")->setClickCallback([skin] { choose(skin); });
			}));
	}

private:
	static void choose(gemRead::Skin skin)
	{
		gemRead::setGemSkin(skin);
		ZadaDShowMsgTip("切换宝石皮肤: " + i18n(gemRead::getGemSkinName(skin)));
		// With no battle open, the setting and the tip are all there is to do.
		auto view = gUIMgr->get<BattleView>();
		if (!view || !view->gemBoardView)
			return;
		// Rows and columns count from 1, and places without a gem are passed over.
		for (int row = 1; row <= battle::GemRowNum; row++)
			for (int col = 1; col <= battle::GemColNum; col++)
				if (auto gem = view->gemBoardView->getGemNodeByRC(row, col); gem && gem->gem)
					gem->init(GemPtr(gem->gem));
	}
};

const Screen<testGemSkin> skin{"testGemSkin"};

} // namespace

} // namespace game::developer
