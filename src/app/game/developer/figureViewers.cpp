/*
 * Two screens for looking through figures. The first lists the rows of the avatar table, filters
 * them by a typed pattern and shows the chosen avatar in three views, of which one at a time is
 * visible. The second gathers the skeleton files of two folders and plays them from a debug
 * window, where the figure is made anew for each file chosen. Both write the frame events that a
 * movement sends into the same kind of label, gathering the text in events_.
 */
#include "app/common/ConfigManager.h"
#include "app/common/read/resourceRead.h"
#include "app/game/commonView/figures/gameUnitHeads.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/FigureScreen.h"
#include "app/game/developer/axes.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/Log.h"
#include "engine/debug/DebugGui.h"
#include "engine/draw/Groups.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <imgui/imgui.h>

#include <chrono>

// All characters, and all figures that have a file: ./dev run --open testAvatar, testSpineAnimation
namespace game::developer {

namespace {

// --- characters by their avatars

struct AvatarEntry {
	// The score is zero in the stored entries; updateShowList() adds to it only in its own copies.
	int avatarID = 0;
	std::string palaceSpine, battleSpine;
	int score = 0;
};

class AvatarRow : public View {
public:
	using Record = AvatarEntry;
	using View::View;
	void init(const AvatarEntry &entry, int)
	{
		// Without a head picture the icon is left as it is.
		if (std::string head = resourceRead::getAvatarHeadL(entry.avatarID); !head.empty())
			child<Sprite>("headIcon")->setSpriteFrame(head, false);
		child<Label>("labName")->setString(std::to_string(entry.avatarID) + "\n" + entry.palaceSpine + "\n" + entry.battleSpine);
	}
};

class testAvatar : public FigureScreen {
public:
	explicit testAvatar(Node &layout) : FigureScreen(layout)
	{
		Ref<Node> avatars = child("avatarViewContainer");
		dragWith(child("touchNode"), avatars);
		avatars->addChild(palace_->getNode(), 0, "avatarPalaceView");
		avatars->addChild(battle_->getNode(), 0, "avatarBattleView");
		avatars->addChild(Ref<Node>(&head_->node), 0, "avatarBattleHeadView");
		for (Node *view : {&palace_->node, &battle_->node, &head_->node})
			gameUnitViewsUtils::setDebug(*view, true);
		// effects of these groups are drawn behind the avatars, and before them
		for (auto [name, z, group] :
			 {std::tuple("attachEfxGroupNode_BG", -100, "battle_effect_01"), {"", 10000, "battle_effect_02"}}) {
			auto place = make<Node>();
			avatars->addChild(place, z, name);
			place->setGroupID(director().groups().named(group), true);
		}
		using Figure = gameUnitBaseView;
		// The plays are pointers to methods of the common base view, so one Play type serves both
		// the palace and the battle figure.
		createButtons(Palace, {{"待机动作", &Figure::playAnimIdle},
							   {"点击动作", &Figure::playAnimClick},
							   {"情绪动作-高兴", &Figure::playAnimFullHappy},
							   {"情绪动作-生气", &Figure::playAnimFullAngry},
							   {"成长动作", &Figure::playAnimFullGrow},
							   {"Loading", &Figure::startCheatLoadingAnim}});
		createButtons(Battle, {{"待机动作", &Figure::playAnimIdle},
							   {"准备战斗就绪", &Figure::playAnimReady},
							   {"攻击", &Figure::playAnimAttack},
							   {"受击", &Figure::playAnimWound},
							   {"技能", &Figure::playAnimSkill},
							   {"特殊", &Figure::playAnimSpecial},
							   {"Loading", &Figure::startCheatLoadingAnim}});
		// The head has a tab but no movements, which is why onTouch_btnAnimPlay() needs to tell
		// only two views apart.
		createButtons(BattleHead, {});
		// This has to follow the three createButtons() calls, since it touches the tab of each
		// kind.
		chooseAvatarViewType(Palace);

		child<EditBox>("inputFilter")->addEditBoxEventListener([this](EditBox &box, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				updateShowList(box.getString());
		});
		for (const Value::Entry &row : gConfig->getClientTable("avatar").entries())
			items_.push_back(
				{row.value["avatarID"].toInt(), row.value["palaceSpine"].toText(), row.value["battleSpine"].toText()});
		// This order by ID also settles the places of equally good matches later, as the sort by
		// score is a stable one.
		std::sort(items_.begin(), items_.end(), [](auto &a, auto &b) { return a.avatarID < b.avatarID; });
		updateShowList({});
	}

private:
	// The values serve as indices into titles, tabs_, buttons_ and the views in
	// chooseAvatarViewType(), so their order has to agree with those arrays.
	enum avatarViewTypeEnum { Palace, Battle, BattleHead };
	struct Play {
		const char *title;
		std::function<void(gameUnitBaseView &)> act;
	};

