// FazendasCliente: what lies at hand on the land, of crops and animals.
#include "cliente/jogo/fazendas/animais_cliente.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/jogo.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

std::optional<FazendasCliente::Acao> FazendasCliente::acao() const {
    if (auto a = animais_->acao()) return a;
    return lavoura_->acao();
}

void FazendasCliente::fazer(const Acao& a) {
    if (a.tipo == "coletar" || a.tipo == "alimentar") return animais_->fazer(a);
    lavoura_->fazer(a);
}

bool FazendasCliente::tocar(Vec2 mundo, Vec2 tela) {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo) return false;
    return lavoura_->tocar_fruto(mundo) || animais_->tocar_fruto(mundo) ||
           lavoura_->tocar_ponto(mundo, tela) || animais_->tocar(mundo, tela) ||
           lavoura_->tocar_planta(mundo);
}

void FazendasCliente::semear(std::string item) { lavoura_->semear(std::move(item)); }
void FazendasCliente::soltar_animal(std::string item) { animais_->soltar(std::move(item)); }
void FazendasCliente::alimentar_perto(std::string /*item*/) { animais_->alimentar_perto(); }
void FazendasCliente::encher_balde() { lavoura_->encher_balde(); }

// An animal of his where one is asked for, else the middle of his first farm.
std::optional<MarcaDeMapa> FazendasCliente::onde(std::string_view acao) const {
    for (const Valor& h : todas()) {
        if (!minha(h)) continue;
        Vec2 tile = ret_de(h).meio();
        if (acao == "animal" || acao == "abater" || acao == "ter")
            if (const auto bicho = animais_->primeiro(h["id"].texto())) tile = *bicho / TILE;
        if (acao == "cercado")  // is made in the farm's window, which opens there
            if (const auto pe = espantalho_pos(h)) tile = *pe / TILE;
        return MarcaDeMapa{.tile = tile, .nome = "Sua fazenda"};
    }
    return {};
}
