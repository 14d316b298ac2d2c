#pragma once

#include "engine/base/Value.h"

#include <string>
#include <vector>

namespace game {

// What strengthens the kingdom or its heroes (AttributeTypeEnum), by the tables "attribute" and "attribute_group".
namespace attributeRead {
Value getSpecificationCfg(int type);                       // {attrValueType, showValueType, descID}; nothing for an unknown one
Value getAttributeCfgByAttrID(int64_t attrID);             // {type}; a type is also its own id
std::vector<Value> getAttributeCfgsByGroupID(int groupID); // [{param, type}]
} // namespace attributeRead

// Attributes as players read them, "+15" and "Your heroes' attack: +15%".
namespace AttributeFormater {
struct Shown {
	std::string value;
	Value text; // deferred; "" for one without a description
	int type = 0;
	int64_t attrID = 0;
};
// Styles are those of the text's marked runs.
Shown formatAttr(double value, int type, const Value &styles = {});
std::vector<Shown> formatAttrByGroupID(int groupID, const Value &styles = {});
// [[attribute id, value]]; unknown ones are left out
std::vector<Shown> formatAttrByAttrList(const Value &list, const Value &styles = {});
} // namespace AttributeFormater

} // namespace game
