// The kits: who casts what, in which state, and what it does to the monster before him, to the one beside it,
// and to himself. A blow of a skill's own number counts 1; how often, how long and how much stands in the
// game's own table.
#include "cena.h"
#include "cliente/base/sorte.h"
#include "cliente/jogo/classes/kit.h"
#include "cliente/jogo/classes/mago/mago.h"
#include "cliente/jogo/classes/tank/tank.h"
#include "cliente/jogo/classes/ultimates.h"
#include "comum/medidas.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

// Casts skills in a game without a server and measures what they leave behind. Expected numbers
// come from the game's class table, while the fixture builds a small table around one record, with
// a blow of 1000, no crit and no defence, so that lost life converts straight into blows.
// comecar() puts tables and character in place and then starts the game; provar() runs lists of
// cases through it, and tests with a story of their own start a game and act step by step. Clock,
// luck, tables and character are global, so they are put back or set anew.
const Valor& tabela() {
    static const Valor lida = json_ou_nulo(ler_arquivo("dados/classes.json").value_or(""));
    return lida;
}
Valor registro(std::string_view perfil) {
    // Hands out a copy, because callers rewrite the record and the table above is read once for
    // all tests. An unknown profile yields an empty dictionary, which tests use on purpose with
    // "nada" to get a skill that has no effects of its own.
    for (const Valor& c : tabela()["classes"].elementos())
        for (const Valor& spec : c["specializations"].elementos())
            for (const Valor& sk : spec["skills"].elementos())
                if (sk["combatProfile"].vista() == perfil) return sk.clonar();
    return dic();
}
Valor da_classe(std::string_view spec) {
    // Unlike registro() this returns the entry of the shared table itself, so a caller that wants
    // to change a part of it has to clone that part first.
    for (const Valor& c : tabela()["classes"].elementos())
        for (const Valor& s : c["specializations"].elementos())
            if (s["id"].vista() == spec) return s;
    return dic();
}
Valor ultimate(std::string_view fx) {
    // Searches the third classes by effect name and returns a copy, since the caller gives it an
    // id and a blow of its own.
    for (const auto& [classe, c] : tabela()["terceira"]["classes"].itens())
        for (const Valor& u : c["ultimates"].elementos())
            if (u["fx"].vista() == fx) return u.clonar();
    return dic();
}
// "bkRasgo.bk.sangraN"
double n(std::string_view nome) {
    // Cuts at the first and the last dot: "bkRasgo.bk.sangraN" is profile bkRasgo, block bk, key
    // sangraN. The check for a number makes a mistyped name fail here instead of passing on as an
    // expected value.
    const size_t a = nome.find('.'), b = nome.rfind('.');
    const Valor numero = registro(nome.substr(0, a))[nome.substr(a + 1, b - a - 1)][nome.substr(b + 1)];
    EXPECT_TRUE(numero.eh_numero()) << nome;
    return numero.real();
}
// "elixirCura.regeneracaoAcelerada.inimigo"
double do_talento(std::string_view nome) {
    // Same cut as in n(), but the middle part names the type of a talent's effect, which is looked
    // up in the profile's list. A name that matches nothing fails the test and gives 0.
    const size_t a = nome.find('.'), b = nome.rfind('.');
    const Valor todos = registro(nome.substr(0, a))["pdfTalents"];
    for (const Valor& t : todos.elementos())
        if (t["efeito"]["tipo"].vista() == nome.substr(a + 1, b - a - 1))
            return t["efeito"][nome.substr(b + 1)].real();
    ADD_FAILURE() << nome;
    return 0;
}

// One cast and what it should leave. Damage and life are checked in every case, so leaving alvo,
// vizinho or vida at 0 claims that nothing was lost or gained; states and buffs are checked only
// if listed. Designated initializers must follow the order of the fields.
struct Caso {
    const char* perfil;
    // Laid over the record after the fixture's own values, so a case can take back even the blow
    // of 1000 or the list of talents.
    const char* skill = "{}";      // what its record says otherwise here
    const char* ficha = "{}";      // … and the hero's
    // Measured in blows of GOLPE at stage 1, so 0.5 is half a blow and 5 may be five ticks of full
    // strength.
    double alvo = 0, vizinho = 0;  // blows
    // The highest count seen in any frame, not the one at the end, so a state that wears off
    // during the run still counts.
    std::vector<std::pair<Estado, double>> estados{};
    // Read after the last frame. A 0 therefore says that the buff has been spent or has run out.
    std::vector<std::pair<const char*, double>> buffs{};  // his own, with their stacks
    // Negative where the skill costs life: -10 would be 1000 points of 10000.
    double vida = 0;                                      // gained, in hundredths of all
    // Kept short where a later tick would spoil the count of blows, and long where all waves have
    // to land.
    double segundos = 2;
    const char* classe = "{}";            // … what its class says
    // Three at most, for there are three slots to choose them in.
    std::vector<const char*> talentos{};  // that he has chosen, as its record has them
    bool geral = false;                   // no kit knows it: he casts it from his bar
};

struct Kits : CenaDeTeste {
    // A blow is a tenth of full life, so a heal of 1000 shows as 10 in vida.
    static constexpr double GOLPE = 1000, VIDA = 10000;
    // Ties the game's clock to the simulated time of the stage, so that cooldowns and buffs
    // advance with the frames and not with the machine's speed. The former clock is kept to be put
    // back.
    double (*relogio_)() = std::exchange(JS::relogio, [] { return 1.7e12 + static_cast<double>(us) / 1000; });
    Jogo* jogo = nullptr;

