// CorreioServidor carries letters with gold and things, also to who is away. What nobody takes out in time goes
// back to its sender. Rooms send letters of the game's own:
//
//   s_.correio->sistema(dic({{"id", id}, {"nome", nome}}), "Pergaminho do barco", texto,
//                       lista({dic({{"itemId", id}, {"qtd", 1}})}), "Mestre de Obras");
//
// Goods and letter change in one `negocio`. Who writes, and where he stands, makes no difference.
#pragma once

#include <cstdint>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class CorreioServidor {
  public:
    explicit CorreioServidor(Servidor& s) : s_(s) {}

    // Gives the letter's number, 0 when it was not written. `para` {id, nome}, `anexos` [{itemId, qtd,
    // meta}].
    int64_t sistema(const Valor& para, const std::string& assunto, const std::string& texto,
                    const Valor& anexos = {}, const std::string& de = "Sistema");
    // What happened to his things: told at once, or written to who is away.
    void noticia(int64_t quem, const std::string& assunto, const std::string& texto,
                 const std::string& de = "Sistema");
    // The same for what his game is told in its own way: only written, if he is away or his line proves dead.
    void se_nao_soube(int64_t quem, const std::string& assunto, const std::string& texto,
                      const std::string& de = "Sistema");

    void entrou(const Conexao::Ref& cx);
    void depois_de_sair(const Conexao::Ref& cx);

    Valor regras(const Conexao::Ref& cx, const Valor& m);
    Valor caixa(const Conexao::Ref& cx, const Valor& m);
    Valor ler(const Conexao::Ref& cx, const Valor& m);
    Valor enviar(const Conexao::Ref& cx, const Valor& m);
    Valor retirar(const Conexao::Ref& cx, const Valor& m);
    Valor devolver(const Conexao::Ref& cx, const Valor& m);
    Valor apagar(const Conexao::Ref& cx, const Valor& m);

    static constexpr Pedido<CorreioServidor> TIPOS[] = {
        {"correio:regras", &CorreioServidor::regras},   {"correio:caixa", &CorreioServidor::caixa},
        {"correio:ler", &CorreioServidor::ler},         {"correio:enviar", &CorreioServidor::enviar},
        {"correio:retirar", &CorreioServidor::retirar}, {"correio:devolver", &CorreioServidor::devolver},
        {"correio:apagar", &CorreioServidor::apagar}};

  private:
    struct Carta;
    Carta escrita(const Conexao::Ref& cx, const Valor& m);
    std::string pode_enviar(const Conexao::Ref& cx, const Carta& c, size_t pedidos);
    bool caixa_cheia(const Carta& c);
    std::string anexar(const Conexao::Ref& cx, const Valor& pedidos, Carta& c, bool& travado);
    int64_t guardar(const Carta& c);
    int64_t devolver_carta(const Valor& carta, const std::string& texto);  // the new letter's number, or 0
    void vencer();
    Valor dele(const Conexao::Ref& cx, const Valor& m);
    int64_t nao_lidas(int64_t quem);
    void avisar(int64_t para, const std::string& de, const std::string& assunto);

    Servidor& s_;
};
