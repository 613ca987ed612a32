// Whom Ariana knows: as the server would tell it.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/valores/json.h"

// Hands the social part of the HUD three sets of written-out JSON: friends and requests, the
// party, and the guild. Nothing is asked of a server. The same people return in several sets and
// are tied together by persId, with Ariana as 1, so a change to a person's name, class or level
// has to be made in each set where they stand.
void gente_de_ariana(Hud& hud) {
    // Equals the jid of the first party member below, which is how that entry can be told to be
    // Ariana herself.
    hud.jogo.jid = "p1";
    // Friends 2 and 3 are also in the party and are online in both; 4 is offline here and in the
    // guild. The other two lists hold people who appear in neither.
    hud.social->por_listas(json_ou_nulo(R"({
        "pedidos": [{"persId": 6, "nome": "Zeca Rédea", "classe": "berserker", "nivel": 22, "online": true}], "enviados": [{"persId": 7, "nome": "Dona Custódia"}],
        "bloqueados": [{"persId": 8, "nome": "Vendo Ouro"}],
        "amigos": [{"persId": 2, "nome": "Brás", "classe": "warrior", "nivel": 25, "online": true},
                   {"persId": 5, "nome": "Candeia", "classe": "assassin", "nivel": 24, "online": false},
                   {"persId": 4, "nome": "Jurema", "classe": "druida", "nivel": 18, "online": false},
                   {"persId": 3, "nome": "Lia Remendo", "classe": "healer", "nivel": 23, "online": true}]})"));
    // Ariana's entry has no map or position; the two others do, close together on the same map.
    // Each hp and mana lies below its maximum, so the bars are partly filled.
    hud.social->por_grupo(json_ou_nulo(R"({"id": 1, "lider": 1, "max": 6, "loot": "aleatorio", "membros": [
        {"persId": 1, "jid": "p1", "nome": "Ariana", "classe": "mage", "nivel": 24, "online": true,
         "hp": 380, "hpMax": 487, "mana": 135, "manaMax": 245},
        {"persId": 2, "jid": "p2", "nome": "Brás", "classe": "warrior", "nivel": 25, "online": true,
         "hp": 224, "hpMax": 487, "mana": 196, "manaMax": 245, "mapa": "mundo", "x": 17120, "y": 31950},
        {"persId": 3, "jid": "p3", "nome": "Lia Remendo", "classe": "healer", "nivel": 23, "online": true,
         "hp": 448, "hpMax": 487, "mana": 76, "manaMax": 245, "mapa": "mundo", "x": 17000, "y": 31700}]})"));
    // Several figures here repeat or add up and should be changed together. Ariana's 3400, 410 and
    // 96 stand both in contrib and in eu; talents of 2 and 1 plus 2 free points make the 5 points;
    // membrosMax and vagas are both 30; the log's 120 pieces match the first stack in the chest.
    // One order is part done, 120 of 300, and the other is complete at 60 of 60.
    hud.social->por_guilda(
        json_ou_nulo(R"({"id": 3, "nome": "Sete Pontes", "tag": "PONTE", "liderId": 1, "meuCargo": "lider",
        "cargos": {"lider": "Líder", "oficial": "Oficial", "veterano": "Veterano", "membro": "Membro"},
        "permissoes": {"convidar": true, "expulsar": true, "cargos": true, "guardar": true, "retirar": true,
                       "talentos": true, "pedidos": true, "estandarte": true}, "membrosMax": 30,
        "membros": [{"persId": 1, "nome": "Ariana", "classe": "mage", "nivel": 24, "cargo": "lider", "online": true, "bauRetirar": true},
                    {"persId": 2, "nome": "Brás", "classe": "warrior", "nivel": 25, "cargo": "oficial", "online": true, "bauRetirar": true},
                    {"persId": 4, "nome": "Jurema", "classe": "druida", "nivel": 18, "cargo": "membro", "online": false, "bauRetirar": false}],
        "bau": [{"id": "ITM_MAD_N01_v01", "qty": 120}, {"id": "ITM_BARRA_N07_v01", "qty": 14}, null, null, null, null, null, null,
                null, null, null, null, null, null, null, null, null, null, null, null, null, null, null, null], "bauFaz": [],
        "bauLog": [{"quando": 1798740000000, "persNome": "Brás", "acao": "guardou", "itemId": "ITM_MAD_N01_v01", "qtd": 120}],
        "evo": {"nivel": 6, "max": 20, "xp": 3120, "xpProx": 10756, "fundos": 4210, "renome": 0, "renomeTemp": 0, "cor": "#7fd38f",
                "vagas": 30, "talentos": {"vagas": 2, "bau": 1}, "pontos": 5, "pontosLivres": 2, "maestria": 0, "limiteDia": 400,
                "pedidos": {"semana": 1, "lista": [{"item": "ITM_MAD_N01_v01", "qtd": 300, "pontos": 0.2, "feito": 120},
                                                   {"item": "ITM_OVO_v01", "qtd": 60, "pontos": 1, "feito": 60}]},
                "contrib": [{"persId": 1, "total": 3400, "semana": 410, "hoje": 96}, {"persId": 2, "total": 5210, "semana": 1320, "hoje": 0}],
                "eu": {"total": 3400, "semana": 410, "hoje": 96, "moedas": 640, "petsHoje": 0,
                       "nivelContrib": {"nivel": 3, "max": 8, "total": 3400, "prox": 5000}}}})"));
}
