#pragma once

#include <string>

namespace engine {
class Window;
}

namespace game {

class Client;

// Follows a script of a person's doings, a line each:
//
//	wait 2                    seconds
//	wait btnStart             until it is on screen
//	tap btnAcademy            by name, "Screen/node", or a point 320,500 (from the lower left)
//	drag 320,800 320,200      through more points, too
//	press 320,900             and hold, until "release 320,900"
//	type Mira                 into the field that was tapped last
//	open testControls         a screen by its name, with its sample
//	picture city.png          of what is shown now
//	film fight.png 4 0.25     seconds of it on one sheet, a picture each quarter of one
//	frames shop 12            the next pictures as a player sees them, 60 a second: shop01.png...
//	expect resCRYSTAL 4,900   the text that a node shows
//	figures hero_ /tmp/pictures   writes a film of all that each figure can do whose name contains that
//	read                      from now on the log has each text that comes on screen
//	dots                      says for what red dots are lit
//	resize 1136x640           the window
//	battle stage 902010005    any stage with the active party, without the server; its first gems may follow (10103: fire)
//	battle team 30 200100016 200100022   lends these heroes at level 30, from the left, to the stages that follow
//	battle skill 11000101     shows a skill, an id of skill_active, without doing any harm
//	battle effect effect_skill01_hero_10003   shows a row of skill_show
//	battle effects hero_100 /tmp/pictures     writes sheets of all rows whose names contain that, each at several moments
//	battle fields /tmp/fields.png             a sheet of all battlefields and duels, each on a tall and on a wide screen
//	battle duel 10005         a duel against that rival
//	battle fall enemy         the first of them falls, or "hero"; nobody has struck him
//	battle set hero manaCurrent 1000          an attribute (BattleEnums.cpp) of all heroes, or "enemy"
//	battle turn               waits until it is the player's; then "battle move", "battle cast", "battle rounds 3"
//	game gems 100             a small game's section: gems of special_battle, line of dog_section
//	story 1001                tells one; "tap gamePlotView/btnStep" goes on
//	follow 50 /tmp/pictures   does as the guides say, as a newcomer would, so many steps; a folder gets a picture of each
//	server drop 12            what the client's own server shall do, see Commands.h
//
// Stops at the first line that cannot be done; gives "" when all went well.
std::string playScript(Client &client, Window &window, const std::string &script);

} // namespace game
