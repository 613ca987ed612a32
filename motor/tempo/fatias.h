// A loop that thousands wait for runs its timers in slices: those that would make a frame long come first in the next
// one, which begins at once. Each still runs in one piece, and none overtakes another.
#pragma once

void fatiar_temporizadores(bool sim = true);  // of this thread's loops
