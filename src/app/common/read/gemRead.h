#pragma once

#include "engine/base/Geometry.h"

#include <string>

// What gems look like, and how they go. A gem is an element, a kind and an effect (GemMatchDefines); effects are layouts,
// and "" is none.
//
// The table gem_effect has the effects of each element, gem_config the exceptions for single gems by their packed id.
namespace game::gemRead {

// Skins: gems, what flies from them to the enemies and what comes back can have another look. The player's choice is kept on
// the device and holds for all that is looked up afterwards.
enum class Skin { glass = 2, runes, stones };
Skin getGemSkin();
void setGemSkin(Skin skin);
std::string getGemSkinName(Skin skin); // its text's id
std::string getAttackerEfx(int faction);
std::string getEnergyEfx(int faction);

std::string getElementWord(int faction); // "fire"; "" for none of the five
std::string getGemIcon(int faction, int kind, int effect);
std::string get_frameCamp(int faction); // behind a hero of that element, and its sign
std::string get_iconCamp(int faction);
Color getColorTips(int faction); // of what is written about an element, dark enough for paper

struct BoomLook {
	std::string efxName_bg, efxName_fg; // behind the gems and before them
};
BoomLook get_efxConfig_GemNormalBoom(int faction);
std::string get_efxConfig_GemGlow(int faction, int effect); // around special gems
bool get_efxConfig_hideGemSprite(int faction);              // it stands for the gem itself

struct BoomEffect {
	std::string efxName, sfxName;
	int frames = 15; // that the board waits for it
};
BoomEffect get_efxConfig_GemExtraElimate(int faction, int kind, int effect); // of gems that add something to their boom
BoomEffect get_efxConfig_GemSelfDestruct(int faction, int kind, int effect);

// How a special gem goes off: at its place, on the way to those that it reaches, and on these.
struct SpecialBoom {
	std::string efxName_cast, efxName_attack, efxName_hit;
	double castSeconds = 0.2; // until it begins to reach others
};
SpecialBoom get_efxConfig_GemSpecialBoom(int faction, int effect);

// How burst gems fly to the enemies: the faster, the more matches a move has had and the more gems have burst. The table
// gem_attack tells; points and seconds.
struct GemAttackSpeed {
	double speed = 0, maxSpeed = 0, acce = 0, acce_acce = 0;
};
GemAttackSpeed getGemAttackSpeed(int combo, int gemCount);
double getEnergySpeed(int combo); // of what returns to the heroes; a little different each time
std::string getEnergyEasing();    // how it flies; "": evenly

struct HitLook {
	std::string efxName_hit, sfxName;
	std::string efxName_idle;    // around a gem that still has them
	std::string efxName_bg;      // behind the gem that is hit
	std::string efxName_idle_bg; // behind one that still has them
};
HitLook getGemHPExtraFx(int faction, int kind, int effect, int hitPoints); // when a hit has taken one of so many hit points

} // namespace game::gemRead