	void createButtons(avatarViewTypeEnum kind, const std::vector<Play> &plays)
	{
		constexpr const char *titles[] = {"宫廷", "战斗", "战斗头像"};
		Size screen = screenSize();
		tabs_[kind] = addButton(
			{screen.width / 2 + 100 * kind, screen.height - 40}, {90, 50}, titles[kind],
			[this, kind] { chooseAvatarViewType(kind); }, 300);
		// The buttons run down the right side, 60 apart: on a screen 1000 high they stand at 890,
		// 830, 770 and so on. Each kind starts at the same height, which works because only the
		// chosen kind's buttons are visible.
		double y = screen.height - 110;
		for (const Play &play : plays) {
			// The play is captured by value, because the list it comes from is gone once the
			// constructor's call has ended.
			buttons_[kind].push_back(addButton(
				{screen.width - 150, y}, {230, 50}, play.title, [this, kind, play] { onTouch_btnAnimPlay(kind, play); }, 310));
			y -= 60;
		}
	}

	void chooseAvatarViewType(avatarViewTypeEnum kind)
	{
		Ref<Node> views[] = {palace_->getNode(), battle_->getNode(), Ref<Node>(&head_->node)};
		for (int i = Palace; i <= BattleHead; i++) {
			views[i]->setVisible(i == kind);
			tabs_[i]->setOpacity(i == kind ? 255 : 100);
			for (auto &button : buttons_[i])
				button->setVisible(i == kind);
		}
	}

	void onTouch_btnAnimPlay(avatarViewTypeEnum kind, const Play &play)
	{
		gameUnitBaseView &view = kind == Palace ? *palace_ : *battle_;
		using Clock = std::chrono::steady_clock;
		// Only the call that begins the movement is timed, not the movement itself.
		auto begin = Clock::now();
		play.act(view);
		char text[60];
		std::snprintf(text, sizeof text, "切换时间：%.4f ms",
					  std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
		child<Label>("labelTime")->setString(text);
		events_ = "帧事件：";
		child<Label>("labelFrameEvent")->setString(events_);
		if (!view.isSpineView())
			return;
		// The handler is set after the movement has begun, on the node that the view has by then.
		// Views that aren't skeletons have returned above, with the heading alone in the label.
		view.getViewNode()->setHandler(Skeleton::EventKind::event, *this, [this](const Skeleton::Event &event) {
			events_ += "\n" + event.event;
			child<Label>("labelFrameEvent")->setString(events_);
		});
	}

	void onTouch_caseItem(const AvatarEntry &entry)
	{
		log("avatar " + std::to_string(entry.avatarID) + " " + entry.palaceSpine + " " + entry.battleSpine);
		child<Label>("currAvatarIDLabel")->setString("    " + std::to_string(entry.avatarID));
		// All three views change together, also the hidden ones, so that switching tabs afterwards
		// shows the same avatar.
		gameUnitViewsUtils::updateAvatarPalaceView(*palace_, entry.avatarID);
		gameUnitViewsUtils::updateAvatarBattleView(*battle_, entry.avatarID);
		gameUnitViewsUtils::updateAvatarBattleHeadView(*head_, entry.avatarID);
		events_.clear();
		child<Label>("labelFrameEvent")->setString("");
	}

	// Those that match a pattern, the best ones first.
	void updateShowList(const std::string &pattern)
	{
		std::vector<AvatarEntry> shown;
		// The entry is copied on purpose: its score is added up in the copy, and the one in items_
		// stays at zero for the next pattern.
		for (AvatarEntry entry : items_) {
			bool matches = pattern.empty();
			// One matching text is enough to show an entry, and several add up: scores of 10 for
			// the palace figure and 5 for the battle figure make 15. An empty pattern gives no
			// scores but lets everything through; an empty text is passed over.
			for (const std::string &text : {entry.palaceSpine, entry.battleSpine, std::to_string(entry.avatarID)})
				if (auto score = pattern.empty() || text.empty() ? std::nullopt : fuzzyMatch(pattern, text))
					matches = true, entry.score += *score;
			if (matches)
				shown.push_back(entry);
		}
		// Equal scores keep their order by ID. With an empty pattern all scores are zero, so the
		// whole list stays sorted by ID.
		std::stable_sort(shown.begin(), shown.end(), [](auto &a, auto &b) { return a.score > b.score; });
		auto list = child<ScrollView>("caseScrollView")->as<commonAutoScrollList>();
		list->updateScrollView(
			cellsOf<AvatarRow>(child("caseItem"), shown, [this](AvatarRow &row, const AvatarEntry &entry, int) {
				// The callback holds a copy of the entry, since the list of shown entries ends
				// with this method.
				row.child<Button>("btnChoose")->setClickCallback([this, entry] { onTouch_caseItem(entry); });
			}));
		list->jumpIndexToTop();
	}

	// The views are made as members because the constructor's body already hangs them into the
	// layout.
	ViewRef<gameUnitBaseView> palace_ = gameUnitViewsUtils::createAvatarPalaceView(),
							  battle_ = gameUnitViewsUtils::createAvatarBattleView();
	ViewRef<gameUnitHeadView> head_ = gameUnitViewsUtils::createAvatarBattleHeadView();
	Ref<Button> tabs_[3];
	std::vector<Ref<Button>> buttons_[3];
	std::vector<AvatarEntry> items_;
	std::string events_;
};
const Screen<testAvatar> avatars{"testAvatar"};

// --- figures by their files

struct SpineData {
	// The name has lost its ".skel"; createSpine() puts folder, name and ending together again.
	std::string name, spineFolder;
};

class testSpineAnimation : public FigureScreen {
public:
	explicit testSpineAnimation(Node &layout) : FigureScreen(layout)
	{
		viewContainer_->setPosition(screenSize().width / 2, screenSize().height / 2 - 200);
		node.addChild(viewContainer_, 300, "viewContainer");
		addAxes(*viewContainer_);
		dragWith(child("touchNode"), viewContainer_);
		director().touches().listenWheel(*child("touchNode"), [this](Point, Point amount) {
			constexpr double kScrollSpeed = 1 / 60.0 * 5, kMaxScale = 10;
			// One unit of the wheel changes the scale by 5 / 60, about 0.083, so an amount of 3
			// takes it from 1 to 0.75. The step is added rather than multiplied, so one can also
			// scroll back from a scale of 0.
			viewContainer_->setScale(std::clamp(viewContainer_->getScale() - amount.y * kScrollSpeed, 0.0, kMaxScale));
			return true;
		});
	}

