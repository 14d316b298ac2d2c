#pragma once

// Exercises: battles in which a finger leads through the first moves. They are rows of the table novice_train, and can be begun
// again at any time.
namespace game::NoviceTrainConfig {

void startNoviceTrainGuide(int id);       // nothing for an unknown one, or while another battle runs
void startActivityGuide(int64_t guideID); // that of a stage's first battle; once

} // namespace game::NoviceTrainConfig
