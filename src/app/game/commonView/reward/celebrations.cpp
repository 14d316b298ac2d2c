/*
 * Fills one shared layout with whatever is to be celebrated: a hero, a troop, a partner, a
 * prisoner, a new level or a look. A screen's onInit() turns its record and the configuration into
 * a Content and hands it to celebrate(), which redraws the layout from it. A tap on the button
 * then leads to next(), which closes the screen, except for the hero screen, which goes through
 * its list first. The single screens are reached by the names they are registered under, so the
 * keys of the record are the contract with the caller.
 */
#include "app/game/commonView/reward/celebrations.h"

#include "app/common/ConfigManager.h"
#include "app/common/developer.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/guardRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/things.h"
#include "app/constdef/ChapterDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityCenterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/store.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/PlayerEnum.h"

namespace game {

const VideoParam partnerLight{.name = {"vfx_ui_partnerget_open"}, .isAutoRemove = true, .isPrepared = true, .isAdditive = true};

constexpr double earliest = 0.5; // before that a tap is one too many

Celebration::Celebration(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setBlurBGEnable(true);
	setPlayOpenSound("sound_common_reward");
	child<Button>("btnNext")->setClickCallback([this] { next(); }, earliest);
}

// Sets or hides each part anew, also those the content leaves empty, because HeroShowView calls
// this again on the same layout for its next hero: a part left alone would still show the one
// before. The figure and the row of things are built afresh, so their old children go first.
void Celebration::celebrate(const Content &content)
{
	setLocalString(child<Label>("txtTitle"), content.title, true);
	setLocalString(child<Label>("labText"), content.text);
	setLocalString(child<Label>("labDetail"), content.detail);
	child("nodeGlow")->as<rewardGlow>()->play();

	Ref<Node> figure = child("nodeFigure");
	figure->removeAllChildren();
	if (content.avatarID) {
		auto who = gameUnitViewsUtils::createAvatarPalaceView(content.avatarID);
		figure->addChild(who->getNode());
		who->playAnimation(content.movement);
	}
	child("shadow")->setVisible(content.avatarID != 0);
	child("imgThing")->setVisible(!content.picture.empty());
	if (!content.picture.empty())
		child<Sprite>("imgThing")->setSpriteFrame(content.picture, false);
	child("stars")->setVisible(content.stars > 0);
	child("nodeStar")->as<heroQualityItem>()->init({.rarity = content.stars, .forceDoLayout = true});
	child("nodeNew")->setVisible(content.isNew);

	Ref<Node> row = child("rowItems");
	row->removeAllChildren();
	for (const ItemInfo &thing : content.items) {
		ViewRef<CommonItemBase> cell = CommonItemBase::create();
		cell->refreshData({.tItemInfo = thing, .bSwallowTouches = true}); // to look at one isn't to go on
		row->addChild(Ref<Node>(&cell->node));
	}
	Ref<Node> stage = child("nodeStage");
	// Going back can bring the next content within the 0.4 seconds of growth; without the stop two
	// scalings would pull at the same node.
	stage->stopAllActions();
	stage->setScale(0.6);
	stage->run(eased(scaleTo(0.4, 1), "EaseBackOut"));
}

// --- heroes and troops

HeroShowView::Args HeroShowView::Args::from(const Value &data)
{
	Args args;
	// An entry without recruitType counts as a hero. It is new if isNew says so or if resultTag
	// isn't 0, and a missing tag reads as 1: {recruitID 7} is new, {recruitID 7, resultTag 0}
	// isn't.
	for (const Value &one : data["dataList"].items())
		args.dataList.push_back(
			{one["recruitType"].toInt(1), one["recruitID"].toWhole(), one["isNew"].toBool() || one["resultTag"].toInt(1) != 0});
	return args;
}

void HeroShowView::onInit(const Args &args)
{
	// Turned round so that next() can take from the end and still keep the given order: A, B, C is
	// held as C, B, A, and A comes first. An empty list closes the screen at once.
	left_.assign(args.dataList.rbegin(), args.dataList.rend());
	next();
}

// Serves the first hero from onInit() and the following ones on a tap or on going back. The entry
// leaves the list before it is shown, so left_ holds just those still to come, and finding it
// empty means that the last one has been seen.
void HeroShowView::next()
{
	if (left_.empty())
		return closePanel();
	Joined one = left_.back();
	left_.pop_back();
	// The number still to come tells whether the player was quicker: with 2 left the timer keeps
	// 2, and after a tap left_ has 1, so the old timer does nothing and the one started by that
	// tap takes over.
	if (constexpr double seen = 2; developer::isOn("testRecruitSwitchHero")) // seconds
		node.after(seen, [this, left = left_.size()] {
			if (left == left_.size()) // nobody has tapped
				next();
		});
	if (one.recruitType == 2) {
		Value row = GuardRead::getGuardBaseCfg(one.recruitID);
		return celebrate({.title = i18nt("celebrate_troop"),
						  .text = i18nt(one.captain.empty() ? "troop_joined" : "troop_led",
										{{"name", i18nt(row["troopName"])}, {"captain", one.captain}}),
						  .picture = row["troopIcon"].toText(),
						  .stars = row["rarity"].toInt(),
						  .isNew = one.isNew});
	}
	int heroID = static_cast<int>(one.recruitID);
	celebrate({.title = i18nt("celebrate_hero"),
			   .text = i18nt("hero_joined", {{"name", i18nt(heroRead::getHeroName(heroID))}}),
			   .avatarID = heroRead::getHeroAvatar(heroID),
			   .movement = "skill", // he shows what he can
			   .stars = heroRead::getTemplateCfg(heroID)["rarity"].toInt(),
			   .isNew = one.isNew});
}
const Screen<HeroShowView> heroes{"HeroShowView", "Celebration"};

namespace {

// The others show one thing and are opened by name with a record.
struct Single : Celebration {
	struct Args {
		Value data;
		static Args from(const Value &data) { return {data}; }
	};
	using Celebration::Celebration;

protected:
	static Value nameOf(int64_t partnerID, int sex = 0)
	{
		return i18nt(ctrl<BeautyCtrl>().getPartnerLookCfgData(partnerID, "name", sex));
	}
	static int avatarOf(int64_t partnerID, int sex = 0)
	{
		return ctrl<BeautyCtrl>().getBeautyAvatarCfg(partnerID, sex)["avatarID"].toInt();
	}
};

// A new level of the player's, with what came with it: {playerLv, before: from which he has risen, rewards}.
struct CoronateResultVIew : Single {
	using Single::Single;
	static bool hasDoor(int systemID) // an event has one only while it is on
	{
		if (lacksStore(systemID))
			return false;
		// A system tied to no event passes; of several events one still running is enough.
		std::vector<int> events = mainUIRead::getActivities(mainUIRead::getCfg(systemID));
		return events.empty() ||
			   std::ranges::any_of(events, [](int event) { return !ctrl<ActivityCenterCtrl>().getTimed(event).isEnd(); });
	}
	// The level before is left out and the new one counts: a rise from 4 to 6 matches conditions
	// for 5 and 6 but not for 4. A condition has its kind at 1 and the level at 2; other kinds are
	// passed over.
	static bool hasNewLevel(const Value &conditions, int before, int level) // one of them is a level that he has just reached
	{
		for (const Value &condition : conditions.items())
			if (int at = condition.at(2).toInt();
				condition.at(1) == int(ConditionTypeEnum::PLAYER_LEVEL) && at > before && at <= level)
				return true;
		return false;
	}
	// Collects the names of the lands and then of the systems that the rise has opened. With none
	// the result is an empty Value rather than a sentence without names, and the screen gets no
	// detail.
	static Value whatOpens(int before, int level)
	{
		std::string names;
		auto add = [&names](const std::string &name) { names += (names.empty() ? "" : i18n("list_comma")) + name; };
		for (int world : {ChapterDef::WorldType::s1, ChapterDef::WorldType::s2})
			for (int chapterID : mainChapterRead::getChaptersByWorld(world)) // a land asks for victories as well
				if (Value row = mainChapterRead::getCfg(chapterID);
					hasNewLevel(row["unlock"], before, level) && ctrl<ChapterBattleCtrl>().canOpenChapter(chapterID))
					add(i18n(row["name"]));
		// A single condition is asked for, because only the level is compared here: with a second
		// one the system might still be closed although the level is reached. A row whose name
		// isn't a table is skipped.
		for (auto [id, row] : gConfig->getServerTable("unlock_config").entries())
			if (Value name = mainUIRead::getBtnName(id.toInt()); name.isTable() && row["unlock"].size() == 1 &&
																 hasNewLevel(row["unlock"], before, level) && // by that alone
																 SystemUnlockCtrl::isBuilt(id.toInt()) && hasDoor(id.toInt()))
				add(i18nt_parse(name).toText());
		return names.empty() ? Value() : i18nt("level_opens", {{"names", names}});
	}
	void onInit(const Args &args)
	{
		auto &player = ctrl<PlayerBaseCtr>();
		// Without playerLv the player's present level is taken, and without before a rise by one:
		// for level 10 that is 9, so just what opens at 10 is named. tabGetRoleRewardAni() in
		// gameUtil relies on this, as it sends no before.
		int level = args.data["playerLv"].toInt(player.getLevel());
		Content content{.title = i18nt("level_title"),
						.text = i18nt("level_reached", {{"lv", level}}),
						.detail = whatOpens(args.data["before"].toInt(level - 1), level),
						.avatarID = ctrl<PlayerDressCtr>().getMyAvatarID()};
		content.items = gameUtil::IntegrationItems(args.data["rewards"]);
		celebrate(content);
		// tabPlayerUpgrade() sets the same mark after opening this screen; here it also covers
		// callers that open it another way.
		player.setUpgradeShown();
	}
};
const Screen<CoronateResultVIew> level{"CoronateResultVIew", "Celebration"};

// Somebody comes to share the royal life: {partnerID, sex}.
struct PartnerUnlockView : Single {
	using Single::Single;
	void onInit(const Args &args)
	{
		int64_t id = args.data["partnerID"].toWhole();
		int sex = args.data["sex"].toInt();
		celebrate({.title = i18nt("celebrate_partner"),
				   .text = i18nt("partner_unlock", {{"name", nameOf(id, sex)}}),
				   .detail = i18nt(ctrl<BeautyCtrl>().getPartnerLookCfgData(id, "introduce")),
				   .avatarID = avatarOf(id, sex),
				   .stars = beautyRead::getBeautyRarity(id),
				   .isNew = true});
		// A light loaded ahead is used if there is one; otherwise a new one is made. This has to
		// come after celebrate(), which empties nodeFigure, and at -1 the light lies behind the
		// figure.
		Ref<VideoSprite> light = videoMgr->getPreparVideo(partnerLight.name.front());
		if (!light)
			light = videoMgr->newVideo(*this, partnerLight);
		constexpr double chest = 360; // above his feet
		light->setPosition(0, chest);
		child("nodeFigure")->addChild(light, -1);
		light->start();
	}
};
const Screen<PartnerUnlockView> partner{"PartnerUnlockView", "Celebration"};

// Somebody was caught: {prisonerID, reward: what it has brought}.
struct PrisonerCustodyView : Single {
	using Single::Single;
	void onInit(const Args &args)
	{
		Value row = prisonRead::getPrisonerCfg(args.data["prisonerID"].toWhole());
		// Without a reward in the record the row of things stays empty; tabPrisonShowListAni() in
		// gameUtil sends the prisonerID alone.
		celebrate({.title = i18nt("celebrate_prisoner"),
				   .text = i18nt("prisoner_custody", {{"name", i18nt(row["prisonerName"])}}),
				   .detail = i18nt("prisoner_term", {{"time", ZadaDGetRemainTimeString(row["term"].toReal())}}),
				   .avatarID = row["prisonerAvatar"].toInt(),
				   .movement = "angry",
				   .items = thingsOf(args.data["reward"])});
	}
};
const Screen<PrisonerCustodyView> prisoner{"PrisonerCustodyView", "Celebration"};

// The player and a partner have come closer: {haremIntimateLvData {partnerID, intimateOldLv, intimateNowLv, relationshipReward}}.
struct LevelStageView : Single {
	using Single::Single;
	void onInit(const Args &args)
	{
		const Value &change = args.data["haremIntimateLvData"];
		int64_t id = change["partnerID"].toWhole();
		celebrate({.title = i18nt("celebrate_closer"),
				   .text = i18nt("partner_stage", {{"name", nameOf(id)}}),
				   .detail = i18nt("partner_steps", {{"old", change["intimateOldLv"]}, {"new", change["intimateNowLv"]}}),
				   .avatarID = avatarOf(id),
				   .items = thingsOf(change["relationshipReward"])});
	}
};
const Screen<LevelStageView> closeness{"LevelStageView", "Celebration"};

// A partner's family has reached another level: {partnerID}. From now on it counts as shown.
struct PartnerTipBackgroundView : Single {
	using Single::Single;
	void onInit(const Args &args)
	{
		int64_t id = args.data["partnerID"].toWhole();
		// The level is read when the screen opens, not taken from the record, and the same number
		// goes into the mark, the text and the gain, so the three agree.
		int clan = beautyRead::getBeautyClan(id), reached = BeautyFamilyCtrl::getFamilyLevel(clan);
		Value row = beautyRead::getClanCfg(clan);
		ctrl<BeautyFamilyCtrl>().setShowTipFamilyLevelRecord(clan, reached);
		celebrate({.title = i18nt("celebrate_family"),
				   .text = i18nt("partner_family", {{"name", i18nt(row["name"])}, {"lv", reached}}),
				   .detail = BeautyFamilyCtrl::getGain(clan, reached),
				   .avatarID = avatarOf(id)});
	}
};
const Screen<PartnerTipBackgroundView> family{"PartnerTipBackgroundView", "Celebration"};

// Something new to wear, on who wears it, or a scene to stand in: {decorationID}.
struct SkinGet : Single {
	using Single::Single;
	void onInit(const Args &args)
	{
		int64_t id = args.data["decorationID"].toWhole(), lookID = skinRead::getLookID(id);
		Value row = skinRead::getDecorate(id), time = skinRead::getItemShowTimeDesc(id);
		int64_t partnerID = row["partnerID"].toWhole();
		int sex = partnerID ? ctrl<BeautyCtrl>().getPartnerSex(partnerID) : 0;
		// The player's own avatar in this look comes first, then the one set for the look and the
		// sex. If both are 0 it is a scene: the title changes and the icon takes the place of the
		// figure.
		int own = ctrl<PlayerDressCtr>().getMyAvatarIn(lookID), avatarID = own ? own : skinRead::getAvatar(lookID, sex);
		// A partner goes before a hero; with neither no wearer is named, and the detail tells just
		// how long the look lasts.
		Value wearer = partnerID       ? nameOf(partnerID, sex)
					   : row["heroID"] ? i18nt(heroRead::getHeroName(row["heroID"].toInt()))
									   : Value();
		Value lasts = time ? i18nt("look_lasts", {{"time", time}}) : i18nt("look_stays");
		celebrate({.title = i18nt(avatarID ? "celebrate_look" : "celebrate_scene"),
				   .text = i18nt(row["name"]),
				   .detail = wearer ? i18nt("look_for", {{"name", wearer}, {"lasts", lasts}}) : lasts,
				   .avatarID = avatarID,
				   .picture = avatarID ? "" : row["icon"].toText(),
				   .isNew = ctrl<SkinCtrl>().popNewSkin(lookID)});
	}
};
// Five names for one class, none of which changes what it does: figure or scene follows from the
// decoration, not from the name.
const Screen<SkinGet> suit{"PlayerDressGet", "Celebration"}, scene{"PlayerSceneGet", "Celebration"},
	partnerLook{"PartnerDressGet", "Celebration"}, partnerScene{"PartnerSceneGet", "Celebration"},
	heroLook{"GetHeroSkinView", "Celebration"};

} // namespace

} // namespace game
