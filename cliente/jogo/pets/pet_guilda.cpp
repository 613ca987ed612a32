/*
 * Summons the guild companion, keeps the hero's record of it in step with the server, and ends it.
 * A summons and the entry into the game both lead to nascer, which builds the body from
 * character["petGuilda"]. That record, not the body, decides whether the companion lives: notices
 * from the server change its hp, and ao_quadro reads it while a body is there, sending that body
 * off once the record is no longer alive.
 */
#include "cliente/jogo/pets/pet_guilda.h"

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/pets/mascote.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/pets/pet_da_guilda.h"
#include "comum/regras/pets/regras_do_pet.h"

namespace {

constexpr double DEPOIS_DE_ENTRAR_S = 1.2;

// He no longer has what an older one gave him.
void trocar_bonus(const Valor& ch, const Valor& buff) {
    // morreu passes {} here, which becomes an empty list: the old bonus has nothing to take its
    // place.
    RegrasCombate::trocar_buffs(
        ch, [](const Valor& b) { return JS::v(b["petGuilda"]); }, buff.eh_dic() ? lista({buff}) : lista());
}

}  // namespace

const Ator* PetGuilda::ator() const { return mascote_ ? mascote_->ator() : nullptr; }

void PetGuilda::ao_entrar() {
    rede().aviso("pet:vida").ligar(vida(), [this](const Valor& m) { ferido(m); });
    rede().aviso("pet:morreu").ligar(vida(), [this](const Valor&) { morreu(); });
    depois(DEPOIS_DE_ENTRAR_S, [this] { nascer(); });  // one that was out when he left
}

void PetGuilda::usar(std::string item) { iniciar(invocar(std::move(item))); }

Tarefa<void> PetGuilda::invocar(std::string item) {
    const Valor dados = dic({{"item", item}});
    constexpr ComoPedir COMO{.dono = true, .antes = "Pet"};
    const Valor r = co_await jogo_.net->pedir("pet:invocar", dados, COMO);
    // A refusal ends it before the inventory, the record or the bonus has been touched.
    if (r["erro"].eh_texto()) co_return;
    // Its price was taken without a word of its own.
    jogo_.net->espelhar(r["versao"],
                        [item](const Valor& ch) { return RegrasItens::tirar(ch["inventory"], item, 1); });
    const Valor& ch = estado().character;
    // Must be written before nascer runs, for it reads the companion back from the character.
    ch.por("petGuilda", r["pet"]);
    trocar_bonus(ch, r["buff"]);
    jogo_.net->mudou.emitir();
    const Valor p = PetDaGuilda::especie(r["pet"]["id"]);
    jogo_.dizer(
        frase("%s está com você por %s min: %s.", p["nome"], Valor(RegrasDoPet::agora().minutos), p["desc"]));
    som().efeito("level_up");
    nascer();
}

void PetGuilda::nascer() {
    const PetDaGuilda pet = PetDaGuilda::de(estado().character);
    const Valor p = pet.especie();
    if (!pet.vivo() || p.nulo() || !jogo_.jogador || !Ator::existe(p["char"].vista())) return;
    // A body that is already leaving does not count. One of the same species stays as it is; one
    // of another goes at once, with 0 ms to fade.
    if (mascote_ && !mascote_->indo) {
        if (mascote_->especie["id"] == p["id"]) return;
        mascote_->sumir(0);
    }
    mascote_ = criar<MascoteDaGuilda>(jogo_, p, pet.ate);
}

void PetGuilda::ferido(const Valor& m) {
    const Valor pet = estado().character["petGuilda"];
    if (!pet.eh_dic()) return;
    pet.por("hp", m["hp"]);
    if (!m["max"].nulo()) pet.por("max", m["max"]);
    if (mascote_) mascote_->ferir(m["dano"].real());
}

void PetGuilda::morreu() {
    if (const Valor pet = estado().character["petGuilda"]; pet.eh_dic()) pet.por("hp", 0);
    trocar_bonus(estado().character, {});
    jogo_.net->mudou.emitir();
    // Bonus and hp are settled above even without a body; only the farewell needs one that is not
    // already leaving.
    if (!mascote_ || mascote_->indo) return;
    jogo_.dizer(frase("%s morreu.", mascote_->especie["nome"]));
    mascote_->morrer();
}

void PetGuilda::foi_embora() {
    jogo_.dizer(frase("%s foi embora (acabaram os %s min). Para ter de novo, compre na Loja da Guilda.",
                      mascote_->especie["nome"], Valor(RegrasDoPet::agora().minutos)));
    mascote_->sumir();
}

void PetGuilda::ao_quadro(double) {
    if (!mascote_ || mascote_->indo) return;
    const PetDaGuilda pet = PetDaGuilda::de(estado().character);
    // Two ends look alike in vivo(), so the clock tells them apart: with `ate` reached its time
    // was up, otherwise it counts as killed.
    if (!pet.vivo()) pet.ate <= JS::agora() ? foi_embora() : morreu();
}
