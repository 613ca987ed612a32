// A port of this machine that nobody listens on now; 0 when there is none.
#pragma once

int porta_livre();
