// Pictures of the game that several cards show.
#pragma once

#include <memory>
#include <string>

#include "motor/palco/sprite.h"

// The animations of a figure's sheets, as "walk:down".
std::shared_ptr<const Quadros> figura_do_jogo(const std::string& id);
// One frame of it, facing the player, without the empty room around it.
Textura retrato(const std::string& id);
