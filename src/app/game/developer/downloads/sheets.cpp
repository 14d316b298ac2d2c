/*
 * Shows a sheet of pictures on a canvas that can be zoomed, with its frames outlined, next to
 * lists and details in ImGui windows. The constructor reads the index; from then on drawPanels()
 * takes the clicks. A picked module goes to selectResModuleItem(), which rebuilds frames_ and the
 * image, a picked frame only changes the selected marks, and both end in updateFramesRectShow().
 * Slider, buttons and wheel all pass through setZoomScale(), which keeps scale, slider and label
 * in step. Drawing puts the sheet's lower left corner at the origin of viewContainer_.
 */
#include "app/game/developer/panel/valueDump.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Format.h"
#include "engine/base/FuzzyMatch.h"
#include "engine/debug/DebugGui.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/PropertyList.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Slider.h"

#include <charconv>

#include <imgui/imgui.h>

// Looks into the sheets of finer art: which there are, what pictures they hold, and where.
namespace game::developer {

namespace {

// With this scroll speed a wheel amount of 6 changes the scale by 0.1. The canvas is 20480 on a
// side, so its middle, 10240, leaves room for axes that reach 10000 each way.
constexpr double kMinScale = 0.1, kMaxScale = 10, kScrollSpeed = 1 / 60.0, canvasSize = 20480;
// Must stay in rising order, because stepped() searches it by halves.
constexpr double kScaleLevels[] = {0.1, 0.2, 0.25, 0.33, 0.5, 0.75, 1, 1.5, 2, 3, 4, 5, 6, 7, 8, 9, 10};

// Serves modules and frames alike; for a module the fields from rect on keep their defaults.
struct Entry {
	std::string name;
	Value record;
	Rect rect = {}; // of a frame, from the lower left
	bool rotated = false, selected = false;
};

// The slider's lower half covers 0.1 to 1 and its upper half 1 to 10, so scale 1 sits in the
// middle. 0.55 gives 0.25, and 5.5 gives 0.5 + 0.25 = 0.75.
double percentOf(double scale)
{
	return std::clamp((scale - 0.1) / 0.9, 0.0, 1.0) / 2 + std::clamp((scale - 1) / 9, 0.0, 1.0) / 2;
}
// The inverse of percentOf(): 0.25 gives 0.1 + 0.5 * 0.9 = 0.55, and 0.75 gives 0.1 + 0.9 + 0.5 *
// 9 = 5.5. A change to one needs the same change to the other.
double scaleOf(double percent)
{
	return 0.1 + std::clamp(percent / 0.5, 0.0, 1.0) * 0.9 + std::clamp((percent - 0.5) / 0.5, 0.0, 1.0) * 9;
}
// The next wider or closer one of the usual scales; one between two counts as the upper one.
double stepped(double scale, int steps)
{
	// From 0.6 the search stops at 0.75, so a step up gives 1 and a step down 0.5. Clamping first
	// makes sure that a level is found, and the second clamp holds the ends: from 10 a step up
	// stays at 10.
	auto at = std::lower_bound(std::begin(kScaleLevels), std::end(kScaleLevels), std::clamp(scale, kMinScale, kMaxScale));
	auto level = std::clamp(int(at - std::begin(kScaleLevels)) + steps, 0, int(std::size(kScaleLevels)) - 1);
	return kScaleLevels[level];
}

// "{{x,y},{w,h}}"
std::vector<double> numbersIn(const std::string &text)
{
	// "{{2,4},{30,40}}" gives 2, 4, 30 and 40; braces and commas are passed over one character at
	// a time.
	std::vector<double> numbers;
	for (const char *at = text.data(), *end = at + text.size(); at < end;) {
		double number = 0;
		auto [next, problem] = std::from_chars(at, end, number);
		if (problem == std::errc())
			numbers.push_back(number);
		// If no number begins here next equals at, and without the extra step the loop would never
		// end. A number out of range is passed over whole and left out.
		at = next == at ? at + 1 : next;
	}
	return numbers;
}

class testResModuleView : public testPanel {
public:
	explicit testResModuleView(Node &layout) : testPanel(layout)
	{
		setIsHidePrePanel(false);
		moduleMap_ = Json::decode(files().read("data/plist_config.json")).value;
		for (const Value::Entry &entry : moduleMap_.entries())
			modules_.push_back({entry.key.toText(), entry.value});
		sort(modules_);
		auto canvas = scrollView_->getInnerContainer();
		// Puts the origin in the middle of the canvas; fit() reckons with the same offset.
		viewContainer_->setPosition(canvasSize / 2, canvasSize / 2);
		canvas->addChild(viewContainer_, 10, "viewContainer");
		axes_->line({-10000, 0}, {10000, 0}, {255, 0, 0, 191});
		axes_->line({0, -10000}, {0, 10000}, {0, 255, 0, 191});
		// The order of drawing is axes, then images at 10, then outlines at 11, so the frames show
		// over the picture.
		viewContainer_->addChild(axes_);
		viewContainer_->addChild(images_, 10);
		viewContainer_->addChild(outlines_, 11);
		scrollView_->jumpToPercentBothDirection({50, 50});
		child<Slider>("sliderZoom")->addSliderEventListener([this](Slider &slider, SliderEvent) {
			setZoomScale(scaleOf(slider.getFraction()));
		});
		on("btnZoomOut", [this] { setZoomScale(stepped(viewNodeScale, -1)); });
		on("btnZoomIn", [this] { setZoomScale(stepped(viewNodeScale, 1)); });
		on("btnZoomOne", [this] { setZoomScale(1); });
		on("btnZoomFit", [this] { fit(); });
		// A positive amount makes the picture smaller. The change is added to the scale and not
		// multiplied, so it is felt more at small scales.
		director().touches().listenWheel(*child("ccsView"), [this](Point, Point amount) {
			setZoomScale(viewNodeScale - amount.y * kScrollSpeed);
			return true;
		});
		// Brings slider and label in line with the scale before the first input.
		setZoomScale(1);
		addDebugWindow(*this, "resModules", [this] { drawPanels(); });
	}

private:
	static void sort(std::vector<Entry> &entries)
	{
		std::sort(entries.begin(), entries.end(), [](auto &one, auto &other) { return one.name < other.name; });
	}

