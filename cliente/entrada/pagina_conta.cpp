/*
 * Builds the two forms that lead to an account and carries their requests to the server. In both,
 * the fields go through conferir first, then a coroutine marks the page busy, waits for the
 * answer, and either shows the error or stores the account in rede() and moves on to the heroes.
 * On the title page a guest takes the same road without a form, and the session is stored as well.
 * What is typed there is mirrored into escritos_, so montar can run again on the same page and
 * fill its new fields.
 */
#include "cliente/entrada/pagina_conta.h"

#include <algorithm>
#include <array>

#include "cliente/base/tela.h"
#include "cliente/entrada/sessoes.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/contas/prazos_da_conta.h"
#include "motor/palco/texto/utf8.h"

using namespace kit;

namespace {

constexpr double LARGURA = 430, LARGURA_BAIXA = 760, ALTURA_DO_LETREIRO = 124;
constexpr const char* CONVIDADO = "conta:convidado";
constexpr const char* SEM_LUGAR =
    "O personagem de um convidado fica só neste aparelho, que não deixa gravar nada. Libere espaço no disco, ou crie "
    "uma conta.";
constexpr int FORCAS = 4;
// Indexed by the result of forca_senha, hence one entry more than there are bars: 0 is an empty
// field and gets no advice.
constexpr std::array<const char*, FORCAS + 1> CONSELHOS{
    "", "Senha fraca — use pelo menos 8 caracteres", "Senha razoável — misture letras e números",
    "Senha boa — misture maiúsculas e minúsculas", "Senha forte"};
constexpr std::array<Cor, FORCAS + 1> CORES{LINHA, RUIM, "#f79b3f", OURO, BOM};

// Limits come from the "conta" part of the server's data table, with padrao as the fallback.
int limite(const char* chave, double padrao) {
    return static_cast<int>(JS::ou(dados().obter("servidor")["conta"][chave], padrao));
}

// A small phone on its side: three fields share 640 points.
bool apertada() { return palco().tamanho().x < 700; }

// The strength meter: lit bars all take the colour of the total, so at strength 2 the first two
// are both orange instead of one red and one orange.
class Barras : public Controle {
  public:
    Barras() { por_minimo({0, 5}); }
    int acesas = 0;
    void desenhar(Pintor& p) override {
        constexpr double VAO = 6;
        // Four bars have three gaps between them: at a width of 418 each bar gets (418 - 18) / 4 =
        // 100.
        const double w = (tamanho().x - VAO * (FORCAS - 1)) / FORCAS;
        for (int i = 0; i < FORCAS; ++i)
            p.ret({i * (w + VAO), 0, w, tamanho().y},
                  i < acesas ? CORES[static_cast<size_t>(acesas)] : ELEVADO);
    }
};

// What is wrong with the form, found before anybody is asked.
bool conferir(PaginaEntrada& p, const CampoComIcone& email, const CampoComIcone& senha,
              const CampoComIcone* repita) {
    // The checks stop at the first fault, so one message is shown and it belongs to one field. The
    // address only needs an @ here; anything finer is left to the server's answer.
    const std::string& endereco = email.edit->texto();
    if (endereco.find('@') == std::string::npos)
        return p.erro(endereco.empty() ? "Digite o seu e-mail." : "Esse e-mail não parece completo.",
                      email.edit),
               false;
    const int minimo = limite("senhaMin", 8);
    // Counted in characters and not in bytes, so an accented letter is one towards the minimum.
    if (utf8::contar(senha.edit->texto()) < static_cast<size_t>(minimo))
        return p.erro(frase("A senha precisa ter pelo menos %d caracteres.", minimo), senha.edit), false;
    // Null when logging in, where nothing is repeated.
    if (repita && repita->edit->texto() != senha.edit->texto())
        return p.erro("As senhas não são iguais.", repita->edit), false;
    return true;
}

CampoComIcone& com_rotulo(No& em, const char* rotulo, std::string_view icone, bool segredo, const char* chave,
                          double padrao, std::string dica = "") {
    // Label and field share a growing column, so that several of them placed in a row divide its
    // width.
    auto& c = em.criar<Coluna>(4);
    c.crescer();
    Estilo::rotulo_campo(c, rotulo);
    return Estilo::campo(c, icone, segredo, limite(chave, padrao), std::move(dica));
}

Valor formulario(const CampoComIcone& email, const CampoComIcone& senha) {
    return dic({{"email", email.edit->texto()}, {"senha", senha.edit->texto()}});
}

}  // namespace

