// What an hour of each trade brings at a level, sold to shops: for whoever sets prices, loot, rewards or recipes.
#pragma once

// True: at each level the best pays no more than three times what the worst does, and quests no more than three times
// the experience of hunting. Beside that stand trades that want a ship or a cart. And from level 17 on no level has
// more than an hour and a half of plain hunting, nor less than a quarter of its experience from stories.
bool listar_ganhos();
