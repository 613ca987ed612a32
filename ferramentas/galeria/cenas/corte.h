// Corte is players for a jury, so that a trial needs no ten people at ten machines. They wait in the queue, come when
// they are called, sit down and vote; whoever of them is drawn as judge takes every bribe.
//
//   corte 9                        # nine of them, who vote guilty
//   corte 4 inocente
//   acusado                        # one of them falls, marked, and will offer his judge what he has
//   juiz ultimo                    # whoever says yes last will be judge; `primeiro`, or nothing: luck again
//
// `acusado` and `juiz` need a test server.
#pragma once

#include <string>

#include "motor/palco/robo.h"

struct Corte {
    static Roteiro::Verbos verbos(const std::string& servidor);
    static void dispensar();  // all of them leave their lines
};