    ~Kits() override {
        // The clock is shared with every other test in the program.
        JS::relogio = relogio_;
        acabar();
    }
    void acabar() {
        // Harmless without a game, since comecar() calls it before the first one as well. Clearing
        // the pointer keeps the destructor from releasing the same game twice.
        if (jogo) jogo->liberar(), palco.quadro(QUADRO);
        jogo = nullptr;
    }
    // Ends the game before, if any, and builds a new one. Both tables and the character must be
    // complete before Jogo is created at the end, as it starts from them.
    void comecar(const char* classe, const Caso& c) {
        acabar();
        const Valor sk = registro(c.perfil);
        // With coefficient 0 the blow does not depend on the hero's attack or magic. The talents
        // are emptied here and those chosen are added back below.
        sk.fundir(dic({{"id", "SK"},
                       {"name", "Golpe"},
                       {"combatProfile", c.perfil},
                       {"unlockLevel", 1},
                       {"base60", GOLPE},
                       {"coefficient", 0},
                       {"pdfTalents", lista({})}}));
        const Valor escolhas = dic();
        const Valor todos = registro(c.perfil)["pdfTalents"];
        // Goes through the record's talents in table order and renumbers those wanted. The first
        // found becomes tier 1 and is chosen as "T10" in verde, the second tier 2 and "T20" in
        // roxo, the third "T30" in vermelha; at() throws on a fourth.
        for (const Valor& t : todos.elementos()) {
            if (std::ranges::find(c.talentos, t["efeito"]["tipo"].vista()) == c.talentos.end()) continue;
            const size_t qual = escolhas.tamanho();
            t.por("tier", static_cast<double>(qual + 1));
            sk["pdfTalents"].juntar(t);
            escolhas.por(std::array{"verde", "roxo", "vermelha"}.at(qual),
                         "T" + std::to_string(qual + 1) + "0");
        }
        // A misspelt talent would otherwise leave the case running without it.
        EXPECT_EQ(escolhas.tamanho(), c.talentos.size());
        // Dictionaries are merged key by key, so {"circulo": {"curaCoef": 0}} leaves the rest of
        // that block alone. Anything else, lists included, replaces what was there.
        for (const auto& [chave, v] : json_ou_nulo(c.skill).itens())
            if (v.eh_dic() && sk[chave].eh_dic())
                sk[chave].fundir(v);
            else
                sk.por(chave, v);
        // Equal values at both ends make the level irrelevant, and zero defence lets blows through
        // whole.
        const Valor spec = json_ou_nulo(
            R"({"attributes": {"hp1": 10000, "hp60": 10000, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50,
                "mag1": 50, "mag60": 50, "def1": 0, "def60": 0, "mdef1": 0, "mdef60": 0}})");
        spec.por("id", classe), spec.por("skills", lista({sk}));
        // Blocks of class rules that the kits need come from the real table. They are cloned
        // because the case's own wishes are merged into the specialization next.
        for (const char* bloco :
             {"berserker", "bruxo", "druida", "vibora", "toxina", "sobrevivente", "armadilhas", "tocaia"})
            if (const Valor seu = da_classe(classe)[bloco]; !seu.nulo()) spec.por(bloco, seu.clonar());
        spec.fundir(json_ou_nulo(c.classe));
        dados().trocar(
            "classes",
            dic({{"classes", lista({dic({{"id", classe}, {"specializations", lista({spec})}})})}}));
        // A crit ceiling of 0 rules out lucky blows, which would upset the counts. The buffs are
        // listed with the stack limits that the cases rely on.
        dados().trocar("game", json_ou_nulo(R"({"combat": {"critCap": 0}, "buffsTalento": {
            "colera": {"maxAcumulos": 10}, "seiva": {"maxAcumulos": 5}, "forca": {"maxAcumulos": 5}, "seloApoio": {"maxAcumulos": 6},
            "regeneracao": {}, "tocaia": {}, "elixirVida": {"stat": "maxHp", "valor": 0.2}, "saturacao": {}, "defesa": {}, "sangueNegro": {},
            "esquivaCobra": {}, "pressa": {}, "poderAntigo": {}, "seloForca": {"maxAcumulos": 6}, "agilidade": {},
            "veneno": {"dot": true}, "imuneDot": {}, "enraizado": {}, "desaceleracao": {}}})"));
        // He starts at half his life, so that both healing and sacrifice can show. A full bar of
        // life would hide a heal.
        const Valor ch = dic({{"classId", classe},
                              {"specId", classe},
                              {"level", 1},
                              {"hp", VIDA / 2},
                              {"mana", 100},
                              {"buffs", lista({})},
                              {"barSets", lista({lista({"SK"})})},
                              {"talents", dic({{"SK", escolhas}})}});
        ch.fundir(json_ou_nulo(c.ficha));
        // The cases write buffs as fixed text, which cannot know the present time; they are given
        // a minute from now.
        for (const Valor& b : ch["buffs"].elementos()) b.por("until", JS::agora() + 60000);
        estado().character = ch;
        jogo = &palco.raiz().criar<Jogo>();
        jogo->iniciar("CHR", {500, 500});
        Cena casa = jogo->cena();  // indoors there is no water to fall into
        casa.tipo = Cena::Tipo::Predio;
        jogo->trocar_cena(casa);
        quadros(2);
    }
    // With that passive on his bar, as the game has it, or without.
    void comecar_com(const char* spec, const char* perfil, std::string_view tipo, bool posta = true) {
        // A copy, since every passive is unlocked for level 1. With posta false the table is the
        // same and only the bar is empty, which makes that run a fair control.
        const Valor todas = da_classe(spec)["passives"].clonar();
        std::string id;
        for (const Valor& p : todas.elementos()) {
            p.por("unlockLevel", 1);
            if (p["efeito"]["tipo"].vista() == tipo) id = p["id"].texto();
        }
        EXPECT_FALSE(id.empty()) << tipo;
        // Caso holds bare pointers, so these strings need names that live until comecar() has
        // returned.
        const std::string classe = escrever_json(dic({{"passives", todas}})),
                          ficha = escrever_json(dic({{"passBar", posta ? lista({id}) : lista()}}));
        comecar(spec, {.perfil = perfil, .ficha = ficha.c_str(), .classe = classe.c_str()});
    }
    void comecar_com_ultimate(std::string_view fx) {
        // The profile "nada" has no record, so nothing but the ultimate can strike.
        comecar("mago", {.perfil = "nada"});
        // The class table is already in use by the started game. It is copied, extended and
        // swapped in as a whole, and the character is then told which ultimate he has.
        const Valor classes = dados().obter("classes").clonar();
        const Valor u = ultimate(fx);
        u.fundir(dic({{"id", "U"}, {"base60", GOLPE}, {"coefficient", 0}}));
        classes.por("terceira", dic({{"classes", dic({{"mago", dic({{"ultimates", lista({u})}})}})}}));
        dados().trocar("classes", classes);
        estado().character.por("terceira", dic({{"on", true}, {"ult", "U"}}));
    }
    void usar(const Alvo& m) {
        jogo->monstros->selecionado = m;
        const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
        const Uso u = jogo->habilidades->uso(sk, Mira{.onde = m->pos, .raio = 2 * METRO});
        // any_of stops at the first kit that accepts the cast, so no second kit gets to act on it.
        EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    }
    Alvo monstro(Vec2 longe) {
        // A million points of life and no defence: it survives every case, and 1e6 minus what is
        // left is the damage dealt. The offset counts from the hero's centre, not from his
        // position.
        const Alvo m =
            jogo->monstros->criar(dic({{"name", "Alvo"}, {"level", 1}, {"hp", 1e6}, {"def", 0}, {"mdef", 0}}),
                                  jogo->jogador->centro() + longe);
        m->st = 'c';
        return m;
    }
    void provar(const char* classe, const std::vector<Caso>& casos) {
        // Every case gets a game of its own, so cooldowns, stacks and wounds do not carry over.
        for (const Caso& c : casos) {
            SCOPED_TRACE(std::string(c.perfil) + " " + (c.talentos.empty() ? "" : c.talentos[0]));
            comecar(classe, c);
            // The neighbour stands some 11 pixels from the target, near enough for skills that
            // strike an area and spared by those that strike one.
            const Alvo m = monstro({45, 0}), ao_lado = monstro({50, 10});
            jogo->monstros->selecionado = m;
            const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
            const Uso u = jogo->habilidades->uso(sk, Mira{.onde = m->pos, .raio = 2 * METRO});
            // This line casts the skill as well as checking it. For a geral case no kit may
            // accept, and the skill is then used from place 0 of the bar.
            EXPECT_EQ(std::ranges::none_of(jogo->kits, [&](Kit* k) { return k->usar(u); }), c.geral);
            if (c.geral) jogo->habilidades->usar(0);
            std::map<Estado, double> mais;
            // Thirty frames to the simulated second, with the states looked at after each one.
            for (int i = 0; i < c.segundos * 30; ++i) {
                quadros(1, 1 / 30.0);
                for (const auto& [e, n] : c.estados) mais[e] = std::max(mais[e], m->estados[e]);
            }
            // What a plain blow takes off at stage 1, so the multiplier of that stage cancels out
            // of the count.
            const double um = GOLPE * HabilidadesCliente::stage_mult(1);
            // Six in a hundred plus 0.02 of a blow: one blow may measure 0.92 to 1.08, while where
            // none is expected the loss may be at most 0.02.
            EXPECT_NEAR((1e6 - m->hp) / um, c.alvo, 0.06 * c.alvo + 0.02);
            EXPECT_NEAR((1e6 - ao_lado->hp) / um, c.vizinho, 0.06 * c.vizinho + 0.02);
            for (const auto& [e, n] : c.estados) EXPECT_EQ(mais[e], n) << regra(e).nome;
            for (const auto& [id, n] : c.buffs) EXPECT_EQ(jogo->buffs->n(id), n) << id;
            EXPECT_NEAR((estado().character["hp"].real() - VIDA / 2) / VIDA * 100, c.vida, 0.5);
        }
    }
};

}  // namespace

