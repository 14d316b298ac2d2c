/*
 * Keeps the attribute values of the latest attributeSync and announces, type by type, which of
 * them that sync has changed.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AttributeCtrl.h"

namespace game {

const Controller<AttributeCtrl> attributeCtrlEntry{"AttributeCtrl", Stage::EARLY};

int64_t AttributeCtrl::getValue(int type) const
{
	auto found = values_.find(type);
	return found == values_.end() ? 0 : found->second;
}

void AttributeCtrl::onMessageRegister()
{
	push("attributeSync", [this](const Value &content) {
		std::map<int, int64_t> former = std::exchange(values_, {});
		for (const Value &one : content["attributes"].items())
			values_[one["type"].toInt()] = one["value"].toWhole();
		// Newly listed types get a former value of 0, so the loop below notices additions, changes
		// and removals alike.
		for (auto &[type, value] : values_)
			former.try_emplace(type, 0);
		for (auto &[type, value] : former)
			if (value != getValue(type))
				send("MESSAGE_ATTRIBUTE_SYSTEM_ATTRIBUTE_CHANGED", {{"attrType", type}});
	});
}

} // namespace game
