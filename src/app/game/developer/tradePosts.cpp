/*
 * Shows a list of trade posts and lets a hero be chosen for each. A row opens the hero list with
 * the number of its post; the hero list answers with a message and closes; the view writes the
 * hero into its own records and fills the rows anew. No row changes its record itself, so posts_
 * stays the one source of what is shown. A reward box and an attribute tip stand apart from this,
 * and a group of cheat buttons opens the posts and the tip.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/common/util/nodes.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/figures/CommonTalk.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

#include <algorithm>

// A draft of trade posts to which heroes are sent: fixed rows, nothing goes to the server, and what is chosen is forgotten with
// the screen. It opens from the developers' panel alone.
namespace game::developer {

namespace {

// The defaults describe a locked post without a title, extra income or hero, so samples() names
// just what differs.
struct Post {
	int dispatchID = 0, tradeIncomeBaseNum = 0, tradeIncomeAddNum = 0;
	bool unLock = false;
	int progressValue = 3, progressMax = 3, lockLevel = 0;
	const char *bgImg = "";
	Value title = {};
	// Stays 0 until a hero is chosen.
	int64_t selectedHeroID = 0; // the hero's unique id
};
// The three rows cover different cases: open with extra income, open without it, and locked until
// level 15 with no title.
std::vector<Post> samples()
{
	return {{.dispatchID = 1,
			 .tradeIncomeBaseNum = 150,
			 .tradeIncomeAddNum = 8,
			 .unLock = true,
			 .bgImg = "bg_send_01.png",
			 .title = i18nt(220004)},
			{.dispatchID = 2, .tradeIncomeBaseNum = 150, .unLock = true, .bgImg = "bg_send_02.png", .title = i18nt(220006)},
			{.dispatchID = 3, .tradeIncomeBaseNum = 150, .tradeIncomeAddNum = 8, .lockLevel = 15, .bgImg = "bg_send_03.png"}};
}

class dispatchHeroItem : public View {
public:
	using Record = Post;
	explicit dispatchHeroItem(Node &row) : View(row)
	{
		ZadaDChangeTextToHtml(child<Label>("labelTradeIncome"));
		// Reads post_ at the time of the tap. It is still 0 when this handler is made, as init()
		// sets it later.
		auto choose = [this] { gUIMgr->showBox("DispatchHeroListView", Value::table({{"dispatchID", post_}})); };
		child<Button>("btnDispatch")->setClickCallback([] { gUIMgr->showBox("ExtraRewardView"); });
		child<Button>("btnHeroSelect")->setClickCallback(choose);
		// The picture of the chosen hero opens the same list as the button it replaces. Without
		// the check on the phase, the list would open on other phases of the touch too.
		util::addTouch(*child("heroSelected"), [choose](Node &, TouchPhase phase, Point) {
			if (phase == TouchPhase::ended)
				choose();
		});
	}
	void init(const Post &post, int)
	{
		post_ = post.dispatchID;
		// Two ids are in play: the record keeps the unique id of one hero, while the picture is
		// looked up by the heroID found here. A heroID of 0 counts as no hero and shows the button
		// in place of the picture.
		int heroID = ctrl<heroCtrl>().getHeroID(post.selectedHeroID);
		child("heroSelected")->setVisible(heroID);
		child("btnHeroSelect")->setVisible(!heroID);
		if (heroID)
			child<Sprite>("avator_hero")
				->setSpriteFrame(resourceRead::getAvatarHeadL(ctrl<heroCtrl>().getHeroAvatarID(heroID)), false);
		auto select = child<Button>("btnHeroSelect");
		// A locked post without a hero still shows this button, but with no title and deaf to
		// touches.
		select->setTitleText(post.unLock ? i18n(220000) : "");
		select->setTouchEnabled(post.unLock);
		Value more = Value::table({{"color", "#ffcd00"}});
		// The extra income is made into its own piece of text first and then set into the sentence
		// below, where "more" gives it its colour. The first post puts 8 into this piece and the
		// piece beside 150; for the second post the amount is 0 and the piece stays empty.
		std::string add =
			post.tradeIncomeAddNum ? i18n_html(220003, Value::table({{"value", post.tradeIncomeAddNum}})) : std::string();
		child<Label>("labelTradeIncome")
			->setString(post.unLock ? i18n_html(220001, Value::table({{"baseNum", post.tradeIncomeBaseNum}, {"addNum", add}}),
												Value::table({{"addNum", more}}))
									: "");
		// Open posts show their progress, 3 of 3 by default; a locked one gets an empty text, so
		// nothing remains from an earlier filling.
		setLocalString(child<Label>("labelDispatchNum"),
					   post.unLock ? i18nt(220002, {{"value", post.progressValue}, {"max", post.progressMax}}) : Value(""));
		// These two loops work as opposites: whatever the post, one pair of nodes is shown and the
		// other hidden. A new node for either state belongs in the matching list.
		for (const char *open : {"btnDispatch", "icon_type"})
			child(open)->setVisible(post.unLock);
		for (const char *closed : {"labLock", "btnLock"})
			child(closed)->setVisible(!post.unLock);
		setLocalString(child<Label>("labLock"), post.unLock ? Value("") : i18nt(220007, {{"level", post.lockLevel}}));
		// The third sample has no title, and its empty Value becomes an empty text here.
		setLocalString(child<Label>("labelTitle"), post.title ? post.title : Value(""));
		child<Sprite>("bg_dispatch")->setSpriteFrame(post.bgImg, false);
	}

private:
	// The dispatchID of the record last given to init().
	int post_ = 0;
};

} // namespace

class DispatchHeroView : public basePanel {
public:
	explicit DispatchHeroView(Node &layout) : basePanel(layout)
	{
		child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
		child<Button>("btn_diamond")->setTitleText(ZadaDConvertNumberWithIndentation(1001));
		child<Button>("btn_gold")->setTitleText(ZadaDGetThousandsDivideStr(9005));
		child<Button>("btn_food")->setTitleText("0/20");
	}
	void onInit()
	{
		// The records must be in place before show(), which builds the rows from them.
		posts_ = samples();
		show();
	}

private:
	void onMessageListener() override
	{
		// The post is found by dispatchID and not by its place in the list. Other posts keep their
		// heroes, and a number that matches none changes no record, though the rows are filled
		// again all the same.
		listen("MESSAGE_DISPATCH_HERO", [this](const Value &message) {
			for (Post &post : posts_)
				if (message["dispatchID"] == post.dispatchID)
					post.selectedHeroID = message["selectedHeroID"].toWhole();
			show();
		});
	}
	void show()
	{
		Ref<Node> row = child("dispatchHeroItem");
		// The template row also gives the measure: its own width, and its height plus a gap of 10.
		Size pitch{row->getContentSize().width, row->getContentSize().height + 10};
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<dispatchHeroItem>(row, posts_), {.columns = 1, .cellSize = pitch});
	}
	std::vector<Post> posts_;
};
const Screen<DispatchHeroView> posts{"DispatchHeroView"};

// Chooses a hero for the post {dispatchID}.
class DispatchHeroListView : public touchPanel {
public:
	using Args = Value;
	explicit DispatchHeroListView(Node &layout) : touchPanel(layout) { setIsHidePrePanel(false); }
	void onInit(const Value &data)
	{
		Ref<Node> cell = child("heroItem");
		// The height alone sets both sides of the cell, so the heads stand in a square grid.
		double pitch = cell->getContentSize().height + 10;
		// The post's number is copied into the lambda, because data is merely a reference passed
		// to onInit() and the tap comes later.
		FillCell<heroHeadBox> fill = [this, post = data["dispatchID"]](heroHeadBox &head, const HeroPtr &, int) {
			head.enabledDetail(false);
			head.setHandle([this, post](const Hero &hero) {
				// Sent before closing, while the panel that sends it is still open.
				send("MESSAGE_DISPATCH_HERO", {{"selectedHeroID", hero.id}, {"dispatchID", post}});
				closePanel();
			});
		};
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<heroHeadBox>(cell, ctrl<heroCtrl>().getHeroArray(), fill),
							   {.columns = 4, .cellSize = Size{pitch, pitch}});
		child<ScrollView>("scrollView")->jumpToTop();
	}
};
// The rows open this screen by its name as a string, so a change here must be made in
// dispatchHeroItem as well.
const Screen<DispatchHeroListView> heroes{"DispatchHeroListView"};

class ExtraRewardView : public touchPanel {
public:
	explicit ExtraRewardView(Node &layout) : touchPanel(layout)
	{
		setIsHidePrePanel(false);
		child<Button>("btnAnywhereBack")->setClickCallback([this] { closePanel(); });
		// The talk is hung into the bubble once; onInit() then changes its text without building
		// it again.
		child("talkBubble")->addChild(&talk_->node);
	}
	void onInit()
	{
		child<Label>("num_reward")->setString("2");
		talk_->updateView({.txt = i18nt(100030)});
	}

private:
	// Created before the constructor's body runs, which takes its node. The reference is kept here
	// so that onInit() can reach the view.
	ViewRef<CommonTalk> talk_ = CommonTalk::create();
};
const Screen<ExtraRewardView> reward{"ExtraRewardView"};

// What an attribute does, in a frame beside the node that tells of it: {text, num}. The next touch closes it.
class CouncilAttributeTip : public basePanel {
public:
	using Args = Value;
	explicit CouncilAttributeTip(Node &layout) : basePanel(layout)
	{
		beTip();
		ZadaDChangeTextToHtml(child<Label>("labDesc"));
	}
	void onInit(const Value &data)
	{
		constexpr double margins = 40;
		auto text = child<Label>("labDesc");
		text->setString(i18n_rich_html(data["text"], Value::table({{"Num", data["num"]}})));
		Ref<Node> frame = child("bgFrame");
		// The frame follows the width of the text and keeps its height: a text 300 wide gives a
		// frame of 340. The text must be set first, or the old width would be measured.
		frame->setContentSize(text->getContentSize().width + margins, frame->getContentSize().height);
	}
	// Call this after onInit(), since the frame that is placed gets its width there.
	void justUI(Node &target) { placeTips(*child("bgFrame"), *child("arrow"), target); }
	double getBgHeight() const { return child("bgFrame")->getContentSize().height; }
	double getBgWidth() const { return child("bgFrame")->getContentSize().width; }
};
const Screen<CouncilAttributeTip> tip{"CouncilAttributeTip"};

const CheatGroup drafts{CheatGroup::programmers, 60, "Drafts", [] {
							return std::vector<CheatButton>{
								{"Trade posts", opens("DispatchHeroView")},
								{"Attribute tip", [](Button &button) {
									 Value text = Value::table({{"text", "attribute_tip"}, {"num", 5}});
									 // show() may give nothing back, and then there is no tip to
									 // place beside the button.
									 if (auto shown = gUIMgr->show<CouncilAttributeTip>(text, UIType::Tip))
										 shown->justUI(button);
								 }}};
						}};

} // namespace game::developer