TEST_F(Kits, Berserker) {
    // Damage over time lowers the same life that is counted in blows. The bleeding case therefore
    // ends after half a second, with room for its one blow alone.
    provar("berserker", {{.perfil = "bkFendente", .alvo = 1},
                         {.perfil = "bkTalho", .alvo = n("bkTalho.bk.golpes")},
                         {.perfil = "bkSalto", .alvo = 1, .vizinho = 1},
                         {.perfil = "bkRasgo",
                          .alvo = 1,
                          .estados = {{Estado::Sangramento, n("bkRasgo.bk.sangraN")}},
                          .segundos = 0.5},
                         {.perfil = "bkArremesso",
                          .alvo = 1,
                          .vizinho = n("bkArremesso.bk.voltaFator"),
                          .estados = {{Estado::Atordoamento, 1}}}});
}

TEST_F(Kits, Bruxo) {
    const char* duas_almas = R"({"buffs": [{"talentBuff": "almaCativa", "stacks": 2}]})";
    // The harvest heals in step with its damage. Without souls it strikes with fracaFator and
    // heals that share of cura; with two souls it strikes both monsters in full, heals twice cura
    // and uses the souls up.
    const double fraca = n("bxColheita.bx.fracaFator"), cura = 100 * n("bxColheita.bx.curaPctVida");
    // The last case writes its talent out with a width of 1, so it is chosen through ficha by
    // hand: talentos would only find those of the game's own record.
    provar("bruxo",
           {{.perfil = "bxSeta",
             .alvo = 1,
             .estados = {{Estado::Agonia, n("bxSeta.bx.agoniaN")}},
             .segundos = 0.6},
            {.perfil = "bxMaldicao",
             .estados = {{Estado::Agonia, n("bxMaldicao.bx.agoniaN")}, {Estado::Mandinga, 1}},
             .segundos = 0.9},
            {.perfil = "bxTroca", .estados = {{Estado::Cegueira, 1}}},
            {.perfil = "bxColheita", .alvo = fraca, .vida = fraca * cura},
            {.perfil = "bxColheita",
             .ficha = duas_almas,
             .alvo = 1,
             .vizinho = 1,
             .buffs = {{"almaCativa", 0}},
             .vida = 2 * cura},
            {.perfil = "bxPacto",
             .buffs = {{"almaCativa", n("bxPacto.bx.almas")}, {"forca", n("bxPacto.bx.forcaN")}},
             .vida = -100 * n("bxPacto.bx.vidaFrac")},
            {.perfil = "bxGrilhoes", .alvo = 1, .vizinho = 1, .estados = {{Estado::Enraizado, 1}}},
            {.perfil = "bxMarca", .alvo = 1, .vizinho = 1, .segundos = 8.5},
            {.perfil = "bxColheita",  // on its way the soul strikes who stands there
             .skill = R"({"pdfTalents": [{"tier": 1, "efeito": {"tipo": "bxCaminho", "larguraM": 1}}]})",
             .ficha = R"({"talents": {"SK": {"verde": "T10"}}})",
             .alvo = fraca,
             .vizinho = fraca / 2,
             .vida = fraca * cura}});
}

// One skill's talent works through another skill: the eclipse marks who is strongest, the imp pays for the pact.
TEST_F(Kits, OBruxoJuntaAsSuasHabilidades) {
    // Starts with one skill and adds the other to the live list, which works because Valor shares
    // its contents. The talent goes on the second skill for bxLaco and on the first otherwise, and
    // the choice is filed under the id of that skill. The two frames let the game see the new
    // record.
    const auto preparar = [&](const char* perfil, const char* outra, const char* talento) {
        comecar("bruxo", {.perfil = perfil, .skill = R"({"castMs": 100})"});
        const Valor skills = RegrasHab::spec(estado().character)["skills"], dela = registro(outra);
        dela.fundir(dic({{"id", "OUTRA"}, {"unlockLevel", 1}, {"pdfTalents", lista()}}));
        skills.juntar(dela);
        const Valor com = skills[talento == std::string_view("bxLaco") ? 1 : 0];
        com.por("pdfTalents", lista({dic({{"tier", 1}, {"efeito", dic({{"tipo", talento}})}})}));
        estado().character.por("talents", dic({{com["id"].texto(), dic({{"verde", "T10"}})}}));
        quadros(2);
    };
    // Takes the skill by its place in the list and aims at a point, where the fixture's own usar()
    // takes the first skill and a monster.
    const auto usar = [&](int64_t i, Vec2 onde) {
        const Uso u = jogo->habilidades->uso(RegrasHab::spec(estado().character)["skills"][i],
                                             Mira{.onde = onde, .raio = 2 * METRO});
        EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    };
    preparar("bxEclipse", "bxMarca", "bxCeleste");
    const Alvo fraco = monstro({45, 0}), forte = monstro({50, 10});
    // The cast is aimed at the weaker one, so a mark on the other shows that life left decides and
    // not the aim.
    fraco->hp = 5e5;
    usar(0, fraco->pos);
    segundos(1.5);
    EXPECT_EQ(forte->estados[Estado::MarcaRuina], 1);
    EXPECT_EQ(fraco->estados[Estado::MarcaRuina], 0);

    preparar("bxPacto", "bxServo", "bxLaco");
    const auto hp = [] { return estado().character["hp"].real(); };
    usar(0, {});
    segundos(0.2);
    // The first pact is paid from his own life. Only then is the reference taken, the second skill
    // used, and the pact repeated, which must now leave his life untouched.
    EXPECT_LT(hp(), VIDA / 2);
    const double antes = hp();
    usar(1, {});
    segundos(1);
    usar(0, {});
    segundos(0.2);
    EXPECT_EQ(hp(), antes);
}

