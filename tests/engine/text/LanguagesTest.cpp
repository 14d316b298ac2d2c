/*
 * Sets samples of twenty languages on two pages of ten rows and checks that the fonts have a glyph
 * for each sign and that the texts break into the expected lines. Each row sets the language first
 * and then makes three labels for it: a decorated title, a wrapped text and a line of markup. A
 * second test looks at emoji, which need a certain font to be installed. The scene and show() come
 * from DrawTest.
 */
#include "../draw/DrawTest.h"
#include "engine/draw/ColorLayer.h"
#include "engine/text/Fonts.h"
#include "engine/text/Label.h"

#include <fstream>

namespace {

struct Sample {
	const char *language, *title, *text;
	int lines; // of the text at 240 points
};

// As players write and read: marks above and below, letters that join, lines without blanks, numbers in between.
const Sample samples[] = {
	{"en", "Kingdom", "The kingdom awaits its king: gather 12 heroes", 2},
	{"de", "Königreich", "Das Königreich wartet: Größe, Übermut und 12 Helden", 3},
	{"fr", "Royaume", "Le royaume attend : réunissez 12 héros, noël, çà", 3},
	{"es", "Reino", "¿Dónde está el rey? ¡Reúne a 12 héroes, señor!", 3},
	{"it", "Regno", "Il regno attende il suo re: raduna 12 eroi, perché è tardi", 3},
	{"pt", "Reino", "O reino espera o seu rei: reúna 12 heróis, irmão", 2},
	{"nl", "Koninkrijk", "Het koninkrijk wacht op zijn koning: 12 helden", 2},
	{"sv", "Kungarike", "Kungariket väntar på sin kung: 12 hjältar, åäö", 2},
	{"pl", "Królestwo", "Królestwo czeka na króla: źdźbło, żółć, 12 bohaterów", 3},
	{"ro", "Regat", "Regatul își așteaptă regele: adună 12 eroi, știință", 3},
	{"tr", "Krallık", "Krallık kralını bekliyor: 12 kahraman, İĞŞ ığş", 2},
	{"id", "Kerajaan", "Kerajaan menanti rajanya: kumpulkan 12 pahlawan", 3},
	{"vi", "Vương quốc", "Vương quốc chờ đợi nhà vua: tập hợp 12 anh hùng", 3},
	{"ru", "Королевство", "Королевство ждёт короля: соберите 12 героев", 3},
	{"ar", "المملكة", "المملكة تنتظر ملكها: اجمع 12 بطلاً (VIP 3) الآن", 2},
	{"th", "อาณาจักร", "อาณาจักรรอคอยกษัตริย์ผู้ยิ่งใหญ่จงรวบรวมวีรบุรุษ 12 คนที่นี่", 3},
	{"ko", "왕국", "왕국이 왕을 기다립니다: 영웅 12명을 모으세요", 2},
	{"ja", "王国", "王国は王を待っている。「英雄」を12人集めよう！", 3},
	{"zh-CN", "王国", "王国在等待它的国王：召集12位英雄吧，骨直角！", 2},
	{"zh-TW", "王國", "王國在等待它的國王：召集12位英雄吧，骨直角！", 2},
};

struct LanguagesTest : DrawTest {};

} // namespace

TEST_F(LanguagesTest, PagesOfAllOfThem)
{
	// At order -1 this background lies beneath both pages and stays while they change.
	scene.addChild(make<ColorLayer>(Color{40, 48, 72}, Size{640, 1136}), -1);
	for (int page = 0; page < 2; page++) {
		auto holder = make<Node>();
		scene.addChild(holder, 0);
		for (int i = 0; i < 10; i++) {
			// Page 1 begins with samples[10], so the table needs ten entries for each page.
			const Sample &sample = samples[page * 10 + i];
			// This has to come before the labels are made, since line breaks and the direction
			// asked for in the next line depend on it.
			fonts().setLanguage(sample.language);
			bool turned = fonts().isRightToLeft();
			// Rows are 112 points apart and are placed by their upper edge: the first at 1126, the
			// tenth at 1126 - 9 * 112 = 118.
			double top = 1126 - i * 112;
			auto title = make<Label>(sample.title, 30, "title");
			title->enableGradient({255, 250, 220}, {240, 180, 60});
			title->enableOutline({80, 30, 10}, 2);
			title->enableShadow({0, 0, 0, 160}, {0, -3});
			title->setAnchorPoint({0, 1});
			title->setPosition(16, top);
			auto text = make<Label>(sample.text, 20);
			// A label doesn't turn its alignment by itself here, so languages written to the left
			// are aligned right by hand.
			text->setAlignment(turned ? HAlign::right : HAlign::left, VAlign::top);
			// The width is the 240 points that the line counts in the table are made for. From 230
			// the column ends at 470, before the markup at 490.
			text->setDimensions(240, 0);
			text->setAnchorPoint({0, 1});
			text->setPosition(230, top);
			auto rich = make<Label>();
			rich->setHtml(true);
			rich->setFontSize(18);
			rich->setDimensions(140, 0);
			rich->setAlignment(turned ? HAlign::right : HAlign::left, VAlign::top);
			rich->setString("<font color=\"#ffd060\"><b>" + std::string(sample.title) + "</b></font> <u>" + sample.language +
							"</u> <outline color=\"#a02020\" width=\"2\">12</outline>");
			rich->setAnchorPoint({0, 1});
			rich->setPosition(490, top);
			EXPECT_EQ(text->getLineCount(), sample.lines) << sample.language;
			// The text is laid out once more from the label's own definition, to get at the single
			// glyphs.
			for (auto &glyph : layOut(sample.text, text->getDefinition()).glyphs) {
				// Glyph 0 stands for a character that the font lacks.
				EXPECT_NE(glyph.glyph, 0u) << sample.language << " lacks a letter";
				EXPECT_LE(glyph.x, 241) << sample.language;
			}
			for (auto &label : {title, text, rich})
				holder->addChild(label);
		}
		show();
		// The page is taken down as a whole, or the next one would be drawn over it.
		holder->removeFromParent();
	}
}

TEST_F(LanguagesTest, EmojiAreDrawnWithoutTheirColours)
{
	if (!std::ifstream("/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf"))
		GTEST_SKIP() << "the package fonts-symbola isn't installed";
	auto width = [](const char *text) { return make<Label>(text, 20)->getContentSize().width; };
	for (char32_t emoji : {U'😀', U'👍', U'🎉', U'🔥', U'🐶'}) {
		const FontFamily &body = fonts().family("");
		// The body font may hand a sign on to another face, so the face is asked for by the sign
		// and must then really have it.
		EXPECT_TRUE(fonts().face(body, false, false, emoji, nullptr).has(emoji)) << uint32_t(emoji);
	}
	// The first text has a skin tone behind the thumb and a variation selector behind the heart,
	// both characters of their own. Equal widths show that neither takes any room.
	EXPECT_EQ(width("👍🏽 ❤️!"), width("👍 ❤!")) << "neither a skin tone nor the wish for a picture shows";
}
