// The tables of the server's database, as a list of steps. A server runs those that its file has not seen
// yet. A released step is never changed: what comes later is a new one at the end.
//
// The earlier server counted its own steps in the same files, to some thirty. What is new has a number from
// `SO_NOSSAS` on.
#pragma once

#include <span>

struct Migracao {
    int numero;
    const char* sql;
};
std::span<const Migracao> migracoes();

constexpr int SO_NOSSAS = 1001;
// These an inherited file lacks, though it has their numbers: the last column that they add tells.
constexpr int FALTAM_DE = 6, FALTAM_ATE = 9;
