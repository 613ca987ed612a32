// Passeio lets somebody of a room walk about: a pet round its place, or the cook who lives in her cauldron
// and steps out of it now and then. Each player's game lets them go its own ways.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "cliente/jogo/interiores/sala.h"
#include "motor/palco/sprite.h"
#include "motor/tempo/tarefa.h"

class Ator;

class Passeio : public No {
  public:
    Passeio(Sala& sala, Ator& bicho, Valor jeito);  // {raio, vel, paradaMin, paradaMax}
    Passeio(Sala& sala, Valor moradora);            // {cid, caldeirao, saida, pontos, …}

    // From tile to tile, the shortest way; without the first, and nothing when there is none.
    struct Casa {
        int i = 0, j = 0;
        auto operator<=>(const Casa&) const = default;
    };
    using Livre = std::function<bool(Casa)>;
    static std::optional<std::vector<Casa>> caminho(Casa de, Casa ate, const Livre& livre);

    // The pictures of a sheet {image, fw, fh, frames, fps}, as the animation "anda".
    static std::shared_ptr<const Quadros> folha(const Valor& f);

    void ao_entrar() override;

  private:
    Tarefa<void> passear(Ref<Ator> bicho);
    Tarefa<void> sair_do_caldeirao();
    Tarefa<void> andar(Ref<Ator> quem, Vec2 para, double px_por_s, double menos_s);
    bool chao(Casa c) const;
    bool livre(Casa c) const;

    Sala& sala_;
    Ref<Ator> bicho_;
    Valor jeito_;
};
