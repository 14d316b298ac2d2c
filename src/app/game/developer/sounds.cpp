#include "app/common/ConfigManager.h"
#include "app/common/read/soundRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/languages.h"
#include "app/game/developer/testPanel.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Slider.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

// Plays the game's sounds by hand.
namespace game::developer {

namespace {

class soundRow : public View {
public:
	using Record = std::string;
	explicit soundRow(Node &row) : View(row)
	{
		auto &button = static_cast<Button &>(row);
		button.enableClickSound(false);
		button.passDrags();
	}
	void init(const std::string &name, int) { child<Label>("lab")->setString("[" + name + "]"); }
	void mark(bool isPicked) { child<Label>("lab")->setTextColor(isPicked ? Color{255, 60, 60} : Color{255, 255, 255}); }
};

// All cue sheets, the cues of the one that is picked, and the labels of the picked cue.
class testAudio : public testPanel {
public:
	explicit testAudio(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		for (size_t i = 0; i < columns_.size(); i++) {
			Ref<Node> column = child("column" + std::to_string(i + 1));
			columns_[i].input = column->find<EditBox>("input");
			columns_[i].list = column->find<ScrollView>("scrollView")->as<commonAutoScrollList>();
			columns_[i].input->addEditBoxEventListener([this, i](EditBox &, EditBoxEvent event) {
				if (event == EditBoxEvent::changed)
					show(i);
			});
			setOpen(i, i == sheets);
		}
		on("btnCity", [this] { playInCity(); });
		show(sheets);
	}

private:
	enum { sheets, cues, labels };
	struct Column {
		Ref<EditBox> input;
		ViewRef<commonAutoScrollList> list;
		std::string picked;
	};

	Value cue() const
	{
		for (const Value &row : soundRead::getSheetConfig(columns_[sheets].picked)["cueList"].items())
			if (row["name"] == columns_[cues].picked)
				return row;
		return {};
	}

	std::vector<std::string> namesOf(size_t column) const
	{
		std::vector<std::string> names;
		if (column == sheets) {
			for (auto [sheet, config] : soundRead::getAll().entries())
				names.push_back(sheet.toText());
			std::ranges::sort(names);
		} else if (column == cues) {
			for (const Value &row : soundRead::getSheetConfig(columns_[sheets].picked)["cueList"].items())
				names.push_back(row["name"].toText());
		} else if (column == labels) {
			for (const Value &label : cue()["labels"].items())
				names.push_back(label.toText());
		}
		return names;
	}

	void setOpen(size_t column, bool isOpen)
	{
		columns_[column].input->setVisible(isOpen);
		columns_[column].list->node.setVisible(isOpen);
	}

	void show(size_t column)
	{
		std::vector<std::string> names = namesOf(column);
		if (std::string pattern = columns_[column].input->getString(); !pattern.empty()) {
			std::erase_if(names, [&](auto &name) { return !fuzzyMatch(pattern, name); });
			std::ranges::sort(names, std::greater());
		}
		auto &list = columns_[column].list;
		list->updateScrollView(
			cellsOf<soundRow>(child("rowSound"), std::move(names), [this, column](soundRow &cell, const std::string &name, int) {
				cell.mark(columns_[column].picked == name);
				static_cast<Button &>(cell.node).setClickCallback([this, column, name] { pick(column, name); });
			}));
		list->_jumpIndexToTop();
	}

	void pick(size_t column, const std::string name)
	{
		if (column == sheets)
			soundAux->loadAcbList({name});
		for (size_t deeper = column + 1; deeper < columns_.size(); deeper++) {
			columns_[deeper].picked.clear();
			columns_[deeper].input->setString("");
			setOpen(deeper, false);
		}
		columns_[column].picked = name;
		if (namesOf(column + 1).empty()) {
			play();
		} else {
			setOpen(column + 1, true);
			show(column + 1);
		}
		columns_[column].list->renderAgain();
		child("btnCity")->setVisible(columns_[sheets].picked == "BGM" && columns_[cues].picked == "BGM_switch");
	}

