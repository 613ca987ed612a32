// How loud a sound is to an ear, in LUFS (ITU-R BS.1770), and how high it peaks.
#pragma once

#include "ferramentas/som/sintese/som.h"

double volume(const Estereo& som);             // of a whole piece; its silences do not count
double volume_do_momento(const Estereo& som);  // of the loudest 0.4 s: right for short sounds
// Around every tenth of a second, over three seconds.
std::vector<double> volume_ao_longo(const Estereo& som);
double pico(const Estereo& som);  // largest value of either ear
