/*
 * Shows the notice panel of the titan event, in one wording before the event begins and another
 * once it runs. Opening it draws the look and texts from what is known and asks for the player's
 * standing, which showGrading fills in when the answer arrives. A sync message redraws the texts,
 * and the look too if the titan has changed. Stage, titan and times come from titan::data, while
 * the panel itself remembers whose look it shows and where its movable nodes belong.
 */
#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/richText.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/mainBars/showPage.h"
#include "app/game/mythTitan/titanPages.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

// The notice of the titan, before he comes and after.
namespace game {

using MythTitanDef::ActivityStage, MythTitanDef::CampType;

using titan::data;

namespace {

// Announces the event and tells how the last one went; once it has begun, how this one goes, with the way there.
class MythTitanNoticeView : public touchPanel {
public:
	// What is wired here lasts as long as the panel; what depends on the titan is left to onInit,
	// which can run again on reopening.
	explicit MythTitanNoticeView(Node &layout) : touchPanel(layout), figure_(gameUnitViewsUtils::createAvatarPalaceView())
	{
		child("nodeFigure")->addChild(figure_->getNode());
		ZadaDChangeTextToHtml(child<Label>("labTime"));
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		child<Button>("btnGo")->setClickCallback([] { UIMgrAux::showPage("MythTitanMainView"); });
	}
	void onInit(const Args &)
	{
		// Holds showWayThere back from animating while the panel is being filled; the button is
		// then simply in its place.
		isInitialised_ = false;
		showTheme();
		data().requestMythBossGetActivityInfo();
		update();
		isInitialised_ = true;
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_MYTHTITAN_ACTIVITY_INFO", [this] { showGrading(); });
		listen("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC", [this] {
			// An id of 0 leaves the present look alone, and the same titan doesn't start its
			// opening anew.
			if (data().getTitanID() && data().getTitanID() != titanID_) // another one, or only known by now
				showTheme();
			update();
			data().requestMythBossGetActivityInfo(); // another event's grade may stand there
		});
	}
	// Brings texts and standing up to date but leaves the look, so the opening isn't played twice.
	void onRestore() override
	{
		update();
		data().requestMythBossGetActivityInfo();
	}

	// Each titan has a look of his own: what burns, shines or drifts around him.
	void showTheme()
	{
		// Remembered for the comparison when the next sync message comes.
		int titanID = titanID_ = data().getTitanID();
		Ref<Node> place = child("nodeTheme");
		// Without this, the effects of the previous look would go on looping beneath the new ones.
		place->removeAllChildren();
		std::string look = MythTitanRead::getMythBossThemeNoticeView(titanID);
		// A look whose layout can't be found is left out, and the scene and figure still appear.
		if (!look.empty() && !getCCSPath(look).empty())
			ZadaDPlayCreatorAnim(*this, {.layout = look, .addToObj = place, .loop = true});
		child<Sprite>("imgScene")->setSpriteFrame(MythTitanRead::getMythBossThemeBattleScene(titanID), false);
		showTitanFigure(*figure_, titanID);
		child("nodeFigure")->stopAllActions(); // closed and opened again while he still rises
		// Must come before playOpening, which lowers the figure again for the dark titan;
		// afterwards it would undo that.
		child("nodeFigure")->setPosition(figureHome_.x, figureHome_.y);
		UIUtil::fadeInShowNode(child("nodeFigure"), {.fadeInTime = 0.35, .delayTime = 0.1});
		playOpening(titanID);
	}

	// How he enters: in flames, in the light of angels, or, the dark one, out of the ground in a mist.
	void playOpening(int titanID)
	{
		// Films and effects share this node, so emptying it ends whatever an earlier opening left.
		// A titan that is none of the three gets no opening and just fades in.
		Ref<Node> place = child("nodeOpening");
		place->removeAllChildren();
		auto effect = [&](const char *layout) {
			ZadaDPlayCreatorAnim(*this, {.layout = layout, .addToObj = place, .loop = true});
		};
		auto film = [&](const VideoParam &param) {
			auto made = videoMgr->newVideo(*this, param);
			place->addChild(made);
			return made;
		};
		if (titanID == CampType::Fire) {
			effect("myth_window_fire_01");
			effect("myth_window_fire_02");
		} else if (titanID == CampType::Holy) {
			film({.name = {"vfx_myth_window_angel_bg"}, .isLoop = true});
			// Plays once and stops at its end, while the one before it loops on.
			film({.name = {"vfx_myth_window_angel_fg"}, .isStopPlayEnd = true});
			effect("effect_ui_myth_window_angel");
		} else if (titanID == CampType::Dark) {
			Ref<Node> titan = child("nodeFigure");
			// Starts 330 below its place and rises to it within 2 seconds. The fade begun in
			// showTheme runs alongside, so the actions mustn't be stopped here.
			titan->setPositionY(figureHome_.y - 330);
			titan->run(moveTo(2, figureHome_));
			// The looping film is made first but hidden; the other one plays once, removes itself
			// and, on completion, reveals it.
			auto standing = film({.name = {"vfx_myth_window_giant02"}, .isLoop = true});
			standing->setVisible(false);
			film({.name = {"vfx_myth_window_giant01"}, .isAutoRemove = true, .onComplete = [standing] {
					  standing->setVisible(true);
				  }});
		}
	}

