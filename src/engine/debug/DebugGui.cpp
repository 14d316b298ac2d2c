/*
 * Shows the developers' windows over the scene by running Dear ImGui inside a node of the scene.
 * Input callbacks queue mouse steps, while wheel and keys go straight into the library's state;
 * frame() then feeds it one mouse step, runs the window functions between NewFrame and Render, and
 * draw() turns the result into the painter's triangles. The first window added to a scene creates
 * the layer, and later calls find it there by name. Each entry point selects the layer's own
 * context before it calls the library, which works on one current context.
 */
#include "engine/debug/DebugGui.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Texture.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>

#include <algorithm>
#include <deque>
#include <filesystem>
#include <map>

namespace engine {

namespace {

constexpr const char *layerName = "debugGui";
constexpr int aboveAll = 1'000'000;                                                       // z in the scene
constexpr double letterSize = 20;                                                         // points
constexpr const char *letters = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"; // has all that the tools' texts need

// Those of the tools' texts that aren't among the 2500 most usual ones.
constexpr const char *rareLetters = "▶▼佬侣俄冕募匕卓嗣嘲囚寝屏帧廷戳拇拟拷枢溃瀑狩聊账赋躯辑钮锚陛韩频";

// What the mouse has done, one step a frame, so that a quick tap is seen pressed and released.
struct MouseStep {
	Point at;
	bool isDown = false;
};

// The node that stands over the whole scene: it hands input to Dear ImGui and draws what it gives back.
class DebugLayer : public Node {
public:
	DebugLayer();
	~DebugLayer() override { ImGui::DestroyContext(context_); }
	const char *kind() const override { return "DebugLayer"; }

	struct Window {
		Owner::Life owner;
		std::function<void()> draw;
	};
	// The transparent comparison lets removeDebugWindow look up a string_view without building a
	// string.
	std::map<std::string, Window, std::less<>> windows;

private:
	void loadLetters();
	void listenToInput();
	bool isOverWindow(Point world) const; // of the latest frame, if it had any
	bool type(const KeyEvent &event);
	void frame(double seconds);
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	// World y grows upwards and the library's downwards: on a screen 720 high, y 700 becomes 20.
	static ImVec2 toGui(Point world) { return {float(world.x), float(director().screen().realSize.height - world.y)}; }

