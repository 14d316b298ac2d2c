#pragma once

// Battles in which a newcomer is led through his first moves, to be tried at any time: rows of the table novice_train.
namespace game::developer::NoviceTrainConfig {

void startNoviceTrainGuide(int id); // nothing for an unknown one, or while another battle runs

} // namespace game::developer::NoviceTrainConfig
