#include "app/common/ConfigManager.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/adventureRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/things.h"
#include "app/game/commonView/stages/NoviceTrainConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterTool.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/HuntCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/troopSelect/troopSelectBase.h"
#include "server/ResourceEnum.h"

// The team choices of all fights but the campaign's, and the editors that only keep a party. Each is opened by name with a
// record: docs/teams.md.
namespace game {

namespace {

using PartyType = HeroPartyCtrl::PartyType;

// Begins the battle of its chapter data {chapterID, sectionID, chapterType, battleType...}; the stage's row says what it
// costs, where it is fought and with which limits.
class StageChoice : public troopSelectBase {
public:
	struct Args {
		Value data;
		static Args from(const Value &data) { return {data}; }
	};
	using troopSelectBase::troopSelectBase;

protected:
	Choice choiceOf(const Value &data)
	{
		data_ = data;
		const Value &chapter = data["chapterData"];
		Value stage = gConfig->getServerConfig("battle_section", chapter["sectionID"].toInt(), true);
		Value field = gConfig->getServerConfig("field_state", stage["waves"].at(1)["fieldID"], true);
		Choice choice{.selectGroupID = data["selectGroupID"].toInt(),
					  .battleType = chapter["battleType"].toInt(),
					  .arrayLimitID = data["arrayLimitID"].toInt(stage["arrayLimitID"].toInt()),
					  .filterHeroList = data["filterHeroList"],
					  .ruleType = data["ruleType"].toInt(3),
					  .powerSug = data["power"].toReal(),
					  .scene = resourceRead::getIcon(field["scene"].toWhole())};
		choice.battle = chapter;
		choice.cost = thingsOf(stage["challengeNeed"]);
		if (stage["isChallengeFree"].toInt())
			for (ItemInfo &cost : choice.cost)
				cost.count = 0;
		return choice;
	}
	void makewar(const Value &party) override
	{
		ChapterTool::fight(data_["chapterData"], party, {*this, [this](bool hasBegun) {
															 if (!hasBegun)
																 return unlock();
															 onBegun(data_["chapterData"]["sectionID"].toInt());
															 closePanel();
														 }});
	}
	virtual void onBegun(int /*sectionID*/) {}
	const Value &chapterData() const { return data_["chapterData"]; }

private:
	Value data_;
};

// A stage of an event, some of whose heroes may be barred.
struct ActivityChapterTroopSelectView : StageChoice {
	using StageChoice::StageChoice;
	void onInit(const Args &args) { init(choiceOf(args.data)); }
};
const Screen<ActivityChapterTroopSelectView> activity{"ActivityChapterTroopSelectView", "troopSelectBase"};

// A stage of the adventure, whose first battle may have a guide of its own.
struct AventureChapterTroopSelectView : ActivityChapterTroopSelectView {
	using ActivityChapterTroopSelectView::ActivityChapterTroopSelectView;
	void onBegun(int sectionID) override
	{
		if (int64_t guide = adventureSectionRead::getPlotGroup(sectionID))
			NoviceTrainConfig::startActivityGuide(guide);
	}
};
const Screen<AventureChapterTroopSelectView> adventure{"AventureChapterTroopSelectView", "troopSelectBase"};

// A hunt, which hosts its battle by itself.
struct HuntTroopSelectView : ActivityChapterTroopSelectView {
	using ActivityChapterTroopSelectView::ActivityChapterTroopSelectView;
	void makewar(const Value &party) override
	{
		ctrl<HuntCtrl>().battle = chapterData();
		ctrl<HuntCtrl>().party = party;
		gGamePlay->enterHuntBattle();
	}
	void onMessageListener() override
	{
		ActivityChapterTroopSelectView::onMessageListener();
		listen("MESSAGE_HUNT_START_FAIL", [this] { unlock(); });
		listen("MESSAGE_BATTLE_BEGIN_RET", [this](const Value &answer) {
			if (answer["result"])
				closePanel();
		});
	}
};
const Screen<HuntTroopSelectView> hunt{"HuntTroopSelectView", "troopSelectBase"};

// The alliance's boss, who takes the boss's own stamina.
struct AllianceBossSelectView : StageChoice {
	using StageChoice::StageChoice;
	void onInit(const Args &args)
	{
		Choice choice = choiceOf(args.data);
		choice.cost = {ItemInfo{{ResourceTypeEnum::BOSS_STA, ResourceIDEnum::BOSS_STA, 1}}};
		init(choice);
	}
};
const Screen<AllianceBossSelectView> boss{"AllianceBossSelectView", "troopSelectBase"};

// A fight without a place in the campaign, or with isGroup the one team of a season's group, which blockEditTeam protects.
struct TroopSelectView : StageChoice {
	using StageChoice::StageChoice;
	void onInit(const Args &args)
	{
		Choice choice = choiceOf(args.data);
		if (args.data["isGroup"].toBool()) {
			choice.partyType = PartyType::GROUP;
			choice.blockEdit = args.data["blockEditTeam"].toBool();
			choice.hasFight = false;
			choice.hideItem = true; // nobody can use any in these fights
		}
		init(choice);
	}
};
const Screen<TroopSelectView> custom{"TroopSelectView", "troopSelectBase"};

// Parties that are kept for later, without a fight: {selectGroupID, selectHeroPos}.
struct PartyEditor : troopSelectBase {
	struct Args {
		int selectGroupID = 1, selectHeroPos = 0;
		static Args from(const Value &data) { return {data["selectGroupID"].toInt(1), data["selectHeroPos"].toInt()}; }
	};
	PartyEditor(Node &layout, int partyType, const char *title, bool hideItem = false)
		: troopSelectBase(layout), partyType_(partyType), title_(title), hideItem_(hideItem)
	{
	}
	void onInit(const Args &args)
	{
		init({.title = i18nt(title_),
			  .partyType = partyType_,
			  .selectGroupID = args.selectGroupID,
			  .filterHeroList = partyType_ == PartyType::TITAN ? inOtherTeams(args.selectGroupID) : Value(),
			  .ruleType = 5,
			  .hasFight = false,
			  .stopScroll = partyType_ == PartyType::TITAN, // which ones are open is told where they are chosen
			  .hideItem = hideItem_,
			  .selectHeroPos = args.selectHeroPos});
	}

private:
	Value inOtherTeams(int index) const // a hero goes with one of them
	{
		Value heroes = Value::table();
		for (auto [number, party] : ctrl<HeroPartyCtrl>().getHeroPartyByType(partyType_).entries())
			for (const Value &place : party["heroInfos"].items())
				if (number != index)
					heroes.set(place["heroID"], number);
		return heroes;
	}
	int partyType_;
	const char *title_;
	bool hideItem_; // nobody can use any in these fights
};

struct CustomizeTroopSelectView : PartyEditor {
	explicit CustomizeTroopSelectView(Node &layout) : PartyEditor(layout, PartyType::CUSTOMIZE, "party_own") {}
};
struct TrophyTroopSelectView : PartyEditor {
	explicit TrophyTroopSelectView(Node &layout) : PartyEditor(layout, PartyType::CUSTOMIZE, "party_attack", true) {}
};
struct PvpTroopSelectView : PartyEditor {
	explicit PvpTroopSelectView(Node &layout) : PartyEditor(layout, PartyType::PVP, "party_defence", true) {}
};
struct TitanTroopSelectView : PartyEditor {
	explicit TitanTroopSelectView(Node &layout) : PartyEditor(layout, PartyType::TITAN, "party_titan") {}
};
const Screen<CustomizeTroopSelectView> customize{"CustomizeTroopSelectView", "troopSelectBase"};
const Screen<TrophyTroopSelectView> attack{"TrophyTroopSelectView", "troopSelectBase"};
const Screen<PvpTroopSelectView> defence{"PvpTroopSelectView", "troopSelectBase"};
const Screen<TitanTroopSelectView> titans{"TitanTroopSelectView", "troopSelectBase"};

} // namespace

} // namespace game
