/*
 * Compares ways of fading a figure along a mask, and tries the figure cache and a water program. A
 * common base prepares the layout and offers helpers that put figures and masks into container_,
 * which the two figure screens then place. The order matters there: a figure is added first and is
 * then handed to a mask node as its source. The water screen does not use that base; it gives one
 * sprite a program with values from the config.
 */
#include "app/common/ConfigManager.h"
#include "app/common/ShaderUtil.h"
#include "app/game/commonView/controls/commonMaskRender.h"
#include "app/game/developer/FigureScreen.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

// Figures that fade along a mask, drawn by a program and by blending; what figures share; and water.
namespace game::developer {

namespace {

// The path has no extension, because addFigure() adds .skel for the skeleton and .atlas for its
// pictures.
constexpr const char *file = "spine/action_hero_10030";

class figureBehindMask : public basePanel {
protected:
	figureBehindMask(Node &layout, const char *title) : basePanel(layout), container_(make<Node>())
	{
		child<Label>("txtTitle")->setString(title);
		for (const char *button : {"btnClose", "btnBack"}) {
			child<Button>(button)->setClickCallback([this] { closePanel(); });
			child<Button>(button)->setMovableClickDisabled(true);
		}
		// These parts of the layout have no use on the figure screens.
		for (const char *unused : {"New EditBox", "nodeTest", "btnTest"})
			child(unused)->setVisible(false);
		node.addChild(container_, 999);
	}

	static Size window() { return director().screen().size; }

	void addButton(const char *title, std::function<void()> act)
	{
		auto button = make<Button>("btn_green_small_01.png");
		button->setContentSize(150, 50);
		button->getTitleRenderer()->setFontSize(20);
		button->setTitleText(title);
		button->setAnchorPoint({0.5, 0.5});
		button->setPosition(550, window().height - 120);
		button->setClickCallback(std::move(act));
		node.addChild(button, 9999);
	}

	Ref<Skeleton> addFigure(Point at)
	{
		auto figure = make<Skeleton>(std::string(file) + ".skel", std::string(file) + ".atlas");
		figure->setAnimation(0, "idle", true);
		figure->setPosition(at);
		container_->addChild(figure);
		return figure;
	}

	// Works for any mask class with these three Params fields and a createMask(), so both kinds
	// can be compared through the same steps. The callers pass isMoving as true for animated
	// figures and false for a still picture.
	template <class Mask> Ref<Node> addMask(const Ref<Node> &source, std::optional<Size> size, bool isMoving, Point at = {})
	{
		auto mask = make<Node>();
		mask->setPosition(at);
		container_->addChild(mask);
		typename Mask::Params params;
		params.size = size;
		params.node = source;
		params.needTimer = isMoving;
		mask->as<Mask>()->createMask(params);
		return mask;
	}

	Ref<Node> container_;
};

// The figure as it is at the right, masked by the program in the middle, by blending at the left; a finger moves all of it.
class testCreatorMask : public figureBehindMask {
public:
	explicit testCreatorMask(Node &layout) : figureBehindMask(layout, "Masked figures")
	{
		double width = window().width;
		Size area{width, 960};
		// The origin of container_ is the middle of an area one screen wide and 960 high at the
		// lower edge. Offsets of one width to either side therefore lie off the screen: at a width
		// of 640 the plain figure stands at x = 960 until it is dragged in.
		container_->setPosition(width / 2, 480);
		auto touched = make<Widget>();
		touched->setContentSize(window());
		touched->setTouchEnabled(true);
		touched->addTouchEventListener([this](Widget &widget, TouchPhase phase) {
			// A new touch only sets the starting point. After that the container moves by the
			// difference to the last point: from (100, 100) to (110, 95) shifts it by (10, -5).
			// Without the reset it would jump by the distance between two touches.
			Point now = phase == TouchPhase::began ? widget.getTouchBeganPosition() : widget.getTouchMovePosition();
			if (phase == TouchPhase::moved)
				container_->setPosition(container_->getPosition() + now - last_);
			last_ = now;
		});
		node.addChild(touched, 0);

		addFigure({width, -480});
		addMask<commonMaskRender_bak>(addFigure({width / 2, 0}), area, true, {-width, 0});
		Ref<Node> figure = addMask<commonMaskRender>(addFigure({width / 2, 0}), area, true);
		auto picture = make<Sprite>("test002.png");
		Size size = picture->getContentSize();
		// Puts the picture's lower left corner at the origin, to fit a mask that is given the
		// picture's own size.
		picture->setPosition(size.width / 2, size.height / 2);
		container_->addChild(picture);
		Ref<Node> still = addMask<commonMaskRender>(picture, size, false);
		still->setVisible(false);
		addButton("这里可以点", [figure, still] {
			figure->setVisible(!figure->isVisible());
			// Read after the figure has been switched, so one of the two is shown and the other
			// hidden.
			still->setVisible(!figure->isVisible());
		});
	}

private:
	Point last_;
};

// Buttons of one picture that are set to a size before and after it; a figure that shares what others have loaded.
class testCreatorSpine : public figureBehindMask {
public:
	explicit testCreatorSpine(Node &layout) : figureBehindMask(layout, "Figure cache")
	{
		Size size = window();
		container_->setPosition(size.width / 2, size.height / 2 + 100);
		addButton("清理缓存", [] { director().pictures().figures().dropUnused(); });
		// Both sprites start at 250 by 50 and are given the same frame again, the upper one with
		// the flag and the lower one without, so its effect on the size can be compared.
		for (bool takesSize : {true, false}) {
			auto sprite = make<Sprite>("btn_green_small_01.png", Size{250, 50});
			sprite->setSpriteFrame("btn_green_small_01.png", takesSize);
			sprite->setPosition(550, size.height - (takesSize ? 220 : 320));
			node.addChild(sprite, 10000);
		}
		auto figure = addFigure({size.width / 2, 0}); // painted at once, or taken from those that share it
		log(std::to_string(figure->findAnimation("idle")) + " ret");
		log(file + std::string(" skel"));
		addMask<commonMaskRender>(figure, size, true);
	}
};

class testCreatorWidget : public basePanel {
public:
	explicit testCreatorWidget(Node &layout) : basePanel(layout)
	{
		for (const char *button : {"btnClose", "btnBack"}) {
			child<Button>(button)->setClickCallback([this] { closePanel(); });
			child<Button>(button)->setMovableClickDisabled(true);
		}
		log("--------------------------button-----------------------");
		auto water = make<Sprite>("shaderRes/Scene.png", Size{500, 500});
		// The program is fetched from a shared store by name, while the state made around it
		// belongs to this sprite and carries its values.
		auto state = make<ProgramState>(ShaderUtil::getOrCreateProgram("maincity_shuimian"));
		ZadaDSetProgramStateParam(state, gConfig->getCustomTable("shader_param")["fx_shui_2_param"]["param"]);
		water->setProgramState(state);
		water->setPosition(director().screen().centre());
		node.addChild(water, 10000);
	}
};

const Screen<testCreatorMask> masks{"testCreatorMask", "testCreatorWidget"};
const Screen<testCreatorSpine> cache{"testCreatorSpine", "testCreatorWidget"};
const Screen<testCreatorWidget> water{"testCreatorWidget"};

} // namespace

} // namespace game::developer
