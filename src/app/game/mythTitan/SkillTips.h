#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// What several skills do, beside the button that was tapped; the next touch closes it.
//
//	gUIMgr->showTip<SkillTips>({.skillList = {{.id = 11030101}}, .attack = 700})->adjustTips(*btnSkill);
class SkillTips : public basePanel {
public:
	enum Type { active = 1, passive };
	struct Skill {
		int id = 0, type = active;
	};
	struct Args {
		std::vector<Skill> skillList = {};
		int64_t attack = 0;                  // of who has them: what their blows come to
		std::optional<double> maxWidth = {}; // of the descriptions; the box stays as wide as it is
		bool notSetHeight = false;           // they keep their height
		bool canSetHeight = false;           // the box becomes as small as the first one
		Point arrowShift = {};
		std::optional<double> objCountScaleY = {}; // of the anchor, instead of its parent's
	};
	explicit SkillTips(Node &layout);
	void onInit(const Args &args);
	void adjustTips(Node &anchor);
	Point getTopPosition() const { return nodeTips->getPosition(); }

private:
	Ref<Node> nodeTips = child("nodeTips");
	Args args_;
};

} // namespace game