	void onInit(const Args &)
	{
		// The last five characters are compared without regard to case. The smaller of 5 and the
		// name's length keeps substr() from starting before the beginning when a name is shorter
		// than that.
		for (const char *folder : {"spine", "spineEffect"})
			for (auto &file : files().list(folder))
				if (std::string_view end =
						std::string_view(file.name).substr(file.name.size() - std::min<size_t>(file.name.size(), 5));
					std::ranges::equal(end, std::string_view(".skel"), {}, [](unsigned char c) { return char(std::tolower(c)); }))
					all_.push_back({file.name.substr(0, file.name.size() - 5), folder});
		// Where both folders have a file of the same name, the one from "spine" stays first.
		std::stable_sort(all_.begin(), all_.end(), [](auto &a, auto &b) { return a.name < b.name; });
		// Without files there is no window either, for window() reads all_[current_] and figure_
		// without asking whether they exist. For the same reason the first figure is made before
		// the window is added.
		if (all_.empty())
			return;
		createSpine(0);
		addDebugWindow(*this, "testSpineAnimationTimeLine", [this] { window(); });
	}

private:
	// Replaces the figure by that of the given entry, an index into all_. Speed and drawn bones
	// are kept in members, and so carry over to the new figure.
	void createSpine(size_t which)
	{
		current_ = which;
		if (figure_)
			figure_->removeFromParent();
		std::string file = all_[which].spineFolder + "/" + all_[which].name;
		figure_ = make<Skeleton>(file + ".skel", file + ".atlas", 1);
		figure_->setTimeScale(timeScale_);
		figure_->setDebugBones(drawsBones_);
		viewContainer_->addChild(figure_, 100);
		auto label = child<Label>("labelFrameEvent");
		// A start empties the list of events and makes the label red again, after an event may
		// have turned it green. It also notes the loop whose events are to be listed.
		figure_->setHandler(Skeleton::EventKind::start, *this, [this, label](const Skeleton::Event &event) {
			loopCount_ = event.loop;
			events_ = "帧事件：";
			label->setTextColor({255, 0, 0});
			label->setString(events_);
		});
		figure_->setHandler(Skeleton::EventKind::event, *this, [this, label](const Skeleton::Event &event) {
			if (event.loop != loopCount_)
				return; // the first pass has told it
			if (event.event.find("skillaction") != std::string::npos)
				label->setTextColor({0, 255, 0});
			label->setString(events_ += "\n" + event.event);
		});
	}

