// What build/robo can play by itself, beside the gallery.
#pragma once

class Argumentos;
class No;

void cena_hud(No& raiz);
void cena_jogo(No& raiz, const Argumentos& argumentos);