// --- the title ---

int PaginaConta::forca_senha(std::string_view v) {
    // Only an empty field gives 0; whatever is typed gives at least 1, even if it earns no point
    // below.
    if (v.empty()) return 0;
    bool numero = false, minuscula = false, maiuscula = false, outro = false;
    // This walks over bytes: those of an accented letter match none of the ranges, so "ã" counts
    // as a sign of the last kind.
    for (const char c : v) {
        if (c >= '0' && c <= '9')
            numero = true;
        else if (c >= 'a' && c <= 'z')
            minuscula = true;
        else if (c >= 'A' && c <= 'Z')
            maiuscula = true;
        else
            outro = true;
    }
    const size_t tamanho = utf8::contar(v);
    // One point each for 8 characters, for digits together with letters, for both cases, and for
    // 12 characters or a sign of another kind. "abc12345" earns the first two and gives 2;
    // "Abcdef12" adds the third and gives 3; "Abcdef1!" earns all four.
    const int pontos = (tamanho >= 8) + (numero && (minuscula || maiuscula)) + (minuscula && maiuscula) +
                       (tamanho >= 12 || outro);
    return std::max(1, pontos);
}

void PaginaConta::montar() {
    escurecer(0.8);  // lighter than elsewhere: this is what people see first
    const double largura = deitada() ? LARGURA_BAIXA : LARGURA;
    const Textura logo = Estilo::tex("entrada_logo.png").suave();
    // Sun and travellers, the heart of the painting, stay in sight where there is room beside them.
    const bool ao_lado = !em_pe() && !deitada();
    auto& fora = coluna_central(ao_lado ? largura : std::max(largura, logo.largura()), ao_lado);
    fora.criar<Figura>(logo, Vec2(0, deitada() ? ALTURA_DO_LETREIRO / 2 : ALTURA_DO_LETREIRO));
    auto& cartao = fora.criar<Coluna>();
    // The column around it may be wider, since the logo has a say in its width; the card keeps to
    // its own.
    cartao.por_minimo({std::min(largura, fora.minimo_pedido().x), 0});
    cartao.encaixar(Encaixe::Centro, Encaixe::Inicio);
    auto& c = Estilo::cartao(cartao);
    abas(c);
    campos(c);
    lembrar_ = &c.criar<Marca>("Lembrar de mim neste aparelho", true);
    if (em_toque()) lembrar_->por_minimo({0, 44});
    // The notice given to the constructor uses the error line, until the next erro() replaces it.
    linha_de_erro(c).por_texto(aviso_);
    const bool nova = aba_ == Aba::Criar;
    // Where there is little height the ways in stand side by side.
    auto& botoes = deitada() ? static_cast<Controle&>(c.criar<Linha>(12)) : c.criar<Coluna>(10);
    Estilo::btn_ouro(
        botoes, nova ? "CRIAR CONTA E ENTRAR" : "ENTRAR", [this] { enviar(); },
        nova && deitada() && apertada() ? 12 : 17)
        .crescer();
    Estilo::rot(botoes, "◆  OU  ◆", 11, APAGADO, Estilo::nun(800), Alinhar::Centro);
    Estilo::btn_azul(botoes, "JOGAR COMO CONVIDADO", "ic_espada.svg", [this] {
        iniciar(pedir(CONVIDADO, dic(), true));
    }).crescer();
    if (!deitada()) {
        // An address other than the empty one means a server that drops idle guests, so only then
        // are the days named.
        const bool some = !entrada.endereco().empty();  // in a world of one's own he is kept for ever
        const double dias = prazos_da_conta::convidado();
        Estilo::rot(c,
                    frase("Convidado: o personagem fica guardado só neste aparelho (a sessão)%s. "
                          "Crie uma conta para jogar de qualquer lugar.",
                          some ? frase(", e some depois de %s %{dia|dias} sem jogar", dias) : ""),
                    12, APAGADO, Estilo::nun(600), Alinhar::Centro, true);
    }

    // Where the card fills the screen it stands below it. The sun on the water must not blot it out.
    auto& placa = (ao_lado ? Estilo::mesa(*this) : fora.criar<Margem>(Quatro(0, 8)))
                      .criar<Painel>(Fundo{.caixa = {.fundo = BORDA.com_alfa(0.62), .raio = 11}, .margem = {10, 3}});
    ao_lado ? placa.prender({0, 1}, {16, -12}) : placa.encaixar(Encaixe::Centro, Encaixe::Inicio);
    auto& online = placa.criar<Linha>(6);
    Estilo::rot(online, "●", 12, BOM, Estilo::nun(800), Alinhar::Inicio, false, true);
    Estilo::rot(online, "Servidor online", 12, TEXTO, Estilo::nun(700), Alinhar::Inicio, false, true);
    if (const char* volta = entrada.de_sempre())
        Estilo::btn_link(online, volta, [this] { entrada.voltar_ao_de_sempre(); });
    if (!em_toque()) email_->edit->focar();
}