	void setZoomScale(double scale)
	{
		// Callers may pass values out of range; the slider and the label below use the clamped
		// one. The label keeps two decimals: 0.33333 shows as 33.33.
		viewNodeScale = std::clamp(scale, kMinScale, kMaxScale);
		viewContainer_->setScale(viewNodeScale);
		child<Slider>("sliderZoom")->setFraction(percentOf(viewNodeScale));
		child<Label>("labZoom")->setString(format("Zoom %s %%", {std::round(viewNodeScale * 1e4) / 100}));
	}
	// As large as the screen allows, in its middle.
	void fit()
	{
		const Value &module = moduleMap_[module_];
		double width = module["width"].toReal(), height = module["height"].toReal();
		// Also keeps the divisions below from dividing by zero.
		if (width <= 0 || height <= 0)
			return;
		Size room = scrollView_->getContentSize();
		// The tighter side decides, with a tenth left free: a sheet of 2000 by 1000 in a room of
		// 1000 by 600 gives 0.9 * min(0.5, 0.6) = 0.45.
		setZoomScale(0.9 * std::min(room.width / width, room.height / height));
		// Uses the scale that setZoomScale() has clamped, so it must follow that call. In the same
		// example x is 500 - 10240 - 450 = -10190: the sheet's left edge shows at 50 and its right
		// edge at 950.
		scrollView_->setInnerContainerPosition({room.width / 2 - canvasSize / 2 - width * viewNodeScale / 2,
												room.height / 2 - canvasSize / 2 - height * viewNodeScale / 2});
	}

	void selectResModuleItem(const Entry &module)
	{
		images_->removeAllChildren();
		frames_.clear();
		module_ = module.name;
		const Value &record = module.record;
		std::string path = record["path"].toText();
		// Without a .plist there are no frames to list, but the picture is still shown.
		Value sheet = path.ends_with(".plist") ? readPropertyList(files().read(path)).value : Value();
		double height = record["height"].toReal();
		for (const Value::Entry &frame : sheet["frames"].entries()) {
			auto area = numbersIn(frame.value["frame"].toText());
			if (area.size() != 4)
				continue;
			// The flag is accepted as a boolean, as the number 1 or as the text "1".
			bool rotated = frame.value["rotated"].toBool() || frame.value["rotated"] == 1 || frame.value["rotated"] == "1";
			// A rotated frame lies on its side in the sheet, so its width there is its height. The
			// swap has to precede the flip of y below, which needs the height as it lies.
			if (rotated)
				std::swap(area[2], area[3]);
			// The list counts y from the top, the canvas from the bottom: in a sheet 512 high, a
			// frame at y 10 and 40 high begins at 512 - 10 - 40 = 462.
			frames_.push_back(
				{frame.key.toText(), frame.value, {area[0], height - area[1] - area[3], area[2], area[3]}, rotated});
		}
		sort(frames_);
		if (auto texture = director().pictures().load(module.name + record["ext"].toText())) {
			auto image = make<Sprite>(texture);
			// Half the size puts the middle of the sprite so that its lower left corner meets the
			// origin, where the outlines start too.
			image->setPosition(record["width"].toReal() / 2, height / 2);
			images_->addChild(image);
		}
		// The old frame's name means nothing in the new list.
		frame_ = {};
		updateFramesRectShow();
	}

