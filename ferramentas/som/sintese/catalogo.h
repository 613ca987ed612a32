// The table `audio` of the game package: which file a sound id plays, and which music belongs to which place.
#pragma once

#include <string>

#include "ferramentas/som/sintese/estudio.h"
#include "motor/valores/valor.h"

// What a person decides stands in catalogo.json in the workshop's folder; sounds and tracks come from the
// studio, the regions and towns from the plan of the world. Throws std::runtime_error when a name leads
// nowhere.
Valor tabela_audio(const Estudio& estudio, const std::string& pasta, const std::string& plano);
