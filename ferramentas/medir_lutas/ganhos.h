// What an hour of each trade brings at a level, sold to shops: for whoever sets prices, loot or recipes.
#pragma once

// True: at each level the best pays no more than three times what the worst does. Quests stand beside that: they come
// once.
bool listar_ganhos();
