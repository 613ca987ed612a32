// What an hour of each trade brings at a level, sold to shops: for whoever sets prices, loot or recipes.
#pragma once

// True: at each level the best pays no more than three times what the worst does. Beside that stand trades that want a
// ship, a cart or buyers (food and potions, at the price for which shops sell them), and quests: they come once, and are
// the same part of the way at each level.
bool listar_ganhos();