TEST_F(Kits, Alquimista) {
    constexpr double ANTES_DE_ARDER = 1;  // a burn hurts a second later
    const char* selo = R"({"buffs": [{"talentBuff": "seloApoio", "stacks": 2}]})";
    // Heals are set to 1000 with no coefficient, hence vida = 10. Where he holds two seals one is
    // spent and one remains, and the sacrifice is then read from sacrificioSelo instead of
    // sacrificio.
    provar("healer",
           {{.perfil = "transformacaoDirecional",
             .skill = R"({"transformacao": {"curaBase60": 1000, "curaCoef": 0}})",
             .ficha = selo,
             .alvo = 1,
             .buffs = {{"seloApoio", 1}, {"regeneracao", 1}},
             .vida = 10},
            {.perfil = "elixirCura",
             .skill = R"({"elixirCura": {"curaBase60": 1000, "curaCoef": 0}})",
             .buffs = {{"saturacao", 1}},
             .vida = 10},
            {.perfil = "transformacaoCura",
             .ficha = selo,
             .buffs = {{"seloApoio", 1}},
             .vida = -100 * n("transformacaoCura.transfCura.sacrificioSelo")},
            {.perfil = "transformacaoCura", .vida = -100 * n("transformacaoCura.transfCura.sacrificio")},
            {.perfil = "misturaAcida", .alvo = 5, .vizinho = 5, .segundos = 6},
            {.perfil = "misturaInstavel",
             .estados = {{Estado::Queimadura, n("misturaInstavel.misturaInst.queimaN")}},
             .buffs = {{"regeneracao", 1}},
             .segundos = ANTES_DE_ARDER},
            {.perfil = "frascoNitrogenio",
             .estados = {{Estado::QueimaduraFrio, n("frascoNitrogenio.frasco.frioAcumulos")}},
             .buffs = {{"defesa", 1}},
             .segundos = ANTES_DE_ARDER}});
    // The share of a blow that returns as life, in hundredths: a blow is 10 of them, multiplied by
    // the talent's factor.
    const double volta = 100 * GOLPE / VIDA * do_talento("elixirCura.regeneracaoAcelerada.inimigo");
    // Shortened casts and durations bring the end of an effect inside the two seconds. The elixir
    // lifts 5000 to 6000 and is over by then; the gain stays, as 6000 is below his ordinary 10000.
    provar("healer", {{.perfil = "transformacaoDirecional",
                       .alvo = 1,
                       .estados = {{Estado::Reducao, 1}},
                       .talentos = {"aplicarReducao"}},
                      {.perfil = "elixirCura",
                       .alvo = 1,
                       .estados = {{Estado::Saturacao, 1}},
                       .vida = volta,
                       .talentos = {"regeneracaoAcelerada", "quintoElemento"}},
                      {.perfil = "elixirCura",
                       .skill = R"({"elixirCura": {"curaBase60": 1000, "curaCoef": 0}})",
                       .ficha = R"({"buffs": [{"talentBuff": "veneno", "stacks": 2}]})",
                       .buffs = {{"veneno", 0}, {"imuneDot", 1}},
                       .vida = 10,
                       .talentos = {"desintoxicacao"}},
                      {.perfil = "barreiraProtetora",
                       .skill = R"({"castMs": 100, "barreiraProt": {"duracaoMs": 500}})",
                       .estados = {{Estado::Correntes, 1}},
                       .buffs = {{"regeneracao", 1}},
                       .talentos = {"escudoAntimagia", "ondaCura"}},
                      {.perfil = "misturaInstavel",
                       .estados = {{Estado::Desaceleracao, 1}},
                       .buffs = {{"pressa", 1}},
                       .segundos = ANTES_DE_ARDER,
                       .talentos = {"impactoDuplo"}},
                      {.perfil = "circuloTransmutacao",
                       .skill = R"({"circulo": {"curaBase60": 1000, "curaCoef": 0}})",
                       .alvo = 1,
                       .vizinho = 1,
                       .estados = {{Estado::Medo, 1}},
                       .vida = 10,
                       .talentos = {"medoAtingidos"}},
                      {.perfil = "elixirVida",
                       .skill = R"({"castMs": 100, "elixir": {"duracaoMs": 1500}})",
                       .buffs = {{"elixirVida", 0}, {"regeneracao", 1}},
                       .vida = 10,  // a fifth more of the half that he has
                       .talentos = {"regeneracaoExtra"}}});
}

TEST_F(Kits, Sobrevivente) {
    const char* tocaia = R"({"buffs": [{"talentBuff": "tocaia", "stacks": 1}]})";
    // From an ambush the heavy blow counts 1.5 and the ambush is used up. The trap case with a
    // limit of 0 and the mine that expires leave all numbers at 0 and so claim that nothing
    // happens. The hiding place heals for three seconds, hence 300 times the share per second.
    provar(
        "sobrevivente",
        {{.perfil = "svPesado", .alvo = 1},
         {.perfil = "svPesado", .ficha = tocaia, .alvo = 1.5, .buffs = {{"tocaia", 0}}},
         {.perfil = "svRolamento", .buffs = {{"tocaia", 1}}},
         {.perfil = "svDentes", .alvo = 1, .estados = {{Estado::Enraizado, 1}}},
         {.perfil = "svDentes", .classe = R"({"armadilhas": {"max": 0}})"},           // none may lie there
         {.perfil = "svMina", .skill = R"({"sv": {"armaMs": 300, "duraMs": 300}})"},  // out before it springs
         {.perfil = "svRede", .skill = R"({"base60": 0})", .estados = {{Estado::Enraizado, 1}}},
         {.perfil = "svSaraivada",
          .alvo = n("svSaraivada.sv.ondas"),
          .vizinho = n("svSaraivada.sv.ondas"),
          .segundos = 3},
         {.perfil = "svEsconderijo",
          .buffs = {{"tocaia", 1}},
          .vida = 300 * n("svEsconderijo.sv.curaPctSeg"),
          .segundos = 5}});
}

// What makes bolts stronger counts for whom he aimed at, not for those beside him.
TEST_F(Kits, OEstilhacoNaoEUmVirote) {
    comecar("sobrevivente",
            {.perfil = "svExplosivo",
             .ficha = R"({"passBar": ["OLHO"]})",
             .classe = R"({"passives": [{"id": "OLHO", "efeito": {"tipo": "svOlho", "dano": 0.5}}]})"});
    const Alvo m = monstro({45, 0}), ao_lado = monstro({50, 10});
    // Both are held in the same way, so the only difference left between them is who was aimed at.
    for (const Alvo& preso : {m, ao_lado}) jogo->buffs->aplicar(preso, Estado::Enraizado, 9000);
    usar(m);
    segundos(0.9);
    // A quotient needs no knowledge of the blow itself: with a bonus of 0.5 the target loses 1.5
    // times what the neighbour does.
    EXPECT_NEAR((1e6 - m->hp) / (1e6 - ao_lado->hp), 1.5, 0.15);
}

