/*
 * Registers the kinds for pictures when these constants are initialised, with setters whose
 * parameter type decides how a property's text is read.
 */
#include "engine/draw/Backdrop.h"
#include "engine/draw/Scenery.h"
#include "engine/layout/Kinds.h"

// Pictures in layouts.
namespace engine {

namespace {

const auto sprite = layoutKind<Sprite>("Sprite")
						.set("picture", [](Sprite &s, const std::string &name) { s.setSpriteFrame(name); })
						.set("middle", [](Sprite &s, Rect middle) { s.setMiddle(middle); })
						.set("tiled", [](Sprite &s, bool tiled) { s.setFill(tiled ? Sprite::Fill::tiled : Sprite::Fill::plain); })
						.set("flip", [](Sprite &s, const std::string &axes) {
							// Both axes are set each time, so "x" also ends a flip in y, and a
							// text with neither letter ends both.
							s.setFlippedX(axes.find('x') != axes.npos);
							s.setFlippedY(axes.find('y') != axes.npos);
						});
const auto image = layoutKind<Sprite>("Image", "Sprite");
const auto backdrop = layoutKind<Backdrop>("Backdrop", "Sprite");
// Bears the name of Sprite's property, but goes through setPicture().
const auto scenery = layoutKind<ScenerySprite>("Scenery", "Sprite").set("picture", [](ScenerySprite &s, const std::string &name) {
	s.setPicture(name);
});

} // namespace

} // namespace engine
