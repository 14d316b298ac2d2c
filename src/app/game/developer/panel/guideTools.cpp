/*
 * Plays guides and stories by ID and lets a developer try out how a story step looks. A typed ID
 * passes the checks in onID before it starts a guide or story; a started story gets an editor laid
 * over it, which copies the current step into text boxes and sends changes back through showAgain.
 * A second screen lists all stories and can mark them unplayed. A third builds a step from its own
 * buttons and draws one figure with it, without a running story.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/guideConfig.h"
#include "app/common/read/plotRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GuideDef.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/panel/typedNumber.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/guideViews/gamePlotView.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/files/Json.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// Guides and stories: played by their ids, and looked at step by step.
namespace game::developer {

using GuideDef::SeatType;

namespace {

// Lies over a running story and changes the step that is shown: who stands where, how large, before what. Nothing is kept.
class testGuideDebugNode : public View {
public:
	explicit testGuideDebugNode(Node &layout) : View(layout)
	{
		for (const char *name :
			 {"image", "imageFlip", "imagePosition", "backgroundPicture", "plotImageScale", "plotOffsetX", "plotOffsetY"})
			child<EditBox>(name)->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
				// Waits until the typing is over, because a half-typed list might not decode. The
				// name of the box goes along: apply uses it as the key in the step or to pick what
				// to change on the figure.
				if (event == EditBoxEvent::ended || event == EditBoxEvent::returned)
					apply(box.getName(), box.getString());
			});
		child<Button>("btnHide")->setClickCallback([this] {
			bool isShown = !child("nodeRows")->isVisible();
			child("nodeRows")->setVisible(isShown);
			child<Button>("btnHide")->setTitleText(isShown ? "隐藏UI" : "显示UI");
		});
	}
	void attach(gamePlotView &plot)
	{
		plot_ = &plot;
		// Looks at each frame whether the story has moved on to another step than the one in the
		// boxes. Only then are they refilled; otherwise typed text would be overwritten at once.
		node.schedule([this](double) {
			if (plot_ && !plot_->stepData.is(shown_))
				fill();
		});
	}

private:
	void fill() // from the step that is new
	{
		// Must come first, since speaker() below looks for the seat in shown_.
		shown_ = plot_->stepData;
		auto write = [this](const char *box, const std::string &text) { child<EditBox>(box)->setString(text); };
		write("image", shown_["image"] ? Json::encode(shown_["image"]) : "[]");
		write("imageFlip", shown_["imageFlip"] ? Json::encode(shown_["imageFlip"]) : "[]");
		write("imagePosition", shown_["imagePosition"] ? Json::encode(shown_["imagePosition"]) : "[]");
		write("backgroundPicture", shown_["backgroundPicture"].toText());
		// Scale and offset are read from the figure on the screen and not from the step. They stay
		// blank when nobody stands there.
		Node *figure = speaker();
		write("plotImageScale", figure ? Value(figure->getScale()).toText() : "");
		write("plotOffsetX", figure ? Value(figure->getPositionX()).toText() : "");
		write("plotOffsetY", figure ? Value(figure->getPositionY()).toText() : "");
	}

	Node *speaker() const // who stands where the step says
	{
		constexpr const char *places[] = {"placeLeft", "placeMiddle", "placeRight"};
		// A step that names no seat counts as the middle one.
		int seat = shown_["imagePosition"].at(1).toInt(GuideDef::SeatType::Middle);
		// Seats run from 1 and the array from 0, so seat 3 is places[2], "placeRight". A number
		// outside 1 to 3 finds no place, and callers have to cope with null.
		Ref<Node> place = seat >= 1 && seat <= 3 ? plot_->node.find(places[seat - 1]) : nullptr;
		return place && !place->getChildren().empty() ? place->getChildren().front().get() : nullptr;
	}

	// Boxes whose names start with "plot" move or scale the figure directly and leave the step
	// alone. The others put their value into a copy of the step and have the story show it again.
	void apply(const std::string &what, const std::string &typed)
	{
		if (!plot_)
			return;
		if (what.starts_with("plot")) {
			Node *figure = speaker();
			double number = Value(typed).toReal();
			if (!figure)
				return;
			if (what == "plotImageScale")
				figure->setScale(number);
			else if (what == "plotOffsetX")
				figure->setPositionX(number);
			else
				figure->setPositionY(number);
			return;
		}
		Value value = typed;
		if (what != "backgroundPicture") { // "5" is [5], and "1,101000036" an image type with its figure
			// With the comma at 1, "1,101000036" becomes "[1,[101000036]]"; only the first comma
			// splits, so "1,2,3" becomes "[1,[2,3]]". Text that already starts with a bracket is
			// taken as it is.
			size_t comma = typed.find(',');
			std::string list = typed.starts_with('[') ? typed
							   : comma == typed.npos  ? "[" + typed + "]"
													  : "[" + typed.substr(0, comma) + ",[" + typed.substr(comma + 1) + "]]";
			value = Json::decode(list).value;
			// Text that can't be decoded ends here, before the step is touched.
			if (!value)
				return ZadaDShowMsgTip("无效数据");
		}
		// Works on a clone, so that the step table the story holds isn't altered in place.
		Value step = plot_->stepData.clone();
		step.set(what, value);
		plot_->showAgain(step);
		// Reads the step back from the story, so the boxes show what it now holds rather than what
		// was typed.
		fill();
	}

	// The story can close before the editor does, so the frame check and apply test this first.
	// fill and speaker rely on that and don't test again.
	ViewRef<gamePlotView> plot_;
	Value shown_;
};

class testGuideView : public testPanel {
public:
	explicit testGuideView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		setIsHidePrePanel(false);
		onID("btnPlayGuide", [this](int64_t id) { playGuide(id); });
		onID("btnPlayPlot", [this](int64_t id) {
			// The story has to be started first, because the editor is attached to the view that
			// this opens. If no such view is there, the story simply plays without an editor.
			gGameGuide->startPlot(id);
			if (auto plot = gUIMgr->get<gamePlotView>()) {
				Ref<Node> editor = loadLayout("testGuideDebugNode");
				// The high order puts the editor above the story's own nodes, where it can be
				// touched.
				plot->node.addChild(editor, 1000);
				editor->as<testGuideDebugNode>()->attach(*plot);
			}
			closePanel();
		});
		onID("btnFinishGuide", [](int64_t id) {
			ctrl<guideCtrl>().finishGuide(id);
			// Besides marking the typed guide as finished, this stops the guide that is running,
			// with no check that it is the same one.
			gGameGuide->stopGuide();
			ZadaDShowMsgTip("发送成功");
		});
	}

private:
	// Wraps an action that needs an ID. The box is read at the press, and the login is checked
	// before the number, so somebody not logged in is told that first even if the ID is wrong too.
	void onID(const char *button, std::function<void(int64_t id)> act)
	{
		on(button, [this, act = std::move(act)] {
			auto id = numberIn<int64_t>(child<EditBox>("boxID")->getString());
			if (!hasCtrl<guideCtrl>())
				ZadaDShowMsgTip("请先登录");
			else if (!id)
				ZadaDShowMsgTip("无效ID");
			else
				act(*id);
		});
	}

	void playGuide(int64_t id)
	{
		// Main guides are looked up first, so an ID found in both tables plays as a main guide. An
		// unknown ID returns early and leaves the panel open for another try.
		if (guideConfig::getMainConfig(id))
			gGameGuide->call("main_step", GuidePlayer::of("guideStep", {id, int(GuideDef::GuideType::Main), true}));
		else if (!guideConfig::getTriggerConfig(id))
			return ZadaDShowMsgTip("无该引导");
		else
			gGameGuide->startTriggerGuide(id);
		closePanel();
	}
};
const Screen<testGuideView> guides{"testGuideView"};

// --- all stories

class plotCell : public View {
public:
	using Record = int64_t;
	// The row in the layout must itself be a Button; init makes the same cast.
	explicit plotCell(Node &cell) : View(cell) { static_cast<Button &>(cell).setMovableClickDisabled(true); }
	void init(const int64_t &plotID, int)
	{
		static_cast<Button &>(node).setTitleText(std::to_string(plotID));
		static_cast<Button &>(node).setClickCallback([plotID] {
			// The callback gets the story's result, which goes to the log only.
			gGameGuide->startPlot(*gGameGuide, plotID, [plotID](const Value &result) {
				log("plot " + std::to_string(plotID) + ": " + result.dump());
			});
		});
	}
};

class testPlot : public testPanel {
public:
	explicit testPlot(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		std::vector<int64_t> plots = plotRead::getPlotIDList();
		std::ranges::sort(plots);
		child<ScrollView>("caseScrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<plotCell>(child("rowPlot"), plots), {.columns = 3});
		on("btnClearPlayed", [this] { clearPlayed(); });
	}
	void onMessageListener() override // so that stories which wait for a figure or a name go on
	{
		// Normally something else would supply the figure or name; here a fixed one is handed to
		// replayFunc at once.
		listen("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_ID", [](const Value &asked) { asked["replayFunc"].call({101000036}); });
		listen("MESSAGE_GUIDE_PLOT_WAIT_AVATAR_NAME", [](const Value &asked) { asked["replayFunc"].call({"外部名称"}); });
	}

private:
	// With 120 played stories this sends 50, 50 and 20. Each turn reads the list from its start
	// again, so it relies on the stories just sent no longer being listed as played by the next
	// frame.
	void clearPlayed() // fifty a frame
	{
		constexpr size_t most = 50;
		Value batch = Value::list();
		for (const Value &plot : ctrl<guideCtrl>().getAllPlayedPlotIDList().items())
			if (batch.size() < most)
				batch.push(Value::table({{"plotID", plot["plotID"]}, {"isPlayed", false}}));
		if (batch.empty())
			return;
		ctrl<guideCtrl>().requireSavePlotData(batch);
		// A full batch means there may be more. With exactly 100 stories a third turn finds none
		// and ends at the empty test.
		if (batch.size() == most)
			node.after(0, [this] { clearPlayed(); });
	}
};
const Screen<testPlot> plots{"testPlot"};

// --- how a figure looks in a story

class avatarCell : public View {
public:
	using Record = int;
	explicit avatarCell(Node &cell) : View(cell) {}
	void init(const int &avatarID, int)
	{
		child<Label>("labID")->setString(std::to_string(avatarID));
		child<Sprite>("imgHead")->setSpriteFrame(resourceRead::getAvatarHeadL(avatarID), false);
	}
};

// Its buttons each change one field and then call show, which draws the figure anew from all of
// them. A tap in the list changes the figure itself first.
class testPlotAvatarView : public testPanel {
public:
	explicit testPlotAvatarView(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		for (auto [avatarID, row] : gConfig->getClientTable("avatar").entries())
			avatars_.push_back(avatarID.toInt());
		// fill keeps this order among equal scores, so an empty search lists the figures by ID.
		std::ranges::sort(avatars_);
		child<EditBox>("searchBox")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				fill(box.getString());
		});
		on("btnFlip", [this] { isFlipped_ = !isFlipped_, show(); });
		// Choosing a seat passes true, as choosing a figure does, so the figure is shown as a new
		// one. Flip, action and size only redraw the one that is there.
		for (auto [button, seat] :
			 {std::pair("btnLeft", SeatType::Left), {"btnMiddle", SeatType::Middle}, {"btnRight", SeatType::Right}})
			on(button, [this, seat = seat] { seat_ = seat, show(true); });
		for (const char *action : {"idle", "happy", "angry", "sad", "dying", "fierce"})
			on(action, [this, action] { action_ = action, show(); });
		on("btnMore", [this] { ratio_ += 5, show(); });
		// Never goes below 5 percent: 10 becomes 5 and then stays. Growing has no limit.
		on("btnLess", [this] { ratio_ = std::max(ratio_ - 5, 5), show(); });
		child("nodePlotFullScreen")->addChild(figure_->getNode());
		fill("");
		show();
	}

private:
	void fill(const std::string &typed) // the best first
	{
		std::vector<std::pair<int, int>> fitting;
		// Empty text gives each figure the score 0 and so keeps them all. Otherwise those without
		// a score drop out.
		for (int avatarID : avatars_)
			if (auto score = typed.empty() ? std::optional(0) : fuzzyMatch(typed, std::to_string(avatarID)))
				fitting.emplace_back(*score, avatarID);
		// Compares scores only and is stable: if 99 and 101 score 3 and 205 scores 7, the list
		// reads 205, 99, 101.
		std::ranges::stable_sort(fitting, std::greater(), &std::pair<int, int>::first);
		std::vector<int> shown;
		for (auto [score, avatarID] : fitting)
			shown.push_back(avatarID);
		auto list = child<ScrollView>("scrollView")->as<commonAutoScrollList>();
		list->updateScrollView(cellsOf<avatarCell>(child("rowAvatar"), shown, [this](avatarCell &cell, int avatarID, int) {
			auto touch = cell.child<Button>("btnTouch");
			// The button lies over the row, so it has to let drags through for the list to scroll.
			touch->passDrags();
			touch->setClickCallback([this, avatarID] {
				// The figure must be set before show, which returns early while there is no avatar
				// ID.
				gameUnitViewsUtils::updateAvatarPalaceView(*figure_, avatarID);
				show(true);
			});
		}));
		// Without this the list could stay scrolled down after a new search, with the best matches
		// out of sight.
		list->_jumpIndexToTop();
	}

	void show(bool isNew = false) // as a story would, with such a step
	{
		child<Label>("labRatio")->setString(std::to_string(ratio_));
		// The controls turn slightly transparent once a figure is there, so that it can be seen
		// behind them.
		child("nodeControls")->setOpacity(figure_->getAvatarID() ? 190 : 255);
		if (!figure_->getAvatarID())
			return;
		// Ends whatever the last showing still had running, and restores the opacity it may have
		// left behind, before the next one starts.
		figure_->getNode()->stopAllActions();
		figure_->getNode()->setOpacity(255);
		// Seats 1, 2 and 3 fall on the quarters of the width: at 640 they are 160, 320 and 480.
		figure_->getNode()->setPositionX(child("nodePlotFullScreen")->getContentSize().width * seat_ / 4);
		// Flip, size and seat are wrapped in lists of one, the form in which a story step carries
		// them.
		showRole(*figure_,
				 Value::table({{"imageFlip", Value::list({int(isFlipped_)})},
							   {"imageRatio", Value::list({ratio_})},
							   {"imageAction", action_},
							   {"actionLoopPlay", 1},
							   {"imagePosition", Value::list({seat_})}}),
				 isNew);
	}

	// Created with the member, because the constructor's body already hangs its node into the
	// screen.
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
	std::vector<int> avatars_;
	std::string action_ = "idle";
	int seat_ = SeatType::Middle;
	int ratio_ = 100; // percent
	bool isFlipped_ = false;
};
const Screen<testPlotAvatarView> avatars{"testPlotAvatarView"};

} // namespace

} // namespace game::developer
