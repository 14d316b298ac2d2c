#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/VisitCtrl.h"
#include "engine/widget/ScrollView.h"

// What visits have brought, as cells in a row.
namespace game::visits {

// The things; those of which a miracle has made more are marked, and say so when they are tapped.
void showResources(Node &row, const VisitReward &reward, const Ref<ScrollView> &scroll = {}, double scale = 1);
// What has grown with partners: a head over a bar that goes from the old value to the new one.
void showPartners(Node &row, const VisitReward &reward, const Ref<ScrollView> &scroll, bool isAnimated);
void reveal(Node &row, double after = 0); // the cells of the row, one after another

} // namespace game::visits
