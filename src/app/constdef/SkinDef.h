#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Geometry.h"

// Skins of the main screen: each has a layout for each component, and may have buttons of its own.
namespace game::SkinDef {

inline constexpr const char *SkinMainCacheKey = ":SkinName-string"; // after a skin type: the setting that keeps the choice

ENUM(SkinType, Main = 1);

namespace SkinMainType {
NAMED(MainSkin01);
NAMED(MainSkin02);
} // namespace SkinMainType

namespace SkinMainComponent {
NAMED(Bottom);
NAMED(Top);
NAMED(Menu);
NAMED(ChatNode);
} // namespace SkinMainComponent

// By the skin, "_" and the component.
inline constexpr auto SkinFileName = lookup<std::string_view, const char *>({{"MainSkin01_Bottom", "MainBottomView"},
																			 {"MainSkin01_Top", "MainTopView"},
																			 {"MainSkin01_Menu", "MainMenuView"},
																			 {"MainSkin01_ChatNode", "chatNode"},
																			 {"MainSkin02_Bottom", "MainBottomViewSkin02"},
																			 {"MainSkin02_Top", "MainTopViewSkin02"},
																			 {"MainSkin02_Menu", "MainMenuViewSkin02"},
																			 {"MainSkin02_ChatNode", "chatNodeSkin02"}});

struct ButtonEffect {
	int button = 0; // from 1; 0: none
	const char *name = "";
	Point pos;
	bool isHideIcon = false;
};
inline constexpr auto MainBottomBtnEffect =
	lookup<std::string_view, ButtonEffect>({{"MainSkin02", {3, "effect_ui_maincity_battleButton", {2, 10}, true}}});

struct ButtonFonts {
	const char *normal = "54_TUBIAODI", *pressed = "56_TUBIAOJIHUO";
};
inline constexpr auto MainBottomBtnFontModle = lookup<std::string_view, ButtonFonts>({{"MainSkin01", {}}, {"MainSkin02", {}}});

// The three pictures of each bottom button; a skin without an entry keeps its layout's.
struct ButtonPictures {
	const char *pictures[5][3] = {};
};
inline constexpr auto MainBottomBtnRes =
	lookup<std::string_view, ButtonPictures>({{"MainSkin02",
											   {{{"btn_maincity_01.png", "btn_maincity_06.png", "btn_maincity_16.png"},
												 {"btn_maincity_03.png", "btn_maincity_09.png", "btn_maincity_18.png"},
												 {"btn_maincity_02.png", "btn_maincity_07.png", "btn_maincity_17.png"},
												 {"btn_maincity_23.png", "btn_maincity_24.png", "btn_maincity_25.png"},
												 {"btn_maincity_10.png", "btn_maincity_12.png", "btn_maincity_20.png"}}}}});

} // namespace game::SkinDef