void PaginaConta::abas(No& em) {
    auto& fila = em.criar<Linha>(0);
    const auto aba = [&](const char* texto, Aba qual) {
        EstiloDeBotao e{.letra = {.fonte = Estilo::cin(800, 1), .tamanho = 14, .cor = APAGADO}};
        e.normal = {.pe = ELEVADO, .pe_altura = 2, .margem = {8, 6, 8, 10}};
        e.aceso = Fundo{.pe = OURO, .pe_altura = 3, .margem = {8, 6, 8, 10}};
        e.cor_sobre = TEXTO, e.cor_aceso = TITULO;
        auto& b = fila.criar<Botao>(texto, EstiloDeBotao::novo(std::move(e)));
        b.crescer();
        b.acender(qual == aba_);
        // The tab that is already open does nothing, so a stray press does not replace the page
        // and lose what was typed.
        Estilo::clicar(b, [this, qual] {
            if (qual != aba_) entrada.mostrar<PaginaConta>(qual);
        });
    };
    aba("ENTRAR", Aba::Entrar);
    aba("CRIAR CONTA", Aba::Criar);
}

void PaginaConta::campos(Coluna& em) {
    Controle& onde = deitada() ? static_cast<Controle&>(em.criar<Linha>(12)) : em.criar<Coluna>(10);
    email_ = &com_rotulo(onde, "E-MAIL", "ic_mail.svg", false, "emailMax", 120, "voce@exemplo.com.br");
    // On a narrow phone three fields stand in one row, and the padlock gives its room to the text.
    const char* cadeado = aba_ == Aba::Criar && deitada() && apertada() ? "" : "ic_lock.svg";
    senha_ = &com_rotulo(onde, "SENHA", cadeado, true, "senhaMax", 128);
    // Must be cleared on each build: null is how conferir, medir_senha and the loop below know
    // that this is the login form.
    repita_ = nullptr;
    if (aba_ == Aba::Criar) {
        // Lying down, the fields form a row, so the meter goes into the card's column beneath it
        // instead of becoming one more item of the row.
        medidor(deitada() ? static_cast<No&>(em) : onde);
        repita_ = &com_rotulo(onde, "REPITA A SENHA", cadeado, true, "senhaMax", 128);
    }
    size_t n = 0;
    for (CampoComIcone* campo : {email_, senha_, repita_}) {
        // The index moves on before a missing field is skipped, so each field keeps its slot: 0
        // address, 1 password, 2 repetition.
        std::string& escrito = escritos_[n++];
        if (!campo) continue;
        // The old text goes in before mudou is connected. The handler's reference to escrito stays
        // valid after the loop because the array belongs to the page.
        campo->edit->por_texto(escrito);
        campo->edit->enviou.ligar(vida(), [this](const std::string&) { enviar(); });
        campo->edit->mudou.ligar(vida(), [this, &escrito](const std::string& t) {
            escrito = t;
            medir_senha();
        });
    }
    // Refilled fields have not gone through the handler, so meter and green mark are brought up to
    // date once here.
    medir_senha();
}

void PaginaConta::medidor(No& em) {
    auto& c = em.criar<Coluna>(4);
    barras_ = &c.criar<Barras>();
    // Low screens have bars but no line of advice, which is why medir_senha tests conselho_.
    if (!deitada()) conselho_ = &Estilo::rot(c, "", 11, APAGADO, Estilo::nun(700));
}

