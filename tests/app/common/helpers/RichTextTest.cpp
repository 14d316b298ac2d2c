#include "app/common/helpers/richText.h"
#include "app/common/ConfigManager.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/widgets/HtmlRichText.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "support/Complaints.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct RichTextTest : test::Screens {
	RichTextTest()
	{
		gTexts->setOriginalData(Value::table(
			{{1, "%{name} < %{num}"}, {2, "Pay %{sred}%{num}%{/sred} to %{name}%{simgVisit} %{unknown}"}, {3, "(%{inner})"}}));
	}
};

Value style(std::initializer_list<std::pair<Value, Value>> fields)
{
	return Value::table(fields);
}

} // namespace

TEST_F(RichTextTest, StylesBecomeElements)
{
	EXPECT_EQ(ZadaDWrapHtmlTagByStyle("Hi", style({{"color", style({{"r", 255}, {"g", 0}, {"b", 0}})}, {"size", 20}})),
			  "<font color=\"#ff0000\" size=\"20\" >Hi</font>");
	EXPECT_EQ(ZadaDWrapHtmlTagByStyle(
				  "Hi", style({{"color", 13780550}, {"outline", style({{"color", "#000000"}, {"size", 2}})}, {"b", true}})),
			  "<b><outline color=\"#000000\" size=\"2\" ><font color=\"#d24646\" >Hi</font></outline></b>");
	EXPECT_EQ(ZadaDWrapHtmlTagByStyle("Hi", style({{"c", true}})), "<click >Hi</click>");
	EXPECT_EQ(ZadaDWrapHtmlTagByStyle("Hi", style({{"fontName", "no such model"}})), "Hi");
	EXPECT_NE(ZadaDWrapHtmlTagByStyle("Hi", style({{"fontName", "23_JINGSHI"}})), "Hi");
	EXPECT_EQ(ZadaDWrapHtmlTagByStyle("Hi", {}), "Hi");
	EXPECT_EQ(ZadaDWrapReplaceTag(style({{"param", "#none_such"}, {"width", "50"}})),
			  "<replace param=\"#none_such\" name=\"img1\" width=\"50\" height=\"20\" custom=\"Sprite\" offsety=\"0\" "
			  "scale=\"0.000000\" "
			  "offsetcx = \"0\" offsetcy = \"0\"></replace>");
}

TEST_F(RichTextTest, WhatPlayersWriteStaysText)
{
	test::expectComplaint("missing rich text style unknown");
	std::string rogue = "<click name=\"x\" >\"%{sred}";
	Value arguments = Value::table({{"name", rogue}, {"num", 1526}});
	Value cover = style({{"simgVisit", style({{"img", "#icon_item_01.png"}, {"width", "30"}, {"height", "30"}})}});
	std::string plain = i18n_html(1, arguments), styled = i18n_html(1, arguments, style({{"num", style({{"b", true}})}})),
				rich = i18n_rich_html(2, arguments, cover);
	EXPECT_EQ(styled, "&lt;click name=&quot;x&quot; &gt;&quot;%{sred} &lt; <b>1,526</b>");
	EXPECT_TRUE(rich.starts_with("Pay <font color=\"#ce3a2c\" >1,526</font> to &lt;click")) << rich;
	EXPECT_TRUE(rich.ends_with("</replace> %{unknown}")) << rich;

	auto label = ZadaDCreateHtmlRichText({.fontSize = 10});
	auto *pictures = label->as<HtmlRichText>();
	for (const std::string &text : {plain, styled, rich}) {
		label->setString(text);
		EXPECT_EQ(pictures->getMetaInfos().size(), text == rich ? 1u : 0u); // our picture, but not their tap
	}
	// a text with markup inside another one keeps it
	setLocalString(label, i18nt_rich_html(3, Value::table({{"inner", i18nt_rich_html(2, arguments, cover)}})));
	EXPECT_EQ(label->getString(), "(" + rich + ")");
}

TEST_F(RichTextTest, LetterByLetter)
{
	EXPECT_EQ(ZadaDGetPrintRichTextList("ab%{s}c%{/s}"), (std::vector<std::string>{"a%{s}%{/s}", "ab%{s}%{/s}", "ab%{s}c%{/s}"}));
	EXPECT_EQ(ZadaDGetPrintRichTextList("<b>é&lt;</b>", TagKind::html), (std::vector<std::string>{"<b>é</b>", "<b>é&lt;</b>"}));
	EXPECT_TRUE(ZadaDGetPrintRichTextList("%{s}%{/s}").empty());
}

TEST_F(RichTextTest, OnlyWellFormedTextsPass)
{
	test::expectComplaint("error_notUtf8");
	auto firstBad = [](std::string_view text) {
		size_t position = 0;
		return ZadaDIsUtf8String(text, &position) ? 0 : position;
	};
	for (const char *good : {"", "a", "\xe2\x82\xac", "\xf4\x8f\xbf\xbf", "\xed\x9f\xbf"})
		EXPECT_EQ(firstBad(good), 0u) << good;
	for (const char *bad :
		 {"\xc0\x80", "\xed\xa0\x80", "\xf4\x90\x80\x80", "\xe0\x9f\xbf", "\xf5\x80\x80\x80", "\xe2\x82", "\x80"})
		EXPECT_EQ(firstBad(bad), 1u) << bad;
	EXPECT_EQ(firstBad("a\x80"), 2u);
	EXPECT_EQ(ZadaDCheckHtmlUtf8Str("<b"), "&lt;b");
	EXPECT_EQ(VellCheckUtf8String("a\x80"), "???");
	EXPECT_EQ(gPexToSDK->argsOf(MethodName_CrashFirebase_reportPexError).size(), 1u);
}
