// What the person who started the program asked for: "--porta=9000" or "--servidor" on the command line, and
// environment variables. All of them stand in `AJUDA`, which "--help" prints: what is not named there is refused.
#pragma once

#include <string>
#include <string_view>
#include <vector>

inline constexpr std::string_view AJUDA =
    R"(Orvanth. Sem argumentos abre o jogo, com um mundo neste computador.

  --help                   mostra esta lista

  --servidor               um servidor, sem janela
  --porta=9000             para os jogadores; também PORT              (0: qualquer uma livre)
  --porta-painel=9001      para a administração; também PAINEL_PORT    (0: nenhuma)
  --banco=ARQUIVO          o banco de dados dele; também ORV_DB
  --limite-contas=6        contas novas de um mesmo endereço por hora, no lugar do que diz a tabela `servidor`
  --limite-login=12        logins de um mesmo endereço por minuto, também
  --convidados-ficam       um mundo que abre e fecha com um jogo: nenhum convidado é apagado por ficar muito fora
  --teste-config={…}       um servidor de teste (servidor/teste/modo_teste.h)
  ORV_ADMINS=voce@nome     quem o administra, além dos que estão na tabela `servidor`
  ORV_LADOS_TESTE=1        lados que a tabela fecha ficam abertos, para servidor e jogador

  --servidor-url=ws://…    o servidor em que se joga, no lugar do próprio; também ORV_SERVIDOR
  --autoteste              o jogo abre, cria um convidado e fecha
  --entrar                 com --autoteste: também um herói, que entra no mundo
  ORV_TOQUE=1              um computador como celular; ORV_DPR e ORV_DENSIDADE: a densidade da tela dele
  ORV_SEM_LIMITE_FPS=1     tantos quadros quantos a máquina desenha
  ORV_SEM_NOTAS=1          sem as novidades da versão na entrada

  ORV_PACOTE=PASTA         outro pacote do jogo; ORV_INSTALADO diz a um programa que veio numa atualização onde o
                           jogo está
  ORV_ATUALIZACAO=URL      de onde vêm as atualizações; ORV_SEM_ATUALIZAR, ORV_FORCAR_ATUALIZAR, ORV_SEMPRE_REABRIR
                           e ORV_SEM_REINICIAR=1 servem para testá-las (ferramentas/lancamento/LEIAME.md)
)";

class Argumentos {
  public:
    Argumentos() = default;
    Argumentos(int argc, char** argv) : textos_(argv + (argc > 0), argv + argc) {}
    explicit Argumentos(std::vector<std::string> textos) : textos_(std::move(textos)) {}

    bool tem(std::string_view nome) const;           // "servidor": was "--servidor" given?
    std::string valor(std::string_view nome) const;  // "porta": the text after "--porta=", or ""

    std::string desconhecido() const;  // the first that `AJUDA` does not name, or ""

  private:
    std::vector<std::string> textos_;
};

// "" when it is not set.
std::string ambiente(const char* nome);
