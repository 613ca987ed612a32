// All controls at once, for whoever builds a screen.
#pragma once

#include "motor/palco/controles/arranjos.h"
#include "motor/palco/controles/botao.h"
#include "motor/palco/controles/campo.h"
#include "motor/palco/controles/figura.h"
#include "motor/palco/controles/rolagem.h"
#include "motor/palco/controles/rotulo.h"
#include "motor/palco/controles/tema.h"
#include "motor/palco/controles/valores.h"
