// A hero at a counter, and what she asks for there. The people in it serve from anywhere.
#pragma once

#include "comum/dados.h"
#include "motor/valores/json.h"
#include "servidor/contas/personagens.h"
#include "testes/casa/elenco.h"

class NoBalcao : public Elenco {
  protected:
    // Once the tables are there. `ficha` is laid over her record.
    void chegar(const char* ficha) {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        cx = conexao(lia);
        const Valor s = dados().obter("servidor").clonar();
        s["seguranca"].por("npcPerto", dic({{"ativo", false}}));
        dados().trocar("servidor", s);
        cx->ch.fundir(json_ou_nulo(ficha));
    }
    void bolsa(const char* json) { cx->ch.por("inventory", json_ou_nulo(json)); }
    double tem(std::string_view id) {
        double n = 0;
        for (const Valor& l : cx->ch["inventory"].elementos())
            if (l["id"].vista() == id) n += l["qty"].real(1);
        return n;
    }
    Valor pedir(const char* tipo, const char* loja, const std::string& json) {
        const Valor m = json_ou_nulo(json);
        m.por("loja", loja);
        return lia.pedir(tipo, m);
    }

    Heroi lia;
    Conexao::Ref cx;
};
