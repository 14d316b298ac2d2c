#include "app/constdef/GlobalVal.h"
#include "app/game/battleView/skills/skillActionConfig.h"
#include "app/game/battleView/skills/skillEffectRecords.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "engine/files/Json.h"
#include "engine/media/VideoSprite.h"
#include "engine/widget/EditBox.h"

#include <set>

// What skills look like: every effect by its id, with the layouts and videos that it plays.
namespace game::developer {

namespace {

std::set<std::string> skillActionCfgKeys()
{
	std::set<std::string> keys;
	for (auto &[id, make] : skillActionConfig::scripts<SkillAction>())
		keys.insert(id);
	for (auto &[id, make] : skillActionConfig::scripts<SkillGroupAction>())
		keys.insert(id);
	for (const std::string &id : skillEffectRecords::ids())
		keys.insert(id);
	return keys;
}

// For casters of all elements. Of what a script plays nothing is known.
std::vector<std::string> getEfxFileNames(const std::string &efxResID)
{
	std::vector<std::string> names;
	for (int element = 1; element <= 5; element++)
		for (auto [key, block] : skillEffectRecords::of(efxResID, element).entries()) {
			std::string name = block["efxName"].toText();
			if (!name.empty() && block["efxIsVideo"].toBool())
				name = videoPath(name);
			if (key.text().ends_with("Param") && !name.empty() && std::ranges::find(names, name) == names.end())
				names.push_back(name);
		}
	return names;
}

std::vector<std::string> skillVideoNames()
{
	std::vector<std::string> names = videoNames();
	std::erase_if(names, [](const std::string &name) { return name.find("skill") == name.npos; });
	return names;
}

// What an editor of effect rows writes into a new field. Playing doesn't: there a field that is left out has a default of its
// own.
Value skillConfigsParamFieldDefaultValueMap()
{
	Value none = Value::table({{"x", 0}, {"y", 0}});
	return Value::table({{"efxName", "effect_skill_error"},
						 {"sfxName", "sfx_skill_error"},
						 {"eventName", "Wound"},
						 {"efxAboveUI", true},
						 {"efxUnderPreviously", true},
						 {"efxIsVideo", true},
						 {"vfxFrameEvents", Value::list({Value::table({{"frame", 1}, {"name", "Next"}})})},
						 {"vfxIsAdditive", true},
						 {"efxSize", none},
						 {"efxPosType", "SCREEN_AREA_CENTER"},
						 {"offset", Value::table({{"x", 0}, {"y", 0}, {"x1", 0}, {"y1", 0}})},
						 {"flipOffsetY", false},
						 {"nodeAniOffset", none},
						 {"nodeAniScale", Value::table({{"x", 1}, {"y", 1}})},
						 {"rotation", 0},
						 {"efxEndPosType", "SCREEN_AREA_CENTER"},
						 {"efxRotationType", "PointToTarget_Up"},
						 {"efxFlipXType", "FlipXEvenIndex"},
						 {"efxFlipYType", "FlipYTargetAttacker"},
						 {"efxScaleXType", "ScaleXToMatchDistanceTarget"},
						 {"efxScaleYType", "ScaleYToMatchDistanceTarget"},
						 {"influenceRotationByFore", true},
						 {"differentActionByCount", false},
						 {"delayTriggerEfxEvent", 0},
						 {"staggerTriggerInterval", 0},
						 {"staggerTriggerDelayAtFirst", false},
						 {"moveSpeed", 2000},
						 {"moveEase", "EaseSineIn"},
						 {"moveEaseParam", 1},
						 {"motionCfg", Value::table({})},
						 {"flashTime", 1.0 / 30},
						 {"flashFadeTime", 1.0 / 15},
						 {"playBlackFadeInTime", 0.167},
						 {"playBlackDuration", 1.5},
						 {"playBlackFadeOutTime", 0.167},
						 {"playBlackAlpha", 0.7},
						 {"playShakeTime", 0.18},
						 {"playShakeDiffMax", 24},
						 {"playShakeInterval", 0.01}});
}

// The field takes a part of an id. With a whole one the next skills in battles look like that, so that one sees it on any hero.
class testSkillScripts : public TextPanel {
public:
	explicit testSkillScripts(Node &layout) : TextPanel(layout)
	{
		child<EditBox>("editBox")->addEditBoxEventListener([this](EditBox &, EditBoxEvent event) {
			if (event == EditBoxEvent::changed)
				showMatches();
		});
		on("btnSkill", [this] { preview("previewSkillActionEfxResID"); });
		on("btnGroup", [this] { preview("previewSkillGroupActionEfxResID"); });
		on("btnVideos", [this] {
			std::string text;
			for (const std::string &name : skillVideoNames())
				text += name + "\n";
			showText(text);
		});
		on("btnFields", [this] {
			std::string text;
			for (auto [field, value] : skillConfigsParamFieldDefaultValueMap().entries())
				text += "\"" + field.toText() + "\": " + Json::encode(value) + ",\n";
			showText(text);
		});
		showMatches();
	}

private:
	std::string typed() const { return child<EditBox>("editBox")->getString(); }

	void showMatches()
	{
		constexpr int most = 60; // a longer text is slow to lay out
		std::string text;
		int count = 0;
		for (const std::string &id : skillActionCfgKeys())
			if (id.find(typed()) != id.npos && ++count <= most) {
				text += id + "\n";
				for (const std::string &name : getEfxFileNames(id))
					text += "    " + name + "\n";
			}
		showText(std::to_string(count) + "\n" + text);
	}

	// An unknown id, or none, gives the skills their own looks back.
	void preview(const char *flag)
	{
		bool isKnown = skillActionCfgKeys().contains(typed());
		gGlobalVal->gCheatFlag.set(flag, isKnown ? Value(typed()) : Value());
		showText(isKnown ? std::string(flag) + " = " + typed() : std::string(flag) + " = nil");
	}
};
const Screen<testSkillScripts> testSkillScriptsScreen{"testSkillScripts"};

} // namespace

} // namespace game::developer