TEST_F(Kits, Vibora) {
    // A charge of toxin takes 0.09 of 50 each second: nothing beside a blow of 1000.
    provar("vibora",
           {{.perfil = "vbGarra", .alvo = 1},
            {.perfil = "vbPresas", .alvo = n("vbPresas.vb.golpes")},
            {.perfil = "vbPresas",
             .alvo = n("vbPresas.vb.golpes"),
             .estados = {{Estado::Corrosao, 1}},
             .talentos = {"vbCorrosao"}},
            {.perfil = "vbBote", .alvo = 1, .estados = {{Estado::Atordoamento, 1}}},
            {.perfil = "vbParalisia", .alvo = 1, .estados = {{Estado::Atordoamento, 1}}},
            {.perfil = "vbCorrosiva",
             .alvo = 1,
             .estados = {{Estado::Corrosao, 1}, {Estado::Vulnerabilidade, n("vbCorrosiva.vb.vulnN")}}},
            {.perfil = "vbSangueNegro", .buffs = {{"sangueNegro", 1}}},
            {.perfil = "vbPraga",
             .alvo = n("vbPraga.vb.ondas"),
             .vizinho = n("vbPraga.vb.ondas"),
             .segundos = 3}});
}

// The toxin of the fallen goes on to the next, and traps come back sooner.
TEST_F(Kits, QuemCaiDeixaAlgo) {
    // Plays a death by hand: life to 0, then word to every part that takes part in the fight.
    const auto cair = [&](const Alvo& m) {
        m->hp = 0;
        for (NaLuta* quem : jogo->na_luta) quem->morreu_monstro(m, {});
    };
    comecar_com("vibora", "vbGarra", "vbPaciente");
    const Alvo m = monstro({45, 0}), ao_lado = monstro({50, 10});
    usar(m);
    segundos(0.5);
    // The claw must have spared the neighbour so far, or its later loss would prove nothing about
    // the toxin that passes over.
    EXPECT_EQ(ao_lado->hp, 1e6);
    cair(m);
    segundos(2);
    EXPECT_LT(ao_lado->hp, 1e6);

    comecar_com("sobrevivente", "svRede", "svMestre");
    const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
    jogo->habilidades->por_recarga(sk, 9000);
    cair(monstro({45, 0}));
    // No frame runs between setting the recharge and asking for it, so the whole 2000 ms come from
    // the death.
    EXPECT_NEAR(jogo->habilidades->falta(sk), 7000, 50);
}

TEST_F(Kits, Tank) {
    // Two stacks of weakness instead of one are the extra talent's doing. Seven waves of the
    // arsenal need the longer run of nine seconds.
    provar("tank", {{.perfil = "lancarEscudo", .alvo = 1, .vizinho = 1},
                    {.perfil = "trovao", .alvo = 1},
                    {.perfil = "ataqueColossal", .alvo = 1, .vizinho = 1},
                    {.perfil = "provocacao", .skill = R"({"base60": 0})", .estados = {{Estado::Fraqueza, 1}}},
                    {.perfil = "provocacao",
                     .estados = {{Estado::Fraqueza, 2}, {Estado::Provocado, 1}},
                     .talentos = {"fraquezaExtra"}},
                    {.perfil = "provocacao", .buffs = {{"defesa", 1}}, .talentos = {"muroDePedra"}},
                    {.perfil = "arsenalCelestial", .alvo = 7, .vizinho = 7, .segundos = 9}});
}

TEST_F(Kits, OQueNenhumKitConhece) {
    // One use is already on record, so the cast in that case is the second, the one that brings
    // strength.
    const char* segunda_vez = R"({"skillUses": {"SK": 1}})";
    // The same skill runs with and without its talent, so each effect has its control: no strength
    // on the first use, two stacks on the second, and a listed slowness of 0 until the talent adds
    // it.
    provar(
        "tank",
        {{.perfil = "casoEncerrado", .alvo = 1, .geral = true},
         {.perfil = "casoEncerrado", .alvo = 1, .vizinho = 0.5, .talentos = {"ondaDeChoque"}, .geral = true},
         {.perfil = "casoEncerrado",
          .alvo = 1,
          .buffs = {{"forca", 0}},
          .talentos = {"buffACada"},
          .geral = true},
         {.perfil = "casoEncerrado",
          .ficha = segunda_vez,
          .alvo = 1.1,  // the strength counts at once
          .buffs = {{"forca", 2}},
          .talentos = {"buffACada"},
          .geral = true},
         {.perfil = "sermao",
          .alvo = 1,
          .vizinho = 1,
          .estados = {{Estado::Atordoamento, 1}, {Estado::Desaceleracao, 0}},
          .geral = true},
         {.perfil = "sermao",
          .alvo = 1,
          .vizinho = 1,
          .estados = {{Estado::Atordoamento, 1}, {Estado::Desaceleracao, 1}},
          .talentos = {"lentoAposAtordoar"},
          .geral = true}});
}

// What a block is worth: time for the thunder, strength with the charge.
TEST_F(Kits, QuemBloqueiaGanhaTempoEForca) {
    comecar("tank", {.perfil = "trovao", .talentos = {"recargaAoBloquear"}});
    const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
    jogo->habilidades->por_recarga(sk, 8000);
    // The block is reported directly and no frame passes, which is why a tolerance of 1 ms will
    // do.
    jogo->tank->ao_bloquear();
    EXPECT_NEAR(jogo->habilidades->falta(sk), 8000 - do_talento("trovao.recargaAoBloquear.ms"), 1);

    const Acaso antes = sorte();
    // A fixed draw of 0.01 falls under the chance and gives strength, 0.99 does not. It is set
    // after the game has started, so it bears on the block alone, and the common source of luck is
    // put back at the end.
    for (const auto& [luck, forca] : {std::pair(0.01, 1), {0.99, 0}}) {
        comecar("tank", {.perfil = "egide", .talentos = {"buffAoGanharCarga"}});
        sorte() = Acaso({luck});
        jogo->tank->ao_bloquear();
        EXPECT_EQ(jogo->buffs->n("forca"), forca) << luck;
    }
    sorte() = antes;
}

TEST_F(Kits, OMarteloAdiantaOTrovao) {
    comecar("tank", {.perfil = "casoEncerrado", .talentos = {"reduzRecarga"}});
    const Valor trovao = registro("trovao");
    // Adds the thunder to the list that the game is using. The hammer is what is cast, and the
    // other skill's recharge is what must shrink.
    RegrasHab::spec(estado().character)["skills"].juntar(trovao);
    jogo->habilidades->por_recarga(trovao, 8000);
    jogo->monstros->selecionado = monstro({45, 0});
    jogo->habilidades->usar(0);
    EXPECT_NEAR(jogo->habilidades->falta(trovao), 8000 - do_talento("casoEncerrado.reduzRecarga.ms"), 1);
}

TEST_F(Kits, AFuriaDevolveParteDosGolpes) {
    for (const bool mais : {false, true}) {
        Caso c{.perfil = "bkFuria"};
        if (mais) c.talentos = {"bkCuraFuria"};
        comecar("berserker", c);
        const Alvo m = monstro({45, 0});
        jogo->habilidades->usar(0);
        const double antes = estado().character["hp"].real();
        // The hit of 1000 is announced to the fight instead of being fought out, so the life
        // gained is 1000 times the fury's share, plus the talent's share in the second round. The
        // cast comes before antes is read.
        for (NaLuta* quem : jogo->na_luta) quem->ao_acertar_auto(m, 1000);
        EXPECT_NEAR(estado().character["hp"].real() - antes,
                    1000 * (n("bkFuria.bk.curaFrac") + (mais ? do_talento("bkFuria.bkCuraFuria.frac") : 0)),
                    1);
    }
}

