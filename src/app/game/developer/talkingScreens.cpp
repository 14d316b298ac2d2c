#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"

// What is typed into the second screen is told over the bus, and the first one shows it.
namespace game::developer {

namespace {

constexpr const char *refresh = "MESSAGE_TEST_TESTKT_REFRESH";

class testkT001 : public testPanel {
public:
	explicit testkT001(Node &layout) : testPanel(layout)
	{
		listen(refresh, [this](const Value &message) {
			log("ZadaDAddMessage" + message["data"].toText());
			child<Label>("lab_txt")->setString(message["data"].toText());
		});
		on("btn_star", [] { gUIMgr->show("testkT002"); });
		child<Button>("btn_star")->setMovableClickDisabled(true);
		auto moving = child("nodeAni");
		moving->setScale(3.2);
		moving->run(scaleTo(0.3, 1.5));
		setLocalString(child<Label>("lab_txt"), i18nt("进行中"));
	}
};

class testkT002 : public basePanel {
public:
	explicit testkT002(Node &layout) : basePanel(layout)
	{
		setIsHidePrePanel(false);
		setHaveTextField(true);
		child<Button>("btn_star")->setClickCallback([this] { tell(); });
		child<Button>("btn_star")->setMovableClickDisabled(true);
		child<Button>("btn_close")->setTouchEvent([this](Button &, TouchPhase) { closePanel(); });
	}

private:
	void tell()
	{
		std::string text = child<EditBox>("edi_txt")->getString();
		log(text);
		if (text.empty())
			return;
		send(refresh, {{"data", text}});
		closePanel();
	}
};

const Screen<testkT001> first{"testkT001"};
const Screen<testkT002> second{"testkT002"};
const CheatGroup drawing{CheatGroup::programmers, 51, "绘制", [] {
							 std::vector<CheatButton> buttons;
							 for (const char *screen :
								  {"test9GridMask", "testGradientMask", "testGray", "testLabelGray", "testOutlineShader",
								   "testShaderView", "testMaskAni", "testMaskScroll", "testBlankView", "testBlend",
								   "testMainCity", "testMainSkin", "testMiracle", "testShake", "testSpriteTiled", "testFontBatch",
								   "testGroupBug"})
								 buttons.push_back({screen, opensTip(screen)});
							 buttons.push_back({"testChapterView", opens("testChapterView")}); // its mark leads to a page
							 return buttons;
						 }};
const CheatGroup group{CheatGroup::programmers, 50, "消息", [] {
						   return std::vector<CheatButton>{{"Screens that talk", opens("testkT001")},
														   {"Layered scene", opens("testLayeredScene")},
														   {"Masked figures", opensTip("testCreatorMask")},
														   {"Figure cache", opensTip("testCreatorSpine")},
														   {"Water", opensTip("testCreatorWidget")},
														   {"Fonts", opensTip("testTypeface")},
														   {"Hero's path", opensTip("testHeroPath")},
														   {"Long list", opensBox("testScrollView")},
														   {"Pages", opens("testPageView")},
														   {"Films", opens("testVideoReplace")}};
					   }};

} // namespace

} // namespace game::developer
