// The tables of the server's database, as a list of steps. A server runs those that its file has not seen
// yet. A released step is never changed: what comes later is a new one at the end.
#pragma once

#include <span>

std::span<const char* const> migracoes();