// What he takes over for others stops at his last point of life, unless he has sworn to go on.
TEST_F(Kits, QuemSeguraADorDosOutros) {
    for (const bool jurou : {false, true}) {
        Caso c{.perfil = "defensores"};
        if (jurou) c.talentos = {"semVidaMinima"};
        comecar("tank", c);
        jogo->tank->receber_redirecionado(VIDA / 4);
        // From half his life, 5000, a quarter is taken and 2500 remain in either round. The next
        // load of 10000 is far more than that and shows where he stops.
        EXPECT_EQ(estado().character["hp"].real(), VIDA / 4);
        jogo->tank->receber_redirecionado(VIDA);
        EXPECT_EQ(jogo->vida->morto, jurou);
        EXPECT_EQ(estado().character["hp"].real(), jurou ? 0 : 1);
    }
}

TEST_F(Kits, OQueAsPassivasDoGuerreiroMudam) {
    const Acaso antes = sorte();
    for (const bool posta : {false, true}) {
        SCOPED_TRACE(posta);
        comecar_com("berserker", "bkSalto", "bkEco", posta);
        // Three monsters in the leap's reach give three stacks of colera, and the passive doubles
        // them to six.
        for (const double x : {30, 40, 50}) monstro({x, 0});
        jogo->monstros->selecionado = jogo->monstros->mobs[0];
        jogo->habilidades->usar(0);
        segundos(2);
        EXPECT_EQ(jogo->buffs->n("colera"), posta ? 6 : 3);

        comecar_com("berserker", "bkFendente", "bkContinua", posta);
        // He is given five stacks that would last a minute by themselves. After nine seconds of
        // fighting, five are still there only with the passive.
        jogo->buffs->marcar("colera", 60000, 5);
        jogo->monstros->selecionado = monstro({45, 0});
        jogo->habilidades->usar(0);
        segundos(9);
        EXPECT_EQ(jogo->buffs->n("colera") >= 5, posta);

        comecar_com("berserker", "nada", "sedeDeSangue", posta);
        const Alvo m = monstro({45, 0});
        // The low draw makes the chance come up: two stacks of bleeding become three. Luck is put
        // back within the round, as the part below and the next round are not meant to be rigged.
        sorte() = Acaso({0.01});
        jogo->buffs->sangrar(m, 2, 6000);
        EXPECT_EQ(m->estados[Estado::Sangramento], posta ? 3 : 2);
        sorte() = antes;

        comecar_com("tank", "nada", "removeDot", posta);
        segundos(1);
        jogo->buffs->aplicar_no_heroi("veneno", 20000);
        // The poison would last 20 seconds, so if it is gone after six, the passive has removed
        // it.
        segundos(6);
        EXPECT_EQ(jogo->buffs->n("veneno"), posta ? 0 : 1);
    }
}

// Whoever breaks free is free at once, and nothing on his bar says otherwise.
TEST_F(Kits, QuemSeSoltaAnda) {
    comecar("tank", {.perfil = "sermao", .talentos = {"quebrarCorrentes"}});
    jogo->monstros->selecionado = monstro({45, 0});
    for (const char* que : {"enraizado", "desaceleracao"}) jogo->buffs->aplicar_no_heroi(que, 5000);
    // Makes sure that both holds took effect, or their absence below would mean nothing.
    EXPECT_TRUE(jogo->buffs->sofre("enraizado") && jogo->buffs->sofre("desaceleracao"));
    jogo->habilidades->usar(0);
    for (const char* que : {"enraizado", "desaceleracao"}) {
        // No frame runs after the cast. sofre() asks whether the effect still binds him, n() what
        // the buff bar shows, and the two have to agree.
        EXPECT_FALSE(jogo->buffs->sofre(que));
        EXPECT_EQ(jogo->buffs->n(que), 0);
    }
    EXPECT_EQ(jogo->buffs->n("pressa"), 1);
}

TEST_F(Kits, Mago) {
    // Four of the five reach the neighbour; the fire ball leaves vizinho at 0 and so must strike
    // one alone.
    provar("mage", {{.perfil = "bolaFogo", .alvo = 1},
                    {.perfil = "esferaGelo", .alvo = 1, .vizinho = 1},
                    {.perfil = "relampago", .alvo = 1, .vizinho = 1},
                    {.perfil = "destruicao", .alvo = 1, .vizinho = 1},
                    {.perfil = "cometaGelo", .alvo = 1, .vizinho = 1}});
}

TEST_F(Kits, OMagoSeFortaleceDeTempoEmTempo) {
    comecar("mage",
            {.perfil = "destruicao",
             .skill = R"({"pdfTalents": [{"tier": 1, "efeito": {"tipo": "auraPeriodica", "buff": "defesa",
                                  "cadaMs": 5000, "duracaoMs": 2000, "raioM": 7, "aliados": 5}}]})",
             .ficha = R"({"talents": {"SK": {"verde": "T10"}}})"});
    // Nothing is cast here; having the talent is enough. The checks fall at about 0.5, 3, 5.5 and
    // 8 seconds, while the buff runs from 0 to 2 and from 5 to 7.
    for (const int tem : {1, 0, 1, 0}) {
        segundos(0.5);
        EXPECT_EQ(jogo->buffs->n("defesa"), tem);
        segundos(2);
    }
}

TEST_F(Kits, Druida) {
    const char* seiva = R"({"buffs": [{"talentBuff": "seiva", "stacks": 4}]})";  // one falls before
    // With sap in store the thorns strike by the table's multiplier and also root; without it they
    // strike once and bring sap in.
    provar("druida", {{.perfil = "drEspinhos", .alvo = 1, .buffs = {{"seiva", n("drEspinhos.dr.seiva")}}},
                      {.perfil = "drEspinhos",
                       .ficha = seiva,
                       .alvo = n("drEspinhos.dr.multSeiva"),
                       .estados = {{Estado::Enraizado, 1}},
                       .buffs = {{"seiva", 1}}},
                      {.perfil = "drRaizes", .alvo = 1, .vizinho = 1, .estados = {{Estado::Enraizado, 1}}},
                      {.perfil = "drEnxame", .alvo = 12, .vizinho = 12, .segundos = 8}});
}

TEST_F(Kits, Arqueiro) {
    // The last case ends after 0.3 seconds with alvo at 0: the slowness has to come before any
    // damage does.
    provar("arqueiro", {{.perfil = "flechaFantasma", .alvo = 1},
                        {.perfil = "tiroMultiplo", .alvo = 1, .vizinho = 1},
                        {.perfil = "chuvaAcida",
                         .alvo = 1,
                         .vizinho = 1,
                         .estados = {{Estado::Silenciamento, 1}},
                         .buffs = {{"agilidade", 1}},
                         .talentos = {"potencialOculto"}},
                        {.perfil = "senhorCeus",
                         .estados = {{Estado::Desaceleracao, 1}},
                         .segundos = 0.3,
                         .talentos = {"indulgenciaLorde"}}});
}

