/*
 * Gives each button style a constant set of picture names, so that a button takes its whole look
 * from one value. The styles share few pictures except those of the disabled state.
 */
#pragma once

#include "engine/base/Enum.h"

// The pictures of the common button styles: as they stand, pressed, and when they can't be used.
namespace game::CommonBtnDef {

struct TextureSet {
	// The last takes the value of the one before it unless given, so it must stay declared after
	// it. Each set below names three pictures: a disabled BlueTypeTexture shows btn_public_04.png,
	// pressed or not.
	const char *NORMAL, *PRESSED, *DISABLEDNORMAL, *DISABLEDPRESSED = DISABLEDNORMAL;
};

inline constexpr TextureSet BlueTypeTexture{"btn_public_02.png", "btn_public_03.png", "btn_public_04.png"};
inline constexpr TextureSet GoldTypeTexture{"btn_public_05.png", "btn_public_06.png", "btn_public_04.png"};
inline constexpr TextureSet BrownTypeTexture{"btn_public_07.png", "btn_public_15.png", "btn_public_04.png"};
// From here on the disabled picture differs by style: 45, 46 or, for GoldType5Texture alone, 47.
inline constexpr TextureSet BlueShortTypeTexture{"btn_public_13.png", "btn_public_14.png", "btn_public_46.png"};
inline constexpr TextureSet BlueType3Texture{"btn_public_29.png", "btn_public_30.png", "btn_public_45.png"};
inline constexpr TextureSet GoldType3Texture{"btn_public_33.png", "btn_public_34.png", "btn_public_45.png"};
inline constexpr TextureSet GoldType4Texture{"btn_public_25.png", "btn_public_26.png", "btn_public_46.png"};
inline constexpr TextureSet GoldType5Texture{"btn_public_41.png", "btn_public_42.png", "btn_public_47.png"};
inline constexpr TextureSet BrownType2Texture{"btn_public_31.png", "btn_public_32.png", "btn_public_45.png"};
inline constexpr TextureSet BrownType3Texture{"btn_public_09.png", "btn_public_10.png", "btn_public_46.png"};

} // namespace game::CommonBtnDef
