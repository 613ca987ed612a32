// The bestiary is a window like others (win_bestiario), whose pages turn in large pictures.
#pragma once

// Reads them: done while the world is being built, it lets the book open within a frame.
void ler_livro_bestiario();