void PaginaConta::medir_senha() {
    // Without a repetition there is no meter either, so this has to come before barras_ is used.
    if (!repita_) return;
    const std::string& senha = senha_->edit->texto();
    const int forca = forca_senha(senha);
    // The cast holds because medidor puts nothing but a Barras into barras_.
    static_cast<Barras&>(*barras_).acesas = forca;
    if (conselho_) conselho_->por_texto(CONSELHOS[static_cast<size_t>(forca)]);
    // Two empty fields are equal too, but must not turn green.
    repita_->certo(!repita_->edit->texto().empty() && repita_->edit->texto() == senha);
}

void PaginaConta::enviar() {
    // Enter in a field and the button both lead here; while a request is under way a second one is
    // not started.
    if (ocupada() || !conferir(*this, *email_, *senha_, repita_)) return;
    erro("");
    iniciar(pedir(aba_ == Aba::Criar ? "conta:criar" : "conta:entrar", formulario(*email_, *senha_),
                  lembrar_->aceso()));
}

// The arguments are taken by value: the coroutine goes on after the caller's temporaries, such as
// the form, are gone.
Tarefa<void> PaginaConta::pedir(std::string tipo, Valor dados, bool lembrar) {
    ocupado(true);
    // The server closes a line on which nobody has signed in for a while.
    co_await entrada.religar();
    Valor r;
    // A guest who was kept out for a while comes back as himself: his heroes wait for him. Whatever else is said than
    // that nobody knows him, such as "try again in a minute", is no reason to make him another one.
    const bool convidado = tipo == CONVIDADO;
    if (convidado) r = co_await entrada.retomar();
    // For an account r is still null here, so the request goes out. For a guest it does only if
    // there was nothing to resume or the session has expired; another error falls through and is
    // shown below.
    if (r.nulo() || JS::v(r["expirada"])) {
        // Checked before the server is asked for a new guest, since the device would be unable to
        // keep the session that leads back to him.
        if (convidado && !Sessoes::ha_lugar())
            r = dic({{"erro", SEM_LUGAR}});
        else
            r = co_await rede().pedir(tipo, dados);
    }
    ocupado(false);
    if (r["erro"].eh_texto()) {
        // A guest filled in no field, so his error points at none.
        erro(r["erro"].texto(), convidado ? nullptr : senha_->edit);
        co_return;
    }
    rede().conta = JS::ou(r["conta"], dic());
    // With the box unticked an empty token is handed over instead of the real one. Guests pass
    // true, whatever the box says, as they have no password to come back with.
    Sessoes::guardar(lembrar ? JS::texto(r["token"]) : "", convidado);
    co_await entrada.personagens();
}

// --- from guest to account ---

void PaginaConverter::montar() {
    auto& c = cartao("Criar conta");
    Estilo::rot(
        c,
        "Seus personagens de convidado passam para esta conta: depois é só entrar com o e-mail e a senha em "
        "qualquer aparelho.",
        13, APAGADO, Estilo::nun(600), Alinhar::Centro, true);
    // Each call makes a new container, a row on low screens and a column elsewhere: one for the
    // fields, one for the buttons.
    const auto juntos = [&]() -> Controle& {
        return deitada() ? static_cast<Controle&>(c.criar<Linha>(12)) : c.criar<Coluna>(10);
    };
    auto& campos = juntos();
    email_ = &com_rotulo(campos, "E-MAIL", "", false, "emailMax", 120);
    senha_ = &com_rotulo(campos, "SENHA", "", true, "senhaMax", 128);
    repita_ = &com_rotulo(campos, "REPITA A SENHA", "", true, "senhaMax", 128);
    linha_de_erro(c);
    auto& botoes = juntos();
    Estilo::btn_ouro(botoes, "Criar conta", [this] { enviar(); }).crescer();
    Estilo::btn_contorno(botoes, "Voltar", [this] { iniciar(entrada.personagens()); }).crescer();
}

void PaginaConverter::enviar() {
    if (conferir(*this, *email_, *senha_, repita_)) iniciar(pedir(formulario(*email_, *senha_)));
}

Tarefa<void> PaginaConverter::pedir(Valor dados) {
    ocupado(true);
    // Sent without a token: the request speaks for the guest who is signed in on this connection.
    const Valor r = co_await rede().pedir("conta:converter", dados);
    ocupado(false);
    if (r["erro"].eh_texto()) {
        erro(r["erro"].texto(), email_->edit);
        co_return;
    }
    // The answer replaces the guest's account data before the list of heroes is asked for.
    rede().conta = JS::ou(r["conta"], dic());
    co_await entrada.personagens();
}