	void window()
	{
		// The size holds only for the first time; after that the window keeps what the user has
		// made of it.
		ImGui::SetNextWindowSize({900, 500}, ImGuiCond_FirstUseEver);
		// ImGui identifies the window by what follows the three signs, so the title before them
		// can change without the window losing its place and size.
		if (ImGui::Begin("spine播放控制测试###spineBrowser")) {
			if (ImGui::BeginCombo("Spine Name", all_[current_].name.c_str())) {
				ImGui::InputText("##filter", filter_, sizeof filter_);
				// The index after "##" isn't shown but keeps the entries apart where both folders
				// have the same name. An empty filter shows all files.
				for (size_t i = 0; i < all_.size(); i++)
					if ((!filter_[0] || fuzzyMatch(filter_, all_[i].name)) &&
						ImGui::Selectable((all_[i].name + "##" + std::to_string(i)).c_str(), i == current_))
						createSpine(i);
				ImGui::EndCombo();
			}
			// The skins are asked for after the file list, so that they belong to the new figure
			// if one has just been chosen. A skin name it doesn't know leaves the box empty.
			auto skins = figure_->getSkinNames();
			bool isKnown = std::find(skins.begin(), skins.end(), skinName_) != skins.end();
			if (ImGui::BeginCombo("Spine Skin Name", isKnown ? skinName_.c_str() : "")) {
				for (auto &skin : skins)
					if (ImGui::Selectable(skin.c_str(), skin == skinName_))
						figure_->setSkin(skinName_ = skin);
				ImGui::EndCombo();
			}
			if (ImGui::DragFloat("Spine Time Scale", &timeScale_, 0.01f, 0, 10))
				figure_->setTimeScale(timeScale_);
			if (ImGui::Checkbox("Debug Bones", &drawsBones_))
				figure_->setDebugBones(drawsBones_);
			// Setting replaces what runs on track 0, while adding queues the movement behind it.
			// Both tables list the same movements.
			movements("Spine SetAnimation", "setAnimation",
					  [this](const std::string &name, bool loop) { figure_->setAnimation(0, name, loop); });
			movements("Spine AddAnimation", "addAnimation",
					  [this](const std::string &name, bool loop) { figure_->addAnimation(0, name, loop); });
		}
		// ImGui wants End() even when Begin() returned false, unlike EndCombo() and EndTable(),
		// which are due only after a successful begin.
		ImGui::End();
	}

	// Draws a table of the figure's movements, two buttons to a cell: one plays it once, the other
	// in a loop. The id goes into the hidden part of the button names, as in
	// "idle##setAnimation_animName_idle", because the same movement would otherwise have the same
	// name in both tables.
	void movements(const char *heading, const std::string &id, const std::function<void(const std::string &, bool)> &play)
	{
		constexpr int columns = 5;
		ImGui::Text("\n%s", heading);
		if (!ImGui::BeginTable(("##table_" + id).c_str(), columns,
							   ImGuiTableFlags_Resizable | ImGuiTableFlags_Hideable | ImGuiTableFlags_RowBg |
								   ImGuiTableFlags_BordersOuter | ImGuiTableFlags_BordersInnerV))
			return;
		for (auto &name : figure_->getAnimationNames()) {
			ImGui::TableNextColumn();
			if (ImGui::Button((name + "##" + id + "_animName_" + name).c_str()))
				play(name, false);
			if (ImGui::Button((name + "(loop)##" + id + "_loop_animName_" + name).c_str()))
				play(name, true);
		}
		ImGui::EndTable();
	}

	std::vector<SpineData> all_;
	size_t current_ = 0;
	Ref<Skeleton> figure_;
	Ref<Node> viewContainer_ = make<Node>();
	std::string skinName_, events_;
	char filter_[40] = "";
	float timeScale_ = 1;
	int loopCount_ = 0;
	bool drawsBones_ = false;
};
const Screen<testSpineAnimation> browser{"testSpineAnimation"};

} // namespace

} // namespace game::developer
