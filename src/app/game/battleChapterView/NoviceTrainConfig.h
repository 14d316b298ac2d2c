#pragma once

// Exercises: battles in which a finger leads through the first moves. They are rows of the table novice_train, and can be begun
// again at any time.
namespace game::NoviceTrainConfig {

void startNoviceTrainGuide(int id); // nothing for an unknown one, or while another battle runs

} // namespace game::NoviceTrainConfig