	void play()
	{
		auto &[sheet, cueName, label] = columns_;
		log("acb cue label: " + sheet.picked + " " + cueName.picked + " " + label.picked);
		if (!label.picked.empty())
			soundAux->switchSelector(sheet.picked, cue()["selector"].toText(), label.picked);
		else if (!cueName.picked.empty())
			soundAux->playName(cueName.picked);
	}

	void playInCity() // until the program ends
	{
		if (columns_[labels].picked.empty())
			return ZadaDShowMsgTip("未选中label");
		gGlobalVal->bgm["MainCityView"] = columns_[labels].picked;
		ZadaDShowMsgTip("设置成功");
	}

	std::array<Column, 3> columns_;
};

const Screen<testAudio> audio{"testAudio"};

// Volumes, pauses, speed, sheets and language of the sounds.
class testAudioControl : public testPanel {
public:
	explicit testAudioControl(Node &layout) : testPanel(layout)
	{
		setHaveTextField(true);
		for (int kind : {SoundDef::MusicType::BGM, SoundDef::MusicType::SOUND, SoundDef::MusicType::VOICE}) {
			Ref<Node> row = child("row" + std::to_string(kind));
			auto slider = childOf<Slider>(*row, "slider");
			slider->setPercent(soundAux->getVolumePercentMusicType(kind).value_or(0));
			slider->addSliderEventListener(
				[kind](Slider &moved, SliderEvent) { soundAux->setVolumePercentMusicType(kind, moved.getPercent()); });
			flips(childOf<Button>(*row, "btnPause"), "暂停", "已暂停",
				  [kind](bool isPaused) { isPaused ? soundAux->pauseMusicType(kind) : soundAux->restoreMusicType(kind); });
			childOf<Button>(*row, "btnStop")->setClickCallback([kind] { soundAux->stopMusicType(kind); });
		}
		flips(child<Button>("btnPauseAll"), "暂停所有", "已暂停所有",
			  [](bool isPaused) { isPaused ? soundAux->pauseAll() : soundAux->restoreAll(); });
		flips(child<Button>("btnLoad"), "加载战斗音效", "加载大厅音效",
			  [](bool isBattle) { isBattle ? soundAux->initBatle() : soundAux->quitBattle(); });
		on("btnStopAll", [] { soundAux->stopAll(); });
		on("btnFree", [] { soundAux->freeAudio(); });
		on("btnLanguage", [this] {
			speak(isEnglish() ? "zh-CN" : "en");
			soundAux->loadLanguageAcb();
			showLanguage();
		});
		showLanguage();

		child<EditBox>("inputSpeed")->setString(Value(soundAux->getAllSpeed()).toText());
		on("btnSpeed", [this] {
			double speed = Value(typed("inputSpeed")).toReal(NAN);
			if (std::isfinite(speed))
				soundAux->setAllSpeed(speed);
			else
				ZadaDShowMsgTip("无效的输入");
		});
		on("btnSwitch", [this] { soundAux->switchSelector(typed("inputFile"), typed("inputSelector"), typed("inputLabel")); });
		on("btnPlay", [this] { soundAux->playName(typed("inputCue")); });
	}

private:
	std::string typed(const char *box) { return child<EditBox>(box)->getString(); }
	static bool isEnglish() { return gConfig->getLanguage() == "en"; }
	void showLanguage() { child<Button>("btnLanguage")->setTitleText(isEnglish() ? "切换到cn(当前en)" : "切换到en(当前cn)"); }

	// A button that turns something on and off again.
	void flips(const Ref<Button> &button, const char *off, const char *on, std::function<void(bool)> act)
	{
		button->setClickCallback([button = button.get(), off, on, act = std::move(act), isOn = std::make_shared<bool>(false)] {
			*isOn = !*isOn;
			button->setTitleText(*isOn ? on : off);
			act(*isOn);
		});
	}
};

const Screen<testAudioControl> control{"testAudioControl"};

} // namespace

} // namespace game::developer