	void updateFramesRectShow()
	{
		outlines_->clear();
		const Value &module = moduleMap_[module_];
		if (module.isNothing())
			return;
		constexpr Color blue{0, 0, 255, 77}, magenta{255, 0, 255, 77};
		outlines_->rectangle({0, 0, module["width"].toReal(), module["height"].toReal()}, {0, 0, 0, 0}, {0, 0, 0, 255}, 1);
		for (auto &frame : frames_) {
			const Rect &r = frame.rect;
			outlines_->rectangle(r, frame.selected ? blue : Color{0, 0, 0, 0}, frame.selected ? magenta : blue, 1);
			// The diagonal tells how a frame lies: rising from the lower left for a rotated one,
			// falling from the upper left otherwise.
			if (frame.rotated)
				outlines_->line({r.x, r.y}, {r.right(), r.top()}, blue);
			else
				outlines_->line({r.x, r.top()}, {r.right(), r.y}, blue);
		}
	}

	// A list with a field that narrows it; the one that was clicked, or null.
	const Entry *drawList(const char *title, const char *hint, const std::vector<Entry> &entries, char (&filter)[100],
						  const std::string &chosen, float x)
	{
		const Entry *clicked = nullptr;
		ImGui::SetNextWindowPos({x, 150}, ImGuiCond_FirstUseEver);
		ImGui::SetNextWindowSize({290, 260}, ImGuiCond_FirstUseEver);
		if (ImGui::Begin(title)) {
			ImGui::InputTextWithHint("##filter", hint, filter, sizeof filter);
			std::vector<std::pair<int, const Entry *>> shown;
			// An empty filter lets every entry through with score 0; otherwise an entry without a
			// match is left out.
			for (auto &entry : entries)
				if (auto score = *filter ? fuzzyMatch(filter, entry.name) : std::optional(0))
					shown.emplace_back(-*score, &entry);
			// Scores were negated, so the best match comes first. Equal ones keep the order by
			// name, which a plain sort wouldn't promise.
			std::stable_sort(shown.begin(), shown.end(), [](auto &one, auto &other) { return one.first < other.first; });
			for (auto &[score, entry] : shown)
				if (ImGui::Selectable(entry->name.c_str(), entry->name == chosen))
					clicked = entry;
		}
		// ImGui wants End() after each Begin(), even when that returned false for a collapsed
		// window.
		ImGui::End();
		return clicked;
	}
	static void drawInfo(const char *title, const Value &record, float y)
	{
		ImGui::SetNextWindowPos({20, y}, ImGuiCond_FirstUseEver);
		ImGui::SetNextWindowSize({590, 200}, ImGuiCond_FirstUseEver);
		ImGui::SetNextWindowCollapsed(true, ImGuiCond_FirstUseEver);
		// The dumped text is a temporary that lasts to the end of this statement; keeping its
		// c_str() in a variable for later use would leave it dangling.
		if (ImGui::Begin(title))
			ImGui::TextUnformatted(record.isNothing() ? "" : dumpString(record).c_str());
		ImGui::End();
	}
	void drawPanels()
	{
		// Comes before the frame list, because a pick here refills frames_ and would invalidate a
		// pointer into it.
		if (auto *module = drawList("资源模组列表", "资源模组名称", modules_, moduleFilter_, module_, 20))
			selectResModuleItem(*module);
		if (auto *clicked = drawList("帧列表", "帧名称", frames_, frameFilter_, frame_, 320)) {
			frame_ = clicked->name;
			for (auto &frame : frames_)
				frame.selected = frame.name == frame_;
			updateFramesRectShow();
		}
		drawInfo("资源模组信息", moduleMap_[module_], 430);
		// Looked up by name in each pass, since frames_ may just have been replaced. Without a hit
		// the window is empty.
		auto frame = std::find_if(frames_.begin(), frames_.end(), [this](auto &one) { return one.name == frame_; });
		drawInfo("帧信息", frame == frames_.end() ? Value() : frame->record, 460);
	}

	Value moduleMap_;
	std::vector<Entry> modules_, frames_;
	std::string module_, frame_; // the picked ones
	// The size is part of drawList()'s parameter type, so both must change together; one of the
	// 100 bytes is for the closing zero.
	char moduleFilter_[100] = {}, frameFilter_[100] = {};
	double viewNodeScale = 1;
	Ref<ScrollView> scrollView_ = child<ScrollView>("scrollViewContainer");
	Ref<Node> viewContainer_ = make<Node>(), images_ = make<Node>();
	Ref<DrawNode> axes_ = make<DrawNode>(), outlines_ = make<DrawNode>();
};
const Screen<testResModuleView> testResModuleViewScreen{"testResModuleView"};

} // namespace

} // namespace game::developer
