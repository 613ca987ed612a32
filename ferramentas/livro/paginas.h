// The bestiary is a book lying open on the screen: leather cover, parchment pages, a ribbon. These are its
// pictures, on the canvas of 302 x 207 art pixels that the window lays its texts on, and the sheets of the
// book as it opens and as a page is turned.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "motor/arquivos/imagem.h"

// Every picture of the book by the name it is asked for.
std::vector<std::pair<std::string, Imagem>> paginas_do_bestiario();
