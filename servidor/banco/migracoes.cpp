/*
 * Builds the database's tables in numbered steps, each a script of several SQL statements, kept in
 * one constant table that is handed out as a view. The steps stand in rising order and lean on
 * each other: step 3 adds a column to the farms of step 1 and fills it from their JSON, and step
 * 1002 clears bids out of tables that step 1 made. So a step must run after those before it, and
 * only once: ADD COLUMN and a plain CREATE TABLE fail when the column or table is already there. A
 * change to the tables therefore belongs in a new step at the end.
 */
#include "servidor/banco/migracoes.h"

namespace {

// Times are milliseconds of game time; `meta` and `dados` hold JSON.
const Migracao MIGRACOES[] = {
    // The game as it began.
    {1, R"sql(
CREATE TABLE contas (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    email TEXT UNIQUE COLLATE NOCASE,           -- null for a guest
    senha TEXT,
    convidado INTEGER NOT NULL DEFAULT 0,
    admin INTEGER NOT NULL DEFAULT 0,
    bloqueado INTEGER NOT NULL DEFAULT 0,
    criado INTEGER NOT NULL,
    ultimoLogin INTEGER,
    banAte INTEGER,
    banMotivo TEXT,
    mudoAte INTEGER,
    mudoMotivo TEXT,
    config TEXT                                 -- the player's settings
);
CREATE TABLE sessoes (
    tokenHash TEXT PRIMARY KEY,                 -- only the player holds the token itself
    contaId INTEGER NOT NULL REFERENCES contas(id) ON DELETE CASCADE,
    criado INTEGER NOT NULL,
    expira INTEGER NOT NULL,
    ip TEXT
);
CREATE TABLE personagens (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    contaId INTEGER NOT NULL REFERENCES contas(id) ON DELETE CASCADE,
    nome TEXT NOT NULL UNIQUE COLLATE NOCASE,
    classe TEXT NOT NULL,
    nivel INTEGER NOT NULL DEFAULT 1,
    faccao TEXT,
    dados TEXT,                                 -- {character, position}; null before the first entry
    criado INTEGER NOT NULL,
    atualizado INTEGER NOT NULL,
    apagado INTEGER NOT NULL DEFAULT 0          -- the row stays, and with it the name
);
CREATE TABLE itens (
    id TEXT PRIMARY KEY,
    nome TEXT,
    tipo TEXT,
    nivel INTEGER,
    raridade TEXT,
    preco INTEGER,
    pilha INTEGER,
    dados TEXT
);
CREATE TABLE personagem_itens (
    personagemId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    lugar TEXT NOT NULL,
    slot TEXT NOT NULL,
    itemId TEXT NOT NULL,
    qtd INTEGER NOT NULL DEFAULT 1,
    dados TEXT,
    PRIMARY KEY (personagemId, lugar, slot)
);
CREATE INDEX personagem_itens_item ON personagem_itens (itemId);
CREATE TABLE registros (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    quando INTEGER NOT NULL,
    contaId INTEGER,
    ip TEXT,
    tipo TEXT NOT NULL,
    detalhe TEXT
);
CREATE TABLE dados_jogo (
    arquivo TEXT PRIMARY KEY,
    conteudo TEXT NOT NULL,
    hash TEXT NOT NULL,
    hashSemente TEXT,
    origem TEXT NOT NULL,
    atualizado INTEGER NOT NULL,
    autor TEXT
);
CREATE TABLE dados_forcados (id TEXT PRIMARY KEY, quando INTEGER NOT NULL, detalhe TEXT);
CREATE TABLE mapa_rascunho (
    id INTEGER PRIMARY KEY CHECK (id = 1),
    ops TEXT NOT NULL,
    atualizado INTEGER NOT NULL,
    autor TEXT
);
CREATE TABLE ajustes_mapa (nome TEXT PRIMARY KEY, quando INTEGER NOT NULL, detalhe TEXT);
CREATE TABLE leilao (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    persId INTEGER NOT NULL REFERENCES personagens(id),
    persNome TEXT NOT NULL,
    itemId TEXT NOT NULL,
    meta TEXT,
    qtdInicial INTEGER NOT NULL,
    qtd INTEGER NOT NULL,
    precoUnit INTEGER NOT NULL,
    criado INTEGER NOT NULL,
    expira INTEGER NOT NULL,
    fim INTEGER,
    fimMotivo TEXT
);
CREATE INDEX leilao_ativos ON leilao (qtd, expira);
CREATE INDEX leilao_pers ON leilao (persId);
CREATE TABLE leilao_caixa (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    persId INTEGER NOT NULL REFERENCES personagens(id),
    itemId TEXT,
    meta TEXT,
    qtd INTEGER NOT NULL DEFAULT 0,
    bronze INTEGER NOT NULL DEFAULT 0,
    motivo TEXT,
    criado INTEGER NOT NULL
);
CREATE INDEX leilao_caixa_pers ON leilao_caixa (persId);
CREATE TABLE leilao_vendas (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    anuncioId INTEGER NOT NULL,
    vendedorId INTEGER NOT NULL,
    compradorId INTEGER NOT NULL,
    itemId TEXT NOT NULL,
    meta TEXT,
    qtd INTEGER NOT NULL,
    precoUnit INTEGER NOT NULL,
    total INTEGER NOT NULL,
    recebido INTEGER NOT NULL,
    quando INTEGER NOT NULL
);
CREATE TABLE amigos (
    persId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    amigoId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    desde INTEGER NOT NULL,
    PRIMARY KEY (persId, amigoId)
);
CREATE TABLE amigos_pedidos (
    deId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    paraId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    criado INTEGER NOT NULL,
    PRIMARY KEY (deId, paraId)
);
CREATE TABLE guildas (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    nome TEXT NOT NULL UNIQUE COLLATE NOCASE,
    tag TEXT NOT NULL UNIQUE COLLATE NOCASE,
    liderId INTEGER NOT NULL REFERENCES personagens(id),
    criado INTEGER NOT NULL,
    custo INTEGER NOT NULL DEFAULT 0,
    nivel INTEGER NOT NULL DEFAULT 1,
    xp REAL NOT NULL DEFAULT 0,
    fundos REAL NOT NULL DEFAULT 0,
    renome REAL NOT NULL DEFAULT 0,
    renomeTemp REAL NOT NULL DEFAULT 0,
    temporada TEXT,
    talentos TEXT,
    estandarte TEXT,
    pedidos TEXT
);
CREATE TABLE guilda_membros (
    persId INTEGER PRIMARY KEY REFERENCES personagens(id) ON DELETE CASCADE,
    guildaId INTEGER NOT NULL REFERENCES guildas(id) ON DELETE CASCADE,
    cargo TEXT NOT NULL,
    desde INTEGER NOT NULL,
    bauRetirar INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX guilda_membros_g ON guilda_membros (guildaId);
CREATE TABLE guilda_bau (
    guildaId INTEGER NOT NULL REFERENCES guildas(id) ON DELETE CASCADE,
    slot INTEGER NOT NULL,
    itemId TEXT NOT NULL,
    qtd INTEGER NOT NULL,
    meta TEXT,
    PRIMARY KEY (guildaId, slot)
);
CREATE TABLE guilda_bau_log (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    guildaId INTEGER NOT NULL,
    quando INTEGER NOT NULL,
    persId INTEGER,
    persNome TEXT,
    acao TEXT NOT NULL,
    itemId TEXT,
    qtd INTEGER
);
CREATE INDEX guilda_bau_log_g ON guilda_bau_log (guildaId, id);
CREATE TABLE guilda_contrib (
    persId INTEGER PRIMARY KEY REFERENCES personagens(id) ON DELETE CASCADE,
    guildaId INTEGER NOT NULL,
    total REAL NOT NULL DEFAULT 0,
    semana REAL NOT NULL DEFAULT 0,
    semanaId INTEGER,
    hoje REAL NOT NULL DEFAULT 0,
    dia TEXT,
    moedas REAL NOT NULL DEFAULT 0
);
CREATE INDEX guilda_contrib_g ON guilda_contrib (guildaId);
CREATE TABLE denuncias (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    quando INTEGER NOT NULL,
    deId INTEGER,
    deNome TEXT,
    deContaId INTEGER,
    alvoId INTEGER,
    alvoNome TEXT,
    alvoContaId INTEGER,
    motivo TEXT NOT NULL,
    texto TEXT,
    provas TEXT,
    estado TEXT NOT NULL DEFAULT 'aberta',
    resolvidoPor TEXT,
    resolvidoEm INTEGER,
    nota TEXT
);
CREATE INDEX denuncias_estado ON denuncias (estado, id);
CREATE TABLE trocas (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    quando INTEGER NOT NULL,
    aId INTEGER NOT NULL,
    bId INTEGER NOT NULL,
    deA TEXT NOT NULL,
    deB TEXT NOT NULL
);
CREATE TABLE juri_fila (
    persId INTEGER PRIMARY KEY REFERENCES personagens(id) ON DELETE CASCADE,
    desde INTEGER NOT NULL
);
CREATE TABLE julgamentos (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    quando INTEGER NOT NULL,
    reuId INTEGER,
    reuNome TEXT,
    juizId INTEGER,
    juizNome TEXT,
    jurados TEXT,
    resultado TEXT NOT NULL,
    penaMin INTEGER NOT NULL DEFAULT 0,
    subornoBronze INTEGER NOT NULL DEFAULT 0,
    subornoItens TEXT,
    subornoAceito INTEGER NOT NULL DEFAULT 0,
    cidade TEXT
);
CREATE INDEX julgamentos_juiz ON julgamentos (juizId);
CREATE TABLE chao_itens (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    mapa TEXT NOT NULL,
    x REAL NOT NULL,
    y REAL NOT NULL,
    itemId TEXT NOT NULL,
    qtd INTEGER NOT NULL,
    meta TEXT,
    deId INTEGER,
    deNome TEXT,
    criado INTEGER NOT NULL,
    vence INTEGER NOT NULL,
    agua INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX chao_itens_mapa ON chao_itens (mapa);
CREATE TABLE fazendas (
    id TEXT PRIMARY KEY,
    donoId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    donoNome TEXT NOT NULL,
    kind TEXT NOT NULL,
    x INTEGER NOT NULL,
    y INTEGER NOT NULL,
    size INTEGER NOT NULL,
    dados TEXT NOT NULL,
    criado INTEGER NOT NULL
);
CREATE INDEX fazendas_dono ON fazendas (donoId);
CREATE TABLE fazenda_lotes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    fazendaId TEXT NOT NULL,
    vendedorId INTEGER NOT NULL,
    vendedorNome TEXT NOT NULL,
    minimo INTEGER NOT NULL,
    inicio INTEGER NOT NULL,
    ate INTEGER NOT NULL,
    estado TEXT NOT NULL
);
CREATE TABLE fazenda_lances (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    loteId INTEGER NOT NULL REFERENCES fazenda_lotes(id),
    compradorId INTEGER NOT NULL,
    nome TEXT NOT NULL,
    valor INTEGER NOT NULL,
    t INTEGER NOT NULL
);
CREATE INDEX fazenda_lances_lote ON fazenda_lances (loteId, valor);
CREATE TABLE correio (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    deId INTEGER NOT NULL,                      -- 0: a letter of the game itself
    deNome TEXT NOT NULL,
    paraId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    paraNome TEXT NOT NULL,
    assunto TEXT NOT NULL,
    texto TEXT NOT NULL DEFAULT '',
    anexos TEXT,
    ouro INTEGER NOT NULL DEFAULT 0,
    criado INTEGER NOT NULL,
    expira INTEGER NOT NULL,
    lida INTEGER NOT NULL DEFAULT 0,
    retirada INTEGER NOT NULL DEFAULT 0,
    apagada INTEGER NOT NULL DEFAULT 0,
    devolvida INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX correio_para ON correio (paraId, apagada);
CREATE INDEX correio_de ON correio (deId, criado);
CREATE INDEX correio_expira ON correio (apagada, expira);
CREATE TABLE bloqueios (
    persId INTEGER NOT NULL REFERENCES personagens(id) ON DELETE CASCADE,
    bloqueadoId INTEGER NOT NULL,
    desde INTEGER NOT NULL,
    PRIMARY KEY (persId, bloqueadoId)
);
CREATE INDEX bloqueios_quem ON bloqueios (bloqueadoId);
CREATE TABLE reportes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    quando INTEGER NOT NULL,
    contaId INTEGER,
    persId INTEGER,
    persNome TEXT,
    tipo TEXT NOT NULL,
    texto TEXT NOT NULL,
    onde TEXT,
    estado TEXT NOT NULL DEFAULT 'aberto',
    nota TEXT,
    resolvidoPor TEXT,
    resolvidoEm INTEGER
);
CREATE INDEX reportes_estado ON reportes (estado, id);
)sql"},

    // Plants outside of farms.
    {2, R"sql(
CREATE TABLE IF NOT EXISTS plantas_publicas (
    k TEXT PRIMARY KEY,
    rec TEXT NOT NULL,
    donoId INTEGER,
    criado INTEGER NOT NULL
);
)sql"},

    // Guilds own farms and build together.
    {3, R"sql(
ALTER TABLE fazendas ADD COLUMN guildaId INTEGER;
UPDATE fazendas SET guildaId = json_extract(dados, '$.guildId')
    WHERE json_valid(dados) AND json_extract(dados, '$.guildId') IS NOT NULL;
CREATE INDEX fazendas_guilda ON fazendas (guildaId);
CREATE TABLE obras_guilda (
    id TEXT PRIMARY KEY,
    guildaId INTEGER NOT NULL UNIQUE REFERENCES guildas(id) ON DELETE CASCADE,
    dados TEXT NOT NULL,
    criado INTEGER NOT NULL
);
)sql"},

    // The chest on the guild's farm.
    {4, R"sql(
CREATE TABLE guilda_bau_faz (
    guildaId INTEGER NOT NULL REFERENCES guildas(id) ON DELETE CASCADE,
    slot INTEGER NOT NULL,
    itemId TEXT NOT NULL,
    qtd INTEGER NOT NULL,
    meta TEXT,
    PRIMARY KEY (guildaId, slot)
);
CREATE TABLE guilda_bau_faz_log (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    guildaId INTEGER NOT NULL,
    quando INTEGER NOT NULL,
    persId INTEGER,
    persNome TEXT,
    acao TEXT NOT NULL,
    itemId TEXT,
    qtd INTEGER
);
CREATE INDEX guilda_bau_faz_log_g ON guilda_bau_faz_log (guildaId, id);
)sql"},

    // Diamonds and the battle pass.
    {5, R"sql(
ALTER TABLE contas ADD COLUMN diamantes INTEGER NOT NULL DEFAULT 0;
CREATE TABLE passe_jogador (
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    nivel INTEGER NOT NULL DEFAULT 0,
    xp INTEGER NOT NULL DEFAULT 0,
    xpTotal INTEGER NOT NULL DEFAULT 0,
    extras INTEGER NOT NULL DEFAULT 0,
    extrasPagos INTEGER NOT NULL DEFAULT 0,
    premium INTEGER NOT NULL DEFAULT 0,
    premiumQuando INTEGER,
    comprados INTEGER NOT NULL DEFAULT 0,
    criado INTEGER NOT NULL,
    PRIMARY KEY (persId, temporada)
);
CREATE TABLE passe_resgates (
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    nivel INTEGER NOT NULL,
    trilha TEXT NOT NULL,
    quando INTEGER NOT NULL,
    PRIMARY KEY (persId, temporada, nivel, trilha)
);
CREATE TABLE passe_missoes (
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    tipo TEXT NOT NULL,
    periodo INTEGER NOT NULL,
    slot INTEGER NOT NULL,
    missaoId TEXT NOT NULL,
    prog INTEGER NOT NULL DEFAULT 0,
    extra TEXT,
    feita INTEGER NOT NULL DEFAULT 0,
    quando INTEGER,
    PRIMARY KEY (persId, temporada, tipo, periodo, slot)
);
CREATE TABLE passe_atividade (
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    janela INTEGER NOT NULL,
    acoes INTEGER NOT NULL DEFAULT 0,
    pago INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (persId, temporada, janela)
);
CREATE TABLE passe_compras (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    quando INTEGER NOT NULL,
    tipo TEXT NOT NULL,
    niveis INTEGER NOT NULL DEFAULT 0,
    diamantes INTEGER NOT NULL DEFAULT 0
);
CREATE TABLE passe_historico (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    persId INTEGER NOT NULL,
    temporada TEXT NOT NULL,
    quando INTEGER NOT NULL,
    tipo TEXT NOT NULL,
    xp INTEGER NOT NULL DEFAULT 0,
    detalhe TEXT
);
CREATE INDEX passe_historico_p ON passe_historico (persId, temporada, id);
)sql"},
    // The log is read by type and time, and who logs in is looked for among his own sessions.
    {6, R"sql(
CREATE INDEX IF NOT EXISTS registros_tipo ON registros (tipo, quando);
CREATE INDEX IF NOT EXISTS sessoes_conta ON sessoes (contaId);
)sql"},
    // Whoever logs in sees his characters; with an account goes all that points to it. Without these every
    // character there is would be read for it.
    {7, R"sql(
CREATE INDEX IF NOT EXISTS personagens_conta ON personagens (contaId);
CREATE INDEX IF NOT EXISTS amigos_amigo ON amigos (amigoId);
CREATE INDEX IF NOT EXISTS amigos_pedidos_para ON amigos_pedidos (paraId);
CREATE INDEX IF NOT EXISTS guildas_lider ON guildas (liderId);
)sql"},
    // An administrator looks for somebody by name, and reads what one player did. The shipped table from which
    // an edit began tells later what he has changed in it.
    {8, R"sql(
CREATE INDEX IF NOT EXISTS personagens_busca ON personagens (atualizado, apagado, nome, contaId);
CREATE INDEX IF NOT EXISTS registros_conta ON registros (contaId, quando);
CREATE INDEX IF NOT EXISTS contas_banidas ON contas (id) WHERE bloqueado = 1;
ALTER TABLE dados_jogo ADD COLUMN semente TEXT;
)sql"},
    // When the sewer opens next.
    {9, R"sql(
CREATE TABLE IF NOT EXISTS esgoto_estado (id INTEGER PRIMARY KEY CHECK (id = 1), json TEXT NOT NULL);
)sql"},
    // Deleted heroes judge nobody.
    {1001, R"sql(
DELETE FROM juri_fila WHERE persId IN (SELECT id FROM personagens WHERE apagado = 1);
CREATE INDEX juri_fila_ordem ON juri_fila (desde, persId);
)sql"},

    // Nor do they take others' places in a guild, or win land: bidding for it begins anew.
    {1002, R"sql(
DELETE FROM guilda_membros WHERE persId IN (SELECT id FROM personagens WHERE apagado = 1)
    AND persId NOT IN (SELECT liderId FROM guildas);
DELETE FROM fazenda_lances WHERE loteId IN (
    SELECT l.id FROM fazenda_lotes l WHERE l.estado = 'aberto' AND (
        SELECT compradorId FROM fazenda_lances WHERE loteId = l.id ORDER BY valor DESC, id LIMIT 1
    ) NOT IN (SELECT id FROM personagens WHERE apagado = 0));
CREATE INDEX fazenda_lotes_abertos ON fazenda_lotes (id) WHERE estado = 'aberto';
)sql"},
};

}  // namespace

// The view points into the constant array, so nothing is copied and it stays valid as long as the
// program runs. Two steps need care. Step 3 asks json_valid first, because json_extract raises an
// error on malformed text. Step 1002 keeps deleted heroes who still lead a guild among its
// members, and judges an open lot by its best bid, the older one on a tie: when a deleted hero bid
// 500 and a living one 400, both bids go; when the living one leads, all bids stay, the deleted
// hero's too.
std::span<const Migracao> migracoes() { return MIGRACOES; }