TEST_F(Kits, LadinoEAssassino) {
    // Going invisible must hurt nobody within its half second, while its two talents spread fear
    // and four stacks of poison.
    provar("rogue", {{.perfil = "ataqueSombras", .alvo = 1},
                     {.perfil = "laminaCrepusculo", .alvo = 1, .estados = {{Estado::Desaceleracao, 1}}},
                     {.perfil = "espiralLaminas", .alvo = 1, .vizinho = 1},
                     {.perfil = "milLaminas", .alvo = 1, .vizinho = 1, .estados = {{Estado::Veneno, 1}}},
                     {.perfil = "invisibilidade",
                      .estados = {{Estado::Medo, 1}, {Estado::Veneno, 4}},
                      .segundos = 0.5,
                      .talentos = {"medoEmVolta", "venenoEmVolta"}}});
}

// Where he is a moment after his key, where when the reaper has arrived, and whether he can go to it again.
TEST_F(Kits, QuemSegueOCeifador) {
    struct Viagem {
        const char* talento;
        bool na_hora, no_fim, outra_vez;
    };
    for (const auto& [talento, na_hora, no_fim, outra_vez] : {Viagem{"semSaida", true, false, false},
                                                              {"controleAbsoluto", true, false, true},
                                                              {"chegouHora", false, true, false}}) {
        SCOPED_TRACE(talento);
        comecar("rogue", {.perfil = "cortaAlma", .talentos = {talento}});
        const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
        const Vec2 de = jogo->jogador->centro(), para = de + Vec2(200, 0);
        // Stands for pressing the key a second time. True means that some part of the fight has
        // taken the key for itself, whether or not the hero was moved.
        const auto chamar = [&] {
            return std::ranges::any_of(jogo->na_luta, [&](NaLuta* q) { return q->antes_de_usar(sk); });
        };
        const auto andou = [&] { return jogo->jogador->centro().distancia(de); };
        for (Kit* k : jogo->kits)
            if (k->usar(jogo->habilidades->uso(sk, Mira{.onde = para, .raio = 60}))) break;
        segundos(0.4);
        // Set 900 pixels off he is out of reach: the key is still taken, but he stays where he is.
        // He is then put back by the same amount for the real attempt.
        jogo->jogador->posicao -= Vec2(900, 0);
        EXPECT_TRUE(chamar());
        EXPECT_EQ(andou(), 900) << "the server lets nobody go so far in one step";
        jogo->jogador->posicao += Vec2(900, 0);
        EXPECT_TRUE(chamar());
        EXPECT_EQ(andou() > 40, na_hora);
        // Back to the start, so that the distance measured next can only come from the reaper's
        // arrival. The journey is 200 long, and more than 190 counts as having made it.
        jogo->jogador->posicao += de - jogo->jogador->centro();
        segundos(1);
        EXPECT_EQ(andou() > 190, no_fim);
        EXPECT_EQ(chamar(), outra_vez);
        // He is at the far end if the arrival took him there or the extra call just did.
        EXPECT_EQ(andou() > 190, no_fim || outra_vez);
    }
}

TEST_F(Kits, QuemOAjudaNaoODenuncia) {
    comecar("rogue", {.perfil = "invisibilidade"});
    const Alvo m = monstro({45, 0});
    // He was already fighting this monster when he vanished, so an attack that simply went on
    // would give him away during the second that follows.
    jogo->monstros->selecionado = jogo->combate->auto_alvo = m;
    const Uso u = jogo->habilidades->uso(RegrasHab::spec(estado().character)["skills"][0]);
    EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    segundos(1);  // his own next blow waits until he asks for it
    EXPECT_TRUE(jogo->furtividade->arte());
    // Differs from the blow below in the clone flag alone, and that flag is what keeps him hidden.
    jogo->combate->hit_mob(m, 100, {.clone = true});
    segundos(0.2);
    EXPECT_TRUE(jogo->furtividade->arte());
    jogo->combate->hit_mob(m, 100, {});
    segundos(0.2);
    EXPECT_FALSE(jogo->furtividade->arte());
}

TEST_F(Kits, OQueEstaTrancadoNadaFazPorEle) {
    // The hero is of level 1. A skill unlocked at 1 gains its charge, one unlocked at 3 gains
    // none.
    for (const auto& [nivel, cargas] : {std::pair(1, 1), {3, 0}}) {
        // Needs a name, because the case keeps only the pointer to its text.
        const std::string skill = R"({"unlockLevel": )" + std::to_string(nivel) + "}";
        comecar("tank", {.perfil = "egide", .skill = skill.c_str()});
        jogo->tank->ganhar();
        EXPECT_EQ(jogo->buffs->n("egide"), cargas) << nivel;
    }
}

TEST_F(Kits, AIlusaoDeQuemNaoEMagoFicaNaLuta) {
    comecar("rogue", {.perfil = "ataqueSombras"});
    monstro({45, 0});
    // Asked of the mage's kit directly, which is there for a rogue too. The illusion lasts three
    // seconds and is looked at after one.
    jogo->mago->criar_ilusao({.engana_ms = 3000});
    segundos(1);
    ASSERT_EQ(jogo->mago->ilusoes().size(), 1u);
    EXPECT_GT(jogo->mago->ilusoes()[0]->pos.distancia(jogo->jogador->centro()), 20) << "who is who?";
}

TEST_F(Kits, QuemSaltaVoltaAoChao) {
    comecar("berserker", {.perfil = "bkSalto"});
    const Alvo m = monstro({90, 0});
    const Vec2 de = jogo->jogador->centro();
    const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
    // Only one kit may take the cast, hence the break.
    for (Kit* k : jogo->kits)
        if (k->usar(jogo->habilidades->uso(sk, Mira{.onde = m->pos, .raio = 60}))) break;
    quadros(4);
    // In mid-leap his feet are held. If the hold were not given back on landing, he could never
    // walk again.
    EXPECT_TRUE(jogo->jogador->passos.preso());
    segundos(2);
    EXPECT_FALSE(jogo->jogador->passos.preso());
    EXPECT_GT(jogo->jogador->centro().distancia(de), 40);
}

TEST_F(Kits, QuemEscapaNoMeioDaLutaESeguido) {
    comecar("berserker", {.perfil = "nada"});
    const Alvo m = monstro({90, 0});
    jogo->combate->tocar_monstro(m);
    segundos(5);
    EXPECT_LT(m->hp, 1e6);
    // Moved out of reach in one go. Two seconds later it must still be his target and have lost
    // more life, so he has gone after it.
    m->pos.x += 150;
    const double vida = m->hp;
    segundos(2);
    EXPECT_EQ(jogo->combate->auto_alvo, m);
    EXPECT_LT(m->hp, vida);
}

// The server believes no hit from far away: whoever fell and woke up elsewhere still has bleeding monsters.
TEST_F(Kits, OQueDuraFicaComQuemOFez) {
    comecar("berserker", {.perfil = "nada"});
    const Alvo perto = monstro({45, 0}), longe = monstro({900, 0});
    // Both get the same bleeding and burning, and nothing but their distance, 45 against 900, sets
    // them apart.
    for (const Alvo& m : {perto, longe}) {
        jogo->buffs->sangrar(m, 3, 6000);
        jogo->buffs->dot_mob(m, Estado::Queimadura, 3, 6000);
    }
    segundos(3);
    EXPECT_LT(perto->hp, 1e6);
    EXPECT_EQ(longe->hp, 1e6);
}

