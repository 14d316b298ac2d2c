/*
 * Lays a list of buttons over the running scene, one for each entry of entries_. show makes a
 * ground panel and turns it into a fontTestCanvas, whose setup builds the list; choose then leads
 * a tap to a preview, a change of language or one of the options. popMsgBox covers the list with a
 * fontPreview, which keeps two counters for size and words and draws its samples anew when either
 * changes. A typed name joins entries_, and setup runs again.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/direction.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/languages.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/frameWindow.h"
#include "engine/base/Log.h"
#include "engine/layout/Panel.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

#include <algorithm>

// Fonts as buttons whose titles are drawn in them, over the whole game: what a device lacks is seen at a glance.
namespace game::developer {

namespace {

struct FontEntry {
	// choose goes by the kind before it looks at the name, so a typed font called "close" opens a
	// preview and closes nothing.
	enum Kind { option, language, font } kind;
	std::string btnName; // of fonts also the font's
	Color color;
	std::string lang = {};
};

constexpr Color yellow{255, 255, 0}, cyan{0, 255, 255}, white{255, 255, 255}, paleGreen{200, 255, 200}, pink{255, 200, 255};

// Options and languages come first and so stand at the top. Colours tell the groups apart: white
// for names of single fonts, pale green for general families such as serif, pink for what is typed
// in later.
std::vector<FontEntry> knownFonts()
{
	std::vector<FontEntry> entries{{FontEntry::option, "close", yellow},
								   {FontEntry::option, "hideTip", yellow},
								   {FontEntry::language, "英文", cyan, "en"},
								   {FontEntry::language, "中文", cyan, "zh-CN"},
								   {FontEntry::language, "阿语", cyan, "ar"}};
	for (const char *name : {"Chalkduster",
							 "AppleSDGothicNeo-Bold",
							 "AppleSDGothicNeo-Thin",
							 "AppleColorEmoji",
							 "Avenir-BlackOblique",
							 "AvenirNextCondensed-Heavy",
							 "Baskerville-SemiBoldItalic",
							 "BodoniSvtyTwoITCTT-BookIta",
							 "BradleyHandITCTT-Bold",
							 "Courier-Bold",
							 "Didot-Bold",
							 "DINCondensed-Bold",
							 "Futura-Bold",
							 "Georgia-BoldItalic",
							 "GillSans-UltraBold",
							 "STHeitiTC-Medium",
							 "HelveticaNeue-Bold",
							 "HoeflerText-BlackItalic",
							 "IowanOldStyle-BoldItalic",
							 "KohinoorTelugu-Medium",
							 "MarkerFelt-Wide",
							 "Noteworthy-Light",
							 "SnellRoundhand-Black",
							 "Zapfino",
							 "Copperplate",
							 "Damascus",
							 "DiwanMishafi",
							 "GeezaPro",
							 "Kailasa",
							 "Marion-Italic",
							 "Papyrus",
							 "PartyLetPlain",
							 "Superclarendon-Black",
							 "Verdana"})
		entries.push_back({FontEntry::font, name, white});
	for (const char *name : {"sans-serif", "sans-serif-condensed", "serif", "monospace", "serif-monospace", "casual", "cursive",
							 "sans-serif-smallcaps"})
		entries.push_back({FontEntry::font, name, paleGreen});
	return entries;
}

// Five samples of one font. One button gives them another size, the other one other words.
class fontPreview : public View {
public:
	explicit fontPreview(Node &box) : View(box)
	{
		// Each button gets a pointer to its counter, a member of this view, so one callback serves
		// both. Order 99 keeps the buttons above the list, which show adds again and again with
		// the default order.
		for (auto [title, counter, y] : {std::tuple("字号", &size_, 0.0), std::tuple("内容", &words_, 70.0)}) {
			auto button = make<Button>("common_btn_green_long.png");
			button->setContentSize(70, 70);
			button->getTitleRenderer()->setFontSize(20);
			button->setTitleText(title);
			button->setAnchorPoint({0, 0});
			button->setPosition(0, y);
			button->setClickCallback([this, counter = counter] {
				++*counter;
				show();
			});
			node.addChild(button, 99, title);
		}
	}
	void init(const std::string &font)
	{
		font_ = font;
		show();
	}

private:
	void show()
	{
		constexpr double side = 500, step = 700, sizes[] = {28, 44, 18};
		const std::string words[] = {i18n("res_des_jinkuang"), "ABC abc 0123456789 Königreich Королевство 王国 المملكة อาณาจักร"};
		const char *prefixes[] = {"shadow->", "stroke->", "outline->", "strike->", "nothing->"};
		const ScreenMetrics &screen = director().screen();
		// Size and font go in through the Label's constructor, so a change throws the old list
		// away and builds another.
		if (list_)
			list_->removeFromParent();
		list_ = make<ScrollView>(Size{side, screen.designSize.height});
		list_->setAnchorPoint({0.5, 0.5});
		list_->setPosition(screen.designSize.width / 2, screen.realSize.height / 2);
		list_->setInnerContainerSize({side, step * 5});
		for (int i = 1; i <= 5; i++) {
			// The counters only grow and the remainder picks: taps for the size go from 28 to 44,
			// 18 and 28 again, taps for the words alternate between a translated text and a mix of
			// scripts.
			auto label = make<Label>(prefixes[i - 1] + words[words_ % 2], sizes[size_ % 3], font_);
			label->setTextColor({255, 0, 0});
			label->setAnchorPoint({0.5, 1});
			// The anchor is the top edge and y grows upwards, so label i fills the 700 points
			// below 700 * i. The last one, "nothing->", is therefore at the top, where jumpToTop
			// leads, and "shadow->" is at the bottom.
			label->setPosition(side / 2, step * i);
			label->setDimensions(side, step);
			label->setHAlign(VellDFLabelR());
			list_->addChild(label);
		}
		node.addChild(list_);
		list_->jumpToTop();
	}

	std::string font_;
	size_t size_ = 0, words_ = 0;
	Ref<ScrollView> list_;
};

// Stands in the scene over everything else until "close".
class fontTestCanvas : public View {
public:
	static void show()
	{
		constexpr const char *name = "fontTestCanvas";
		Node &scene = director().scene();
		if (scene.childByName(name))
			return;
		auto ground = cover({0, 0, 0}, 200);
		scene.addChild(ground, 1000, name);
		ground->as<fontTestCanvas>();
	}

	explicit fontTestCanvas(Node &ground) : View(ground)
	{
		setup();
		double y = director().screen().realSize.height - 25;
		input_->setFontColor({175, 175, 175});
		input_->setPlaceHolder("enter a fontName");
		input_->setPlaceHolderColor({170, 170, 170});
		input_->setPlaceHolderSize(20);
		input_->setPosition(320, y);
		node.addChild(input_, 1, "inputFont");
		auto insert = titled("insert", {0, 255, 0});
		insert->setAnchorPoint({0, 0.5});
		insert->setPosition(480, y);
		insert->setContentSize(140, 25);
		insert->setClickCallback([this] {
			std::string name = input_->getString();
			log("fnt=" + name);
			// Taken as typed, even if it is empty or in the list already. The entry lasts as long
			// as this view.
			entries_.push_back({FontEntry::font, name, pink});
			setup();
		});
		node.addChild(insert, 1, "insert");
	}

private:
	static double width() { return director().screen().designSize.width; }

	// Nothing behind it is touched.
	static Ref<Panel> cover(Color color, double opacity)
	{
		auto panel = make<Panel>(Size{width(), director().screen().realSize.height});
		panel->setAnchorPoint({0, 0});
		panel->setBackGround(opacity, color);
		panel->setTouchEnabled(true);
		return panel;
	}

	static Ref<Button> titled(const std::string &title, Color color)
	{
		auto button = make<Button>();
		button->setContentSize(200, 25);
		button->setAnchorPoint({0.5, 0.5});
		button->getTitleRenderer()->setFontSize(18);
		button->getTitleRenderer()->setTextColor(color);
		button->setTitleText(title);
		return button;
	}

	void setup() // two columns, from the top down
	{
		if (list_)
			list_->removeFromParent();
		constexpr double height = 25, gap = 10;
		// An odd entry still gets a row: 47 entries make 24 rows, and 24 * 35 + 10 = 850 points
		// leave a gap at both ends.
		double rows = double((entries_.size() + 1) / 2), total = rows * (height + gap) + gap;
		// 50 points at the top stay free for the input line, whose centre is 25 below the edge.
		list_ = make<ScrollView>(Size{width(), std::min(director().screen().realSize.height - 50, total)});
		list_->setAnchorPoint({0, 0});
		list_->setInnerContainerSize({width(), total});
		for (size_t i = 0; i < entries_.size(); i++) {
			const FontEntry &entry = entries_[i];
			auto button = titled(entry.btnName, entry.color);
			if (entry.kind == FontEntry::font)
				button->getTitleRenderer()->setFontName(entry.btnName);
			// i % 2 picks the column, centred at 1/4 or 3/4 of the width, and i / 2 the row. With
			// a total of 850, row 0 is centred at 850 - 12.5 - 10 = 827.5 and row 23 at 22.5, so
			// its lower edge is 10 above the bottom.
			button->setPosition(width() / 4 * double(2 * (i % 2) + 1),
								total - (double(i / 2) + 0.5) * height - double(i / 2 + 1) * gap);
			// The entry is copied into the callback: a later push_back may move the vector's
			// elements, and a reference would then dangle.
			button->setClickCallback([this, entry] { choose(entry); });
			list_->addChild(button, 0, entry.btnName);
		}
		node.addChild(list_);
		list_->jumpToTop();
	}

	void choose(const FontEntry &entry)
	{
		if (entry.kind == FontEntry::font)
			popMsgBox(entry.btnName);
		else if (entry.kind == FontEntry::language)
			setLang(entry.lang);
		else if (entry.btnName == "close")
			node.removeFromParent();
		else
			hideTip();
	}

	static void hideTip()
	{
		if (auto status = director().scene().childByName("_displayStatusLayout"))
			status->setVisible(false);
		switchFrameWindow();
	}

	static void setLang(const std::string &code)
	{
		// This comes before speak is tried, so the code is set even if the game can't speak it;
		// the tip then names the language really in use.
		ZadaDConfigSet("System:GameLanguageView:language-string", code);
		log("langInfo.lang " + code);
		ZadaDShowMsgTip(speak(code) ? "set ok"
									: "langInfo.lang " + gConfig->getLanguage()); // one that is missing becomes English
	}

	void popMsgBox(const std::string &font)
	{
		constexpr const char *name = "fontTestCanvas_popMsgBox";
		if (auto former = node.childByName(name))
			former->removeFromParent();
		auto box = cover({225, 225, 225}, 255);
		box->addTouchEventListener([](Widget &touched, TouchPhase phase) {
			if (phase == TouchPhase::ended)
				touched.removeFromParent();
		});
		node.addChild(box, 1, name);
		box->as<fontPreview>()->init(font);
	}

	std::vector<FontEntry> entries_ = knownFonts();
	Ref<ScrollView> list_;
	Ref<EditBox> input_ = make<EditBox>(Size{300, 36}, "frame_public_20.png");
};

const CheatGroup group{CheatGroup::programmers, 53, "字体",
					   [] { return std::vector<CheatButton>{{"Fonts of the device", does(fontTestCanvas::show)}}; }};

} // namespace

} // namespace game::developer
