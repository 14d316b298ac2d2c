/*
 * Fills the end screen of a fight: ground, looping film and the word for the outcome. Both ways of
 * showing the film start with addFilm, which puts it into nodeResultAni, and differ in its
 * entrance: it rises, or it grows and fades in. Either takes 0.3 s, and the word waits 0.45 s, so
 * it falls onto a film that already stands.
 */
#include "app/game/commonView/effects/resultGround.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/basePanel.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

namespace game {

constexpr double filmSize = 0.84;

static Ref<Node> addFilm(const View &on, bool isWin)
{
	Ref<Node> place = on.child("nodeResultAni");
	// A repeated call replaces the film instead of laying a second one over it.
	place->removeAllChildren();
	place->addChild(
		videoMgr->newVideo(on, {.name = isWin ? std::vector<std::string>{"vfx_battle_victory_01", "vfx_battle_victory_02"}
											  : std::vector<std::string>{"vfx_battle_fail_01", "vfx_battle_fail_02"},
								.isLoop = true}));
	place->setScale(filmSize);
	return place;
}

void showResultGround(basePanel &screen, bool isWin)
{
	screen.setBlurBGEnable(true);
	screen.setBlackBlurBG(false);
	screen.setBlurBGActionEnable(false);
	screen.child<Sprite>("dusk")->setSpriteFrame(isWin ? "bg_result_victory" : "bg_result_defeat", false);
	constexpr double rises = 0.3, way = 272; // from where BattleResultView has shown it
	Ref<Node> film = addFilm(screen, isWin);
	// The layout's position is the goal; the film is first put 272 below it.
	Point place = film->getPosition();
	film->setPositionY(place.y - way);
	film->run(eased(moveTo(rises, place), "outCubic"));
}

void showResultFilm(const View &on, bool isWin)
{
	constexpr double comes = 0.3;
	Ref<Node> film = addFilm(on, isWin);
	film->setCascadeOpacityEnabledEx(true);
	film->setOpacity(0);
	// Grows from 0.504 to 0.84; outBack goes a little beyond that before it settles.
	film->setScale(filmSize * 0.6);
	film->run(together({fadeIn(comes), eased(scaleTo(comes, filmSize), "outBack")}));
}

Outcome outcomeOfRaid(int resultTag)
{
	// Any tag not named here counts as a defeat.
	return resultTag == BattleResultEnum::WIN           ? Outcome::victory
		   : resultTag == BattleResultEnum::TIME_OUT    ? Outcome::timeOver
		   : resultTag == BattleResultEnum::ROUND_LIMIT ? Outcome::noRoundsLeft
														: Outcome::defeat;
}

void showResultWord(const Ref<Label> &word, Outcome outcome)
{
	constexpr Color amber{255, 196, 64}, steel{138, 160, 216}, brown{74, 26, 18}, navy{20, 24, 58};
	bool isWin = outcome == Outcome::victory;
	word->enableGradient({255, 255, 255}, isWin ? amber : steel);
	word->enableOutline(isWin ? brown : navy, 5);
	setLocalString(word, i18nt(isWin                              ? Value(130004)
							   : outcome == Outcome::defeat       ? Value(130002)
							   : outcome == Outcome::noRoundsLeft ? Value("no_rounds_left")
																  : Value(130084)));
	constexpr double filmFirst = 0.45, falls = 0.1;
	word->stopAllActions();
	word->setOpacity(0);
	word->setScale(1.5);
	// Unseen until 0.45 s, then opaque at once, and shrinks from 1.5 to its size by 0.55 s.
	word->run(sequence({delay(filmFirst), fadeTo(0, 255), scaleTo(falls, 1)}));
}

} // namespace game
