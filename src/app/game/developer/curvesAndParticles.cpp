#include "app/common/helpers/curves.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/testPanel.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/DrawState.h"
#include "engine/draw/Particles.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"

// Curves whose points can be dragged, particles on a dark ground, and a view that stands in a screen of its own.
namespace game::developer {

namespace {

// A curve from here to there that two handles bend; something runs along it.
class testBezierShow : public View {
public:
	struct Param {
		Point starPos, controlPos1, controlPos2, endPos;
	};
	using View::View;

	void init(const Param &param)
	{
		param_ = param;
		node.addChild(curve_, 0, "bezier");
		node.addChild(run_, 1, "run");
		addMark("btn_check_01.png", param.starPos);
		addMark("btn_check_01.png", param.endPos);
		addHandle("btn_check_02.png", &Param::controlPos1);
		addHandle("btn_check_03.png", &Param::controlPos2);
	}

private:
	Ref<Button> addMark(const char *picture, Point at)
	{
		auto mark = make<Button>(picture, picture, picture);
		mark->setAnchorPoint({0.5, 0.5});
		mark->setPosition(at);
		node.addChild(mark, 2);
		return mark;
	}

	void addHandle(const char *picture, Point Param::*point)
	{
		auto handle = addMark(picture, param_.*point);
		handle->setContentSize(44, 44);
		handle->setTouchEvent([this, point](Button &dragged, TouchPhase phase) {
			param_.*point = node.toNode(phase == TouchPhase::ended   ? dragged.getTouchEndPosition()
										: phase == TouchPhase::began ? dragged.getTouchBeganPosition()
																	 : dragged.getTouchMovePosition());
			dragged.setPosition(param_.*point);
			if (phase == TouchPhase::ended && point == &Param::controlPos1)
				log(std::string(38, '-'));
			follow();
		});
	}

	void follow()
	{
		auto &[from, control1, control2, to] = param_;
		run_->stopAllActions();
		run_->setPosition(from);
		run_->run(forever(sequence({bezierTo(1, control1, control2, to), delay(1), place(from)})));
		curve_->clear();
		curve_->bezier(from, control1, control2, to, {255, 255, 255, 255});
	}

	Param param_;
	Ref<DrawNode> curve_ = make<DrawNode>();
	Ref<Sprite> run_ = make<Sprite>("btn_common_01.png");
};

class testBezier : public testPanel {
public:
	struct Args {
		Point beginPos{80, 300}, targetPos{560, 500};
	};
	explicit testBezier(Node &layout) : testPanel(layout)
	{
		child("node")->as<testBezierShow>()->init({{-240, 0}, {-100, 160}, {100, -160}, {240, 0}});
	}
	void onInit(const Args &args) { node.addChild(ZadaDBezierTest(nullptr, args.beginPos, args.targetPos, 1), 100); }
};

// Of several particle systems one is seen. Where it is bright it adds less than where it is faint.
// (The systems keep their colour: particles take it here, and black ones would add nothing.)
class testParticle : public testPanel {
public:
	explicit testParticle(Node &layout) : testPanel(layout)
	{
		constexpr int shown = 4;
		int i = 0;
		for (const Ref<Node> &system : child("nodeParticle")->getChildren()) {
			i++;
			system->setBlendFunc({Blend::oneMinusSrcAlpha, Blend::one});
			system->look().opacityModifiesColor = true;
			log("i = " + std::to_string(i));
			system->setVisible(i == shown);
		}
		child("New Sprite")->setVisible(false);
	}
};

// Another view in a screen of its own.
class testParallax : public testPanel {
public:
	explicit testParallax(Node &layout) : testPanel(layout)
	{
		child<Button>("btnBack")->setMovableClickDisabled(true);
		if (auto view = gUIMgr->create("HeroRelationList"))
			child("nodeMain")->addChild(Ref<Node>(&view->node));
	}
};

const Screen<testBezier> bezier{"testBezier"};
const Screen<testParticle> particles{"testParticle"};
const Screen<testParallax> parallax{"testParallax"};
const CheatGroup group{CheatGroup::programmers, 52, "曲线", [] {
						   return std::vector<CheatButton>{{"Curves", opensTip("testBezier")},
														   {"Particles", opensTip("testParticle")},
														   {"Relations", opensTip("testParallax")}};
					   }};

} // namespace

} // namespace game::developer