	void update()
	{
		// Without an activity the texts stay as they are.
		Activity now = data().getTitanActivity();
		if (!now)
			return;
		// Each stage after NOTICE counts as begun, not just the next one.
		bool hasBegun = now.stageCurrent > ActivityStage::NOTICE;
		setLocalString(child<Label>("txtPeriod"), i18nt(hasBegun ? 900009 : 900001));
		setLocalString(child<Label>("txtRank"), i18nt(hasBegun ? 900010 : 900002));
		showWayThere(hasBegun);
		auto time = child<Label>("labTime");
		time->as<TimeText>()->setInfo([time, hasBegun](double seconds) {
			if (seconds <= 0)
				return time->setString("");
			setLocalString(
				time, i18nt_rich_html(hasBegun ? 129002 : 900062, Value::table({{"time", ZadaDGetRemainTimeString(seconds)}})));
		});
		// The end of a running event closes the panel. When the countdown to the beginning runs
		// out it stays open, and the next sync message changes the texts.
		time->as<TimeText>()->setTimeEndCallback([this, hasBegun] {
			if (hasBegun)
				closePanel();
		});
		// Started last, so that the countdown already has the callbacks of this stage.
		time->as<TimeText>()->startTimestamp(double(now.getNextTimestamp()));
		auto list = child<ScrollView>("scrollDesc");
		auto text = child<Label>("labDesc");
		setLocalString(text, i18nt(hasBegun ? 900011 : 900006));
		// Measured after the new text is set, as its height decides everything below. In a room of
		// 400, a text of 300 gives 400 and no dragging, one of 600 gives 600 and can be scrolled.
		Size room = list->getContentSize();
		double height = std::max(room.height, text->getContentSize().height);
		list->setInnerContainerSize({room.width, height});
		text->setPositionY(height);
		list->setTouchEnabled(height > room.height);
		list->jumpToTop();
	}

	// The button rises from below when the event begins while somebody looks.
	void showWayThere(bool hasBegun)
	{
		Ref<Node> state = child("nodeState"), button = child("btnGo");
		constexpr double raised = 12;
		// Read only once, before the node is ever raised; read again later, it would add another
		// 12 each time.
		if (!home_)
			home_ = state->getPositionY();
		// A move still running would carry the node away from the position set below.
		state->stopAllActions();
		button->stopAllActions();
		double height = *home_ + (hasBegun ? raised : 0);
		button->setVisible(hasBegun);
		// A fade stopped halfway would otherwise leave the button half transparent.
		button->setOpacity(255);
		if (!hasBegun || !isInitialised_)
			return state->setPositionY(height);
		UIUtil::fadeInShowNode(button, {.fadeInTime = 0.1, .delayTime = 0.2});
		state->run(moveTo(0.2, {state->getPositionX(), height}));
	}

	void showGrading()
	{
		bool hasBegun = data().getTitanActivity().stageCurrent > ActivityStage::NOTICE;
		// The grade belongs to the last titan the data knows, which need not be the one whose look
		// is shown.
		int grading = data().getGrading().value_or(0), titanID = data().getLastTitanID();
		auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading);
		// Without a row for the grade, the text depends on the stage and the trophy is hidden.
		setLocalString(child<Label>("labGrading"), row ? i18nt(row->name) : i18nt(hasBegun ? 900005 : 900004));
		child("nodeTrophy")->setVisible(bool(row));
		showTitanGrading(*this, "imgBorder", "imgBadge", titanID, grading);
		// Rank 0 means no place and shows a text instead of the number.
		setLocalString(child<Label>("labRank"), data().getRank() ? Value(std::to_string(data().getRank())) : i18nt(900068));
	}

	ViewRef<gameUnitBaseView> figure_;
	// Taken when the panel is made, before an opening can have lowered the figure.
	Point figureHome_ = child("nodeFigure")->getPosition();
	std::optional<double> home_;
	int titanID_ = 0; // whose look it has
	bool isInitialised_ = false;
};
const Screen<MythTitanNoticeView> notice{"MythTitanNoticeView"};

} // namespace

} // namespace game