	ImGuiContext *context_ = ImGui::CreateContext();
	Ref<Texture> letters_;
	std::deque<MouseStep> mouse_;
	// hasPicture_ is true only after a frame that reached Render; without it draw() paints nothing
	// and no touch counts as over a window.
	bool isTyping_ = false, hasPicture_ = false;
	std::vector<ImGuiKey> pressedKeys_; // released in the next frame
};

constexpr std::pair<int, ImGuiKey> keys[] = {
	{KeyEvent::backspace, ImGuiKey_Backspace}, {KeyEvent::enter, ImGuiKey_Enter},      {KeyEvent::escape, ImGuiKey_Escape},
	{KeyEvent::left, ImGuiKey_LeftArrow},      {KeyEvent::right, ImGuiKey_RightArrow}, {KeyEvent::up, ImGuiKey_UpArrow},
	{KeyEvent::down, ImGuiKey_DownArrow},      {KeyEvent::home, ImGuiKey_Home},        {KeyEvent::end, ImGuiKey_End},
	{KeyEvent::remove, ImGuiKey_Delete}};

// What the library's versions ask for in different ways:

#if IMGUI_VERSION_NUM < 18900
void setKey(ImGuiIO &io, ImGuiKey key, bool isDown)
{
	io.KeyMap[key] = key % 512; // some count them from 512 on
	io.KeysDown[io.KeyMap[key]] = isDown;
}

void setHeldKeys(ImGuiIO &io, const KeyEvent &event)
{
	io.KeyShift = event.shift;
	io.KeyCtrl = event.control;
}
#else
void setKey(ImGuiIO &io, ImGuiKey key, bool isDown)
{
	io.AddKeyEvent(key, isDown);
}

void setHeldKeys(ImGuiIO &io, const KeyEvent &event)
{
	io.AddKeyEvent(ImGuiMod_Shift, event.shift);
	io.AddKeyEvent(ImGuiMod_Ctrl, event.control);
}
#endif

#if IMGUI_VERSION_NUM < 19123
// Ends whatever a window function left open, such as a Begin without its End after an exception.
void closeWhatIsOpen(ImGuiContext &)
{
	ImGui::ErrorCheckEndFrameRecover(nullptr);
}
#else
void closeWhatIsOpen(ImGuiContext &context)
{
	ImGuiIO &io = context.IO;
	auto complain = [&io](bool does) {
		io.ConfigErrorRecoveryEnableAssert = io.ConfigErrorRecoveryEnableDebugLog = io.ConfigErrorRecoveryEnableTooltip = does;
	};
	complain(false); // or the library ends the program
	// The sizes noted in NewFrame are the mark to go back to: what was opened since then gets
	// closed.
	ImGui::ErrorRecoveryTryToRecoverState(&context.StackSizesInNewFrame);
	complain(true); // or it begins no further frame
}
#endif

DebugLayer::DebugLayer()
{
	ImGui::SetCurrentContext(context_);
	ImGuiIO &io = ImGui::GetIO();
	io.IniFilename = nullptr; // windows begin where their code says
	// Lets one list hold more corners than its indices can count; draw() does its part by adding
	// VtxOffset.
	io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
	ImGui::GetStyle().ScaleAllSizes(1.4f); // for fingers
	ImGui::GetStyle().WindowRounding = 6;
	loadLetters();
	listenToInput();
	schedule([this](double seconds) { frame(seconds); });
}

void DebugLayer::loadLetters()
{
	ImGuiIO &io = ImGui::GetIO();
	const ScreenMetrics &screen = director().screen();
	// Letters are rasterised larger on dense screens and scaled back when shown: 1080 pixels over
	// 720 points give 1.5, so they are made at 30 and shown at 20.
	double sharpness = std::clamp(screen.sizeInPixels.height / screen.realSize.height, 1.0, 2.0);
	if (std::filesystem::exists(letters)) {
		ImFontConfig config;
		config.OversampleH = 1;
		ImFontGlyphRangesBuilder wanted;
		wanted.AddRanges(io.Fonts->GetGlyphRangesChineseSimplifiedCommon());
		wanted.AddText(rareLetters);
		ImVector<ImWchar> ranges;
		wanted.BuildRanges(&ranges);
		io.Fonts->AddFontFromFileTTF(letters, float(letterSize * sharpness), &config, ranges.Data);
		io.Fonts->Build(); // while the ranges are there
		io.FontGlobalScale = float(1 / sharpness);
	}
	unsigned char *rgba = nullptr;
	int width = 0, height = 0;
	io.Fonts->GetTexDataAsRGBA32(&rgba, &width, &height);
	Pixels pixels(width, height);
	// The atlas is white with varying alpha, so premultiplying makes all four bytes equal the
	// alpha: 0x80 becomes 0x80808080.
	for (size_t i = 0; i < pixels.rgba.size(); i++) // premultiplied, as all our pictures
		pixels.rgba[i] = uint32_t(rgba[i * 4 + 3]) * 0x01010101u;
	// The library gets just the raw pointer, which draw() casts back, so this reference must live
	// as long as the context uses it.
	letters_ = make<Texture>(std::move(pixels), "debug letters");
	io.Fonts->SetTexID(reinterpret_cast<ImTextureID>(letters_.get())); // a pointer or a number
	io.Fonts->ClearTexData();
}

void DebugLayer::listenToInput()
{
	TouchDispatcher &touches = director().touches();
	touches.listen(*this, {.began =
							   [this](const Touch &touch) {
								   // Refusing the touch here leaves it to the game; once accepted,
								   // its moves and end are queued too, even outside the window.
								   if (!isOverWindow(touch.current))
									   return false;
								   mouse_.push_back({touch.current, false}); // it has to be there before it is pressed
								   mouse_.push_back({touch.current, true});
								   return true;
							   },
						   .moved = [this](const Touch &touch) { mouse_.push_back({touch.current, true}); },
						   .ended = [this](const Touch &touch) { mouse_.push_back({touch.current, false}); },
						   .cancelled = [this](const Touch &touch) { mouse_.push_back({touch.current, false}); },
						   .swallow = true,
						   .priority = -aboveAll});
	touches.listenWheel(*this, [this](Point cursor, Point amount) {
		if (!isOverWindow(cursor))
			return false;
		ImGui::SetCurrentContext(context_);
		// Moves the pointer there with the button up, so that the wheel turns the window under the
		// cursor.
		mouse_.push_back({cursor, false});
		ImGui::GetIO().MouseWheel += float(amount.y);
		ImGui::GetIO().MouseWheelH += float(amount.x);
		return true;
	});
}

// Tests against the windows' rectangles from the library's own list. Child windows and those that
// take no input are passed over.
bool DebugLayer::isOverWindow(Point world) const
{
	ImVec2 at = toGui(world);
	return hasPicture_ && std::any_of(context_->Windows.begin(), context_->Windows.end(), [&](const ImGuiWindow *window) {
			   return window->WasActive && !(window->Flags & (ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_ChildWindow)) &&
					  window->Rect().Contains(at);
		   });
}

// Hands text and special keys to the library while a text field has the keys. Only presses are
// passed on; frame() makes up the releases. A press is noted in pressedKeys_ so that it stays down
// for exactly one NewFrame.
bool DebugLayer::type(const KeyEvent &event)
{
	ImGui::SetCurrentContext(context_);
	ImGuiIO &io = ImGui::GetIO();
	setHeldKeys(io, event);
	if (!event.text.empty())
		io.AddInputCharactersUTF8(event.text.c_str());
	for (auto [code, key] : keys)
		if (event.code == code && event.pressed) {
			setKey(io, key, true);
			pressedKeys_.push_back(key);
		}
	return true;
}

void DebugLayer::frame(double seconds)
{
	// Goes first, so that no function runs whose owner has ended and whose captures may be gone.
	std::erase_if(windows, [](auto &entry) { return entry.second.owner.expired(); });
	hasPicture_ = false;
	if (windows.empty()) { // somebody may have been typing into the last one
		if (std::exchange(isTyping_, false))
			director().touches().dropKeys(*this);
		pressedKeys_.clear();
		return;
	}
	ImGui::SetCurrentContext(context_);
	ImGuiIO &io = ImGui::GetIO();
	const ScreenMetrics &screen = director().screen();
	io.DisplaySize = {float(screen.realSize.width), float(screen.realSize.height)};
	// The library needs a time step above zero, even if two frames come at the same moment.
	io.DeltaTime = float(std::max(seconds, 1e-4));
	// One step a frame: a tap queues up, down, up and so takes three frames. With an empty queue
	// the last position and button state stay.
	if (!mouse_.empty()) {
		io.MousePos = toGui(mouse_.front().at);
		io.MouseDown[0] = mouse_.front().isDown;
		mouse_.pop_front();
	}
	ImGui::NewFrame();
	std::vector<std::string> names;
	for (auto &[name, window] : windows)
		names.push_back(name);
	for (const std::string &name : names) { // a window may add and remove others
		auto found = windows.find(name);
		if (found == windows.end())
			continue;
		// A copy, because the function may remove or replace its own window while it runs.
		auto show = found->second.draw;
		try {
			show();
		} catch (...) {
			reportOnce("debug window " + name, "debug window " + name + ": " + currentError() + "\n" + throwTrace());
		}
		// Done after each window, so that one left open can't swallow the contents of the next.
		closeWhatIsOpen(*context_); // if it has failed
	}
	ImGui::Render();
	hasPicture_ = true;
	// NewFrame has already seen these keys down; releasing them now makes the next frame see them
	// up.
	for (ImGuiKey key : std::exchange(pressedKeys_, {}))
		setKey(io, key, false);
	// Keys are taken or given back only when the wish changes. The last callback clears isTyping_,
	// so a later frame that still wants text takes them again.
	if (io.WantTextInput != isTyping_) {
		isTyping_ = io.WantTextInput;
		if (isTyping_)
			director().touches().takeKeys(
				*this, [this](const KeyEvent &event) { return type(event); }, [this] { isTyping_ = false; });
		else
			director().touches().dropKeys(*this);
	}
}

void DebugLayer::draw(Painter &painter, const DrawState &, bool)
{
	ImGui::SetCurrentContext(context_);
	const ImDrawData *data = hasPicture_ ? ImGui::GetDrawData() : nullptr;
	if (!data)
		return;
	double height = director().screen().realSize.height;
	std::vector<Vertex> corners;
	for (int i = 0; i < data->CmdListsCount; i++) {
		const ImDrawList &list = *data->CmdLists[i];
		corners.clear();
		// Colours are premultiplied like the letters' texture: red 200 with alpha 128 becomes 100.
		// Heights are flipped as in toGui.
		for (const ImDrawVert &one : list.VtxBuffer) {
			auto part = [&](int shift) { return uint8_t(one.col >> shift); };
			uint8_t alpha = part(IM_COL32_A_SHIFT);
			auto premultiplied = [&](int shift) { return uint8_t(part(shift) * alpha / 255); };
			Tint tint{premultiplied(IM_COL32_R_SHIFT), premultiplied(IM_COL32_G_SHIFT), premultiplied(IM_COL32_B_SHIFT), alpha};
			corners.push_back({one.pos.x, float(height - one.pos.y), one.uv.x, one.uv.y, tint});
		}
		for (const ImDrawCmd &command : list.CmdBuffer) {
			const ImVec4 &clip = command.ClipRect;
			// Empty clips show nothing, and without indices max_element below would have no
			// element to point to.
			if (clip.z <= clip.x || clip.w <= clip.y || command.ElemCount == 0)
				continue;
			const ImDrawIdx *indices = list.IdxBuffer.Data + command.IdxOffset;
			// The highest index plus one is the number of corners the command reaches: 0 1 2 0 2 3
			// needs 4. Indices count from VtxOffset.
			size_t used = size_t(*std::max_element(indices, indices + command.ElemCount)) + 1;
			// The clip's origin is its lower left corner, so its bottom edge is flipped: from 100
			// to 300 on a height of 720, it starts at 420 and is 200 high.
			painter.pushClip(Affine{1, 0, 0, 1, clip.x, height - clip.w}, {clip.z - clip.x, clip.w - clip.y});
			painter.triangles({.texture = reinterpret_cast<const Texture *>(command.GetTexID())},
							  corners.data() + command.VtxOffset, used, indices, command.ElemCount);
			painter.popClip();
		}
	}
}

DebugLayer *layerOfScene() // null: no window has been added yet
{
	// The cast also gives null when there is no such child.
	return dynamic_cast<DebugLayer *>(director().scene().childByName(layerName).get());
}

} // namespace

void addDebugWindow(const Owner &owner, std::string key, std::function<void()> draw)
{
	if (!layerOfScene())
		director().scene().addChild(make<DebugLayer>(), aboveAll, layerName);
	// Under a known key this replaces the owner's life along with the function, so the window then
	// ends with its new owner.
	layerOfScene()->windows.insert_or_assign(std::move(key), DebugLayer::Window{owner.life(), std::move(draw)});
}

void removeDebugWindow(std::string_view key)
{
	if (DebugLayer *layer = layerOfScene())
		if (auto window = layer->windows.find(key); window != layer->windows.end())
			layer->windows.erase(window);
}

} // namespace engine
