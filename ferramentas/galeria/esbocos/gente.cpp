// Whom Ariana knows: as the server would tell it.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/social/social_hud.h"
#include "comum/js.h"
#include "ferramentas/galeria/esbocos/esbocos.h"
#include "motor/valores/json.h"

void gente_de_ariana(Hud& hud) {
    hud.jogo.jid = "p1";
    hud.social->por_listas(json_ou_nulo(R"({
        "pedidos": [{"persId": 6, "nome": "Zeca Rédea", "classe": "berserker", "nivel": 22, "online": true}], "enviados": [{"persId": 7, "nome": "Dona Custódia"}],
        "bloqueados": [{"persId": 8, "nome": "Vendo Ouro"}],
        "amigos": [{"persId": 2, "nome": "Brás", "classe": "warrior", "nivel": 25, "online": true},
                   {"persId": 5, "nome": "Candeia", "classe": "assassin", "nivel": 24, "online": false},
                   {"persId": 4, "nome": "Jurema", "classe": "druida", "nivel": 18, "online": false},
                   {"persId": 3, "nome": "Lia Remendo", "classe": "healer", "nivel": 23, "online": true}]})"));
    hud.social->por_grupo(json_ou_nulo(R"({"id": 1, "lider": 1, "max": 6, "loot": "aleatorio", "membros": [
        {"persId": 1, "jid": "p1", "nome": "Ariana", "classe": "mage", "nivel": 24, "online": true,
         "hp": 380, "hpMax": 487, "mana": 135, "manaMax": 245},
        {"persId": 2, "jid": "p2", "nome": "Brás", "classe": "warrior", "nivel": 25, "online": true,
         "hp": 224, "hpMax": 487, "mana": 196, "manaMax": 245, "mapa": "mundo", "x": 17120, "y": 31950},
        {"persId": 3, "jid": "p3", "nome": "Lia Remendo", "classe": "healer", "nivel": 23, "online": true,
         "hp": 448, "hpMax": 487, "mana": 76, "manaMax": 245, "mapa": "mundo", "x": 17000, "y": 31700}]})"));
}
