/*
 * Fills three boxes from config rows, controller data and the Value tables they are opened with,
 * which each Args::from turns into plain fields. RecruitHeroView draws a hero once and then
 * refreshes only his shards and the wish. SummonDrawingView keeps its records in a stack that both
 * a chain of timers and the player's taps empty, so every step has to allow for the other having
 * been there first. TavernOddsView works its shares out from one config row and sizes itself to
 * the result.
 */
#include "app/common/ConfigManager.h"
#include "app/common/Hero.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/skillRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/boxShape.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/controls/goalBar.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"

// What opens over the tavern: who somebody is, what calls have brought, and what they can bring.
namespace game {

// Somebody who can be called: who he is, how many of his shards are there, and the wish for him.
class RecruitHeroView : public touchPanel {
public:
	struct Args {
		int poolID = 0, heroID = 0;
		static Args from(const Value &data) { return {data["poolID"].toInt(), data["heroID"].toInt()}; }
	};
	explicit RecruitHeroView(Node &layout) : touchPanel(layout)
	{
		figure_->setExtraScale(0.42);
		child("nodeFigure")->addChild(figure_->getNode());
		child<Button>("btnMore")->setClickCallback(
			[this] { gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", args_.heroID}})); });
		btnWish->setClickCallback([this] {
			// The ids come from args_, so the request goes out before the box that holds them is
			// closed.
			ctrl<SummonCtrl>().reqWish(args_.poolID, args_.heroID);
			closePanel();
		});
	}
	void onInit(const Args &args)
	{
		// Must come before fill(), which finds the hero by args_; the button callbacks read it
		// too, at the time of the tap.
		args_ = args;
		Hero hero = Hero::of(args.heroID);
		gameUnitViewsUtils::updateAvatarPalaceView(*figure_, hero.getAvatarID());
		setLocalString(child<Label>("txtTitle"), i18nt(heroRead::getHeroName(args.heroID)));
		setLocalString(child<Label>("labTitle"), i18nt(heroRead::getHeroTitle(args.heroID)));
		child<Sprite>("iconElement")->setSpriteFrame(gemRead::get_iconCamp(hero.getElement()), false);
		child("nodeStar")->as<heroQualityItem>()->init({.rarity = hero.getRarity(), .forceDoLayout = true});
		showSkill(heroRead::getTemplateCfg(args.heroID));
		fill();
	}

private:
	void onMessageListener() override
	{
		// Shards can arrive while the box is open. Portrait, names and skill hang on the hero's id
		// alone, so only fill() runs again.
		listen("MESSAGE_SERVER_ITEM_NUM_CHANGE", [this] { fill(); });
	}
	void showSkill(const Value &hero) // what he casts; the handbook tells the rest
	{
		// Rows are added below, so old ones have to go first, or a second onInit would stack them.
		child("nodeSkill")->removeAllChildren();
		// A hero names his skill by activeID, and the table has a row for each level of it. Only
		// the row of level 1 or less is wanted; a row without a level counts as 1 through the
		// default of toInt.
		for (auto [id, skill] : gConfig->getServerTable("skill_active").entries())
			if (skill["activeID"] == hero["skillActive"] && skill["level"].toInt(1) <= 1) {
				Ref<Node> row = loadLayout("heroSkillRow");
				childOf<Sprite>(*row, "iconSkill")->setSpriteFrame(skillRead::getSKillActiveIcon(id.toInt()), false);
				setLocalString(childOf<Label>(*row, "labName"), i18nt(skillRead::getSkillActiveName(id.toInt())));
				setLocalString(childOf<Label>(*row, "labDesc"),
							   skillRead::getSkillActiveShowDesc(id.toInt(), hero["attack"].toWhole()));
				child("nodeSkill")->addChild(row);
			}
	}
	// Looks the hero up in his pool's list each time, so the numbers are the controller's current
	// ones. If the pool does not hold him, bar, button and label stay as they are.
	void fill()
	{
		for (const HeroShards &one : ctrl<SummonCtrl>().getHeroes(args_.poolID))
			if (one.heroID == args_.heroID) {
				showGoal(*child("barShards"), {.reached = one.owned,
											   .goal = one.needed,
											   .text = i18nt("tavern_shards", {{"num", one.owned}, {"need", one.needed}})});
				bool isWished = ctrl<SummonCtrl>().getWished(args_.poolID).heroID == one.heroID;
				// A wish is offered only for a hero who is missing and not wished for yet. The
				// label depends on the wish alone, so it stays for a wished hero who is no longer
				// missing.
				btnWish->setVisible(one.isMissing() && !isWished);
				child("labWished")->setVisible(isWished);
			}
	}
	Args args_;
	// These initialisers run after touchPanel is built and before the constructor's body, which
	// already uses both figure_ and btnWish.
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	Ref<Button> btnWish = child<Button>("btnWish");
};

// What calls have brought comes out of a light, one after another. All of it is in the bag already: a tap shows the rest at once,
// the next one ends it.
class SummonDrawingView : public basePanel {
public:
	struct Args {
		std::vector<Value> brought; // records {heroID, reward, isGift}
		static Args from(const Value &data)
		{
			Args args;
			for (const Value &one : data["results"].items())
				args.brought.push_back(one);
			// The gift goes in after the results and is therefore shown last. The mark is set on a
			// clone, so the data handed in stays as it came.
			if (data["gift"]) {
				args.brought.push_back(data["gift"].clone());
				args.brought.back().set("isGift", true);
			}
			return args;
		}
	};
	explicit SummonDrawingView(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setCantNavigateBack();
		child<Button>("btnGround")->setClickCallback([this] {
			if (left_.empty())
				return closePanel();
			// Each showNext() takes one record off, so the loop ends. Timers still waiting then
			// find an empty stack or a changed count and do nothing.
			while (!left_.empty())
				showNext();
		});
	}
	void onInit(const Args &args)
	{
		// Stored in reverse so that the next record can be taken off the back: A, B, gift becomes
		// gift, B, A, and A comes out first.
		left_.assign(args.brought.rbegin(), args.brought.rend());
		child("gridCells")->removeAllChildren();
		child("labGoOn")->setVisible(false);
		child("nodeLight")->removeAllChildren();
		// With nothing brought the box closes at once; the back() below needs at least one record.
		if (left_.empty())
			return closePanel();
		// One video serves the whole drawing, and its colour word is that of the first record to
		// come out.
		child("nodeLight")
			->addChild(videoMgr->newVideo(*this, {.name = {"recruit_pool_" + wordOf(left_.back())}, .isLoop = true}));
		soundAux->playName("sound_recruit_star");
		constexpr double dawns = 0.8;
		// The light has 0.8 seconds to itself before the first cell. A tap in that time shows
		// everything, and this call then finds left_ empty.
		node.after(dawns, [this] { showNext(); });
	}

private:
	static std::string wordOf(const Value &brought)
	{
		// The word becomes part of two resource names, the recruit_pool_ video and the
		// effect_recruit_ layout, so each element needs both. A gift's record goes through here as
		// well and must carry a heroID.
		return gemRead::getElementWord(Hero::of(brought["heroID"].toInt()).getElement());
	}
	// Moves one record from left_ into the grid and, if others remain, sets the timer for the
	// next. Called by the first timer, by its own timers and by the tap's loop.
	void showNext()
	{
		if (left_.empty())
			return;
		Value one = left_.back();
		left_.pop_back();
		Ref<Node> cell = loadLayout("summonCell");
		ItemInfo thing = ItemInfo::from(one["reward"]);
		ViewRef<CommonItemBase> item = CommonItemBase::create();
		item->refreshData({.tItemInfo = thing, .bSwallowTouches = true});
		childOf<Node>(*cell, "nodeThing")->addChild(Ref<Node>(&item->node));
		setLocalString(childOf<Label>(*cell, "labName"),
					   i18nt(one["isGift"] ? Value("tavern_gift") : heroRead::getHeroName(one["heroID"].toInt())));
		// The cell joins the grid and is laid out before it is shrunk. It then grows from half
		// size in a quarter of a second, and EaseBackOut carries it a little past full size before
		// it settles.
		child("gridCells")->addChild(cell);
		forceDoLayout(*child("gridCells"));
		ZadaDPlayCreatorAnim(
			*this,
			{.layout = "effect_recruit_" + wordOf(one), .addToObj = childOf<Node>(*cell, "nodeLight"), .isAutoRemove = true});
		cell->setScale(0.5);
		cell->run(eased(scaleTo(0.25, 1), "EaseBackOut"));
		// The hint appears with the last cell, which is when a tap starts to mean closing.
		child("labGoOn")->setVisible(left_.empty());
		constexpr double pause = 0.3;
		// The timer remembers how many records were left. With three, 2 remain after the first: if
		// there are still 2 when it fires, it goes on; a tap has made it 0, and the timer does
		// nothing. Without the check, timers set inside the tap's loop would rely on the guard at
		// the top alone.
		if (!left_.empty())
			node.after(pause, [this, count = left_.size()] {
				if (count == left_.size()) // nobody has tapped
					showNext();
			});
	}
	std::vector<Value> left_; // the next one last
};

// What a call can bring, as the server's rows have it.
class TavernOddsView : public touchPanel {
public:
	explicit TavernOddsView(Node &layout) : touchPanel(layout) { node.as<BoxShape>()->keepHeight(); }
	void onInit(const Args &)
	{
		child("columnOdds")->removeAllChildren();
		Value rules = gConfig->getServerConfig("recruit_variable", 1, true);
		// The second entry of each row is a weight, not a share, so the sum is needed before any
		// row can be written. Weights of 1 and 3 add up to 4 and are passed on as 2500 and 7500,
		// the whole being 10000. With no rows nothing is divided.
		double all = 0;
		for (const Value &odd : rules["counts"].items())
			all += odd.at(1).toReal();
		for (const Value &odd : rules["counts"].items()) {
			Ref<Node> row = loadLayout("tavernOdd");
			childOf<Label>(*row, "labShare")->setString(percentText(10000 * odd.at(1).toReal() / all));
			// The third entry picks the sentence: zero takes the text for all, any other number
			// the text that names a count.
			setLocalString(childOf<Label>(*row, "labWhat"),
						   i18nt(odd.at(2).toWhole() ? "tavern_odds_count" : "tavern_odds_all", {{"num", odd.at(2)}}));
			child("columnOdds")->addChild(row);
		}
		// Unlike the weights, wishShare is multiplied by 100 only: 25 is passed on as 2500, the
		// same figure as a weight of 1 in 4.
		setLocalString(child<Label>("labWish"),
					   i18nt("tavern_odds_wish", {{"share", percentText(100 * rules["wishShare"].toReal())}}));
		setLocalString(child<Label>("labGift"),
					   i18nt("tavern_odds_gift", {{"calls", rules["giftCalls"]}, {"num", rules["giftShards"]}}));
		// Both layouts run before the height of columnAll is read below; read earlier, it would
		// not take in the rows just added. A column 400 high makes the box 520.
		forceDoLayout(*child("columnOdds"));
		forceDoLayout(*child("columnAll"));
		constexpr double around = 120; // the title, and room below
		child("nodeMain")
			->setContentSize(child("nodeMain")->getContentSize().width, around + child("columnAll")->getContentSize().height);
	}
};

const Screen<RecruitHeroView> recruitHeroViewScreen{"RecruitHeroView"};
const Screen<SummonDrawingView> summonDrawingViewScreen{"SummonDrawingView"};
const Screen<TavernOddsView> tavernOddsViewScreen{"TavernOddsView"};

} // namespace game
