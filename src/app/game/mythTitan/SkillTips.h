#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// What several skills do, beside the button that was tapped; the next touch closes it.
//
//	gUIMgr->showTip<SkillTips>({.skillList = {{.id = 11030101, .type = SkillTips::active}}, .attack = 700})->adjustTips(*btnSkill);
class SkillTips : public basePanel {
public:
	enum Type { active = 1, passive };
	struct Skill {
		int id = 0, type = active;
	};
	struct Args {
		std::vector<Skill> skillList = {};
		int64_t attack = 0; // of who has them: what their blows come to
	};
	explicit SkillTips(Node &layout);
	void onInit(const Args &args);
	void adjustTips(Node &anchor);

private:
	Ref<Node> nodeTips = child("nodeTips");
};

} // namespace game