// The third class: how many blows each ultimate lands, and what is left of a hit of 1000 while it protects.
TEST_F(Kits, Ultimates) {
    // passa is how much of a hit of 1000 reaches the hero: 1000 with no protection, 200 when four
    // fifths are held back, 0 when all is. golpes is what the monster takes over the entire run.
    struct Ultimate {
        const char* fx;
        double golpes, passa = 1000;
        double segundos = 9;
    };
    constexpr Ultimate TODAS[] = {
        {"meteoro", 1},       {"juizoAbismo", 1}, {"martelo", 1},         {"execucao", 1},
        {"estouro", 1},       {"iraGaia", 1},     {"barragem", 0.17 * 3}, {"pactoImortal", 6},
        {"furiaImortal", 11}, {"refugio", 0, 0},  {"veu", 0, 0},          {"bastiao", 0, 200},
        {"totem", 0, 200},    {"fortim", 0, 400}, {"panaceia", 0, 0},     {"trocaPele", 0},
        {"arvoreVida", 0},
    };
    for (const Ultimate& c : TODAS) {
        SCOPED_TRACE(c.fx);
        comecar_com_ultimate(c.fx);
        // A reference to the character himself, so the values read through it are those of the
        // moment.
        const Valor& ch = estado().character;
        const Alvo m = monstro({45, 0});
        jogo->monstros->selecionado = m;

        // After half a second the cast is still running: his feet are held and no cooldown is set.
        // At 1.4 seconds it has been released, the cooldown has begun, and a protection is up to
        // meet the hit.
        jogo->ultimates->usar();
        segundos(0.5);
        EXPECT_TRUE(jogo->jogador->passos.preso());
        EXPECT_EQ(ch["terceira"]["cdAte"].real(), 0);  // only what was released cools down
        segundos(0.9);
        EXPECT_GT(ch["terceira"]["cdAte"].real(), JS::agora());
        const double antes = ch["hp"].real();
        Ferida f;
        f.dano = 1000;
        // Hurts him straight through the life part, so no monster's aim or strength enters into
        // it.
        jogo->vida->ferir(f);
        EXPECT_NEAR(antes - ch["hp"].real(), c.passa, 1);
        segundos(c.segundos);
        const double golpes = (1e6 - m->hp) / (GOLPE * HabilidadesCliente::stage_mult(1));
        if (std::string_view(c.fx) == "barragem")
            EXPECT_GT(golpes, c.golpes);  // where each bolt falls is luck
        else
            EXPECT_NEAR(golpes, c.golpes, 0.08 * c.golpes + 0.02);
    }
}

// He has begun to aim, and something comes between.
TEST_F(Kits, NemNaSelaNemTontoSeSoltaUmaUltimate) {
    const Valor& ch = estado().character;
    // The title is the control, a change of record that should not matter; riding and being
    // stunned must both stop the release.
    const struct {
        const char* chave;
        Valor valor;
        bool solta;
    } casos[] = {
        {"titulo", "Mestre", true}, {"vehicle", "CAVALO", false}, {"atordAte", JS::agora() + 60000, false}};
    for (const auto& c : casos) {
        comecar_com_ultimate("meteoro");
        // The mount must stand in the table that the record's vehicle refers to. It is added after
        // the start, since comecar() replaces that table.
        dados().obter("game").por("vehicles", lista({dic({{"id", "CAVALO"}})}));
        jogo->ultimates->usar();
        ch.por(c.chave, c.valor);
        // Letting go of the aim is accepted in all three cases; whether the ultimate then charges
        // is what differs.
        EXPECT_TRUE(jogo->habilidades->soltar_mira());
        quadros(2);
        EXPECT_EQ(jogo->ultimates->carregando(), c.solta) << c.chave;
    }
}

// Potions lie at his feet, and each helps less than the one before.
TEST_F(Kits, QuemPegaUmFrascoSaraECorre) {
    comecar("healer", {.perfil = "fazerPocoes", .talentos = {"cargaVigor"}});
    const Valor sk = RegrasHab::spec(estado().character)["skills"][0], &pocoes = sk["pocoes"];
    const Uso u = jogo->habilidades->uso(sk, Mira{.onde = jogo->jogador->centro(), .raio = 10});
    EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    segundos(2);
    // Each flask gives one step less than the last, so the steps add up to n(n - 1)/2. Three
    // flasks of 10, 8 and 6 would make 3 × 10 - 3 × 2 = 24.
    const double n = pocoes["frascos"].real(),
                 parte = n * pocoes["curaPct"].real() - n * (n - 1) / 2 * pocoes["passoPct"].real();
    EXPECT_NEAR(estado().character["hp"].real(), VIDA * (0.5 + parte), 1);
    EXPECT_EQ(jogo->buffs->n("pressa"), 1);
}

TEST_F(Kits, QuemEstaInteiroDoaMaisCedo) {
    constexpr double RECARGA_MS = 10000, PASSAM_S = 4;
    for (const double vida : {VIDA / 2, VIDA}) {
        comecar("healer", {.perfil = "transformacaoCura", .talentos = {"tranquilidade"}});
        estado().character.por("hp", vida);
        const Valor sk = RegrasHab::spec(estado().character)["skills"][0];
        jogo->habilidades->por_recarga(sk, RECARGA_MS);
        // Four of ten seconds pass. At half life 6000 ms remain; at full life those four seconds
        // count as many times over as the talent's factor says.
        segundos(PASSAM_S);
        const double mult = vida < VIDA ? 1 : do_talento("transformacaoCura.tranquilidade.mult");
        EXPECT_NEAR(jogo->habilidades->falta(sk), RECARGA_MS - PASSAM_S * 1000 * mult, 150);
    }
}

TEST_F(Kits, NaTempestadeOsSeusDisparosDeixamLento) {
    comecar(
        "arqueiro",
        {.perfil = "tempestadeFlechas", .skill = R"({"castMs": 100})", .talentos = {"autoDesaceleracao"}});
    const Alvo m = monstro({45, 0});
    const Uso u = jogo->habilidades->uso(RegrasHab::spec(estado().character)["skills"][0]);
    EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    segundos(0.5);
    // The monster is touched once the storm, with its cast cut to 100 ms, is under way. The shots
    // that follow are his ordinary ones, and they carry the slowness.
    jogo->combate->tocar_monstro(m);
    segundos(2);
    EXPECT_LT(m->hp, 1e6);
    EXPECT_TRUE(m->estados[Estado::Desaceleracao]);
}

TEST_F(Kits, VidaEmprestadaVolta) {
    // Unlike in the list of cases he begins with full life. A fifth more makes 12000, and when the
    // 1500 ms are over he falls back to 10000, which is his limit again.
    const Caso c{.perfil = "elixirVida",
                 .skill = R"({"castMs": 100, "elixir": {"duracaoMs": 1500}})",
                 .ficha = R"({"hp": 10000})"};
    comecar("healer", c);
    const auto hp = [] { return estado().character["hp"].real(); };
    const Uso u = jogo->habilidades->uso(RegrasHab::spec(estado().character)["skills"][0]);
    EXPECT_TRUE(std::ranges::any_of(jogo->kits, [&](Kit* k) { return k->usar(u); }));
    segundos(1);
    EXPECT_EQ(hp(), 12000);
    segundos(1);
    EXPECT_EQ(hp(), 10000);
}
