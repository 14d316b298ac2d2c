/*
 * Registers three panels by name. One shows a chapter's name and suggested power and leads on to
 * the choice of troops, one shows two texts handed over in a message, and one shows the player's
 * own standing. Their labels are filled from onInit. Only the last goes on listening, and redraws
 * its stamina and crystals when a message says that they changed.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerResourceCtr.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ProgressBar.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"

// Small panels at the entry of a chapter, opened by name over the screen that is seen.
namespace game {

namespace {

// A chapter's stage in short, and the way to its battle. cfg: its chapter data; btn: whatever opened it, told when it closes.
class ChapterDetailView : public basePanel {
public:
	struct Args {
		Value btn, cfg;
		static Args from(const Value &data) { return {data["btn"], data["cfg"]}; }
	};
	explicit ChapterDetailView(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btn_close")->setClickCallback([this] { closePanel(); });
		child<Button>("btn_challenge")->setClickCallback([this] {
			// Works on a clone, so that battleType is written into data of its own and not into
			// the cfg the opener passed. The same table then serves as chapterData and as limit.
			Value data = args_.cfg.clone();
			data.set("battleType", BattleTypeEnum::PVE_CHAPTER);
			gUIMgr->show("TroopSelectView", Value::table({{"chapterData", data}, {"limit", data}}));
		});
	}
	void onInit(const Args &args)
	{
		// Kept beyond this call: the challenge button reads cfg when it is clicked, and onDestroy
		// hands back btn.
		args_ = args;
		int chapterID = args.cfg["chapterID"].toInt(), sectionID = args.cfg["sectionID"].toInt();
		setLocalString(child<Label>("txt_name"), i18nt(mainChapterRead::getChapterName(chapterID)));
		setLocalString(
			child<Label>("lab_power"),
			i18nt(100011,
				  {{"power", ZadaDConvertNumberWithIndentation(mainSectionRead::getCfg(sectionID)["powerSug"].toReal())}}));
	}

private:
	// Tied to destruction and not to the close button, so the opener hears of it whichever way the
	// panel goes.
	void onDestroy(bool, bool) override { send("MESSAGE_CHAPTER_CHAPTERPOINT", {{"btn", args_.btn}}); }
	Args args_;
};
const Screen<ChapterDetailView> detail{"ChapterDetailView"};

// A plate with a chapter's name and its place. Touches go through it.
class ChapterBackView : public basePanel {
public:
	struct Args {
		Value name, place;
		// The whole message comes in here, so both texts lie one level down, under data.
		static Args from(const Value &message) { return {message["data"]["name"], message["data"]["place"]}; }
	};
	explicit ChapterBackView(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setSwallowTouches(false);
	}
	void onInit(const Args &args)
	{
		setLocalString(child<Label>("lab_name"), i18nt(args.name));
		setLocalString(child<Label>("lab_place"), i18nt(args.place));
	}
};
const Screen<ChapterBackView> plate{"ChapterBackView"};

// The player's stamina, crystals and level in a bar.
class chapterTop : public basePanel {
public:
	explicit chapterTop(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setSwallowTouches(false);
	}
	void onInit(const Args &)
	{
		// Head, level and experience are drawn once, here. update() covers only stamina and
		// crystals, so whatever else should follow a change needs a place there and a message in
		// onMessageListener.
		UIUtil::updateMyHeadNode(*child("leftTop"));
		child<Label>("lab_lv")->setString(std::to_string(ctrl<PlayerBaseCtr>().getLevel()));
		child<ProgressBar>("barExp")->setPercent(ctrl<PlayerBaseCtr>().getExpPercent());
		update();
	}

private:
	void onMessageListener() override
	{
		// Either message redraws both values; update() sets them afresh and adds nothing up, so
		// extra calls do no harm.
		for (const char *changed : {"MESSAGE_PVE_STAMTAIN_SYNC", "MESSAGE_RESOURCE_CHANGE_SYNC"})
			listen(changed, [this] { update(); });
	}
	void update() const
	{
		Value most = gConfig->getServerConfig("pve_variable", 1, true)["staminaMax"];
		setLocalString(child<Label>("lab_txt1"),
					   i18nt(140032, {{"num1", ctrl<ChapterBattleCtrl>().getStamina()}, {"num2", most}}));
		child<Label>("lab_txt3")
			->setString(
				ZadaDConvertNumberWithIndentation(double(ctrl<PlayerResourceCtr>().getResource(ResourceIDEnum::CRYSTAL))));
	}
};
const Screen<chapterTop> top{"chapterTop"};

} // namespace

} // namespace game
