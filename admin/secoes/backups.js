"use strict";
// Copies of the whole database: to download, and to bring the players back from.
secao({
  id: "backups",
  nome: "Backups",
  montar(lugar) {
    const tipos = {auto: "automático", manual: "manual", "antes-do-reset": "antes de um reset",
      "antes-de-restaurar": "antes de restaurar"};
    const tabela = new Tabela({
      chave: (l) => l.arquivo,
      altura: 44,
      vazio: "Nenhum backup ainda.",
      colunas: [
        {id: "quando", nome: "Quando", largura: "minmax(88px, 1.4fr)", valor: (l) => l.quando,
          celula: (l) => h("span", {title: l.arquivo}, (telefone() ? hora : data)(l.quando))},
        {id: "tipo", nome: "Tipo", largura: "minmax(100px, 1fr)", valor: (l) => tipos[l.tipo] || l.tipo, larga: true},
        {id: "bytes", nome: "Tamanho", largura: "90px", num: true, valor: (l) => l.bytes, celula: (l) => bytes(l.bytes)},
        {id: "acoes", nome: "", largura: "178px", valor: () => "",
          celula: (l) => [botao("Baixar", () => baixar(l.arquivo), "fino"),
            botao("Restaurar", () => restaurar(l), "fino")]},
      ],
    });
    const resumo = h("div", {className: "cartoes"});
    const regra = h("p", {className: "suave"});
    const falha = h("p", {className: "erro", role: "alert", hidden: true});
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Backups"),
        botao("Fazer backup agora", async () => {
          try {
            const r = await linha.pedir("admin:backupFazer");
            avisar(`Backup pronto: ${bytes(r.bytes)}.`);
          } finally {
            await buscar();
          }
        }, "ouro"),
        botao("Apagar todos os jogadores…", () => resetar(), "perigo")),
      falha, resumo, regra, tabela.e,
    ]);

    async function buscar() {
      const r = await linha.pedir("admin:backups");
      tabela.por(r.backups);
      const nomes = {contas: "contas", personagens: "personagens", itens: "itens guardados", guildas: "guildas",
        fazendas: "fazendas", leilao: "anúncios", correio: "cartas"};
      por(resumo, Object.entries(nomes).map(([k, v]) =>
        h("div", {className: "cartao"}, h("b", {}, numero(r.jogadores[k])), h("span", {}, v))));
      falha.hidden = !r.falha && !r.discoCheio;
      falha.textContent =
        (r.discoCheio ? "O disco do servidor está cheio: libere espaço, ou o jogo para. " : "") +
        (r.falha ? `O último backup não foi feito (${data(r.falha.quando)}): ${r.falha.detalhe}.` : "");
      regra.textContent = (r.ocupado ? `O servidor está ${r.ocupado}. ` : "") +
        (r.intervaloMin > 0 ? `Um backup a cada ${numero(r.intervaloMin)} min; ` : "Sem backups automáticos; ") +
        `todos ficam por ${numero(r.manterHoras)} h, depois um por dia por ${numero(r.manterDias)} dias. Pasta: ${r.pasta}` +
        (r.livres === null ? "" : ` (${bytes(r.livres)} livres)`);
    }

    const gente = ({contas, personagens}) =>
      `${quantos(contas, "conta", "contas")}, ${quantos(personagens, "personagem", "personagens")}`;

    async function baixar(arquivo) {
      const {link} = await linha.pedir("admin:backupBaixar", {arquivo});
      h("a", {href: link, download: arquivo}).click();
    }

    // What cannot be taken back with a click wants its words typed.
    function confirmar(titulo, texto, palavras, fazer) {
      const e = h("input", {autocomplete: "off", spellcheck: false, oninput: () => (certo.disabled = e.value !== palavras)});
      const {certo} = perguntar(titulo, [texto.map((t) => h("p", {}, t)), campo(`Para confirmar, escreva ${palavras}`, e)],
        titulo, () => fazer(e.value), "perigo");
      certo.disabled = true;
    }

    function restaurar(l) {
      confirmar("Restaurar os jogadores", [
        `Contas e personagens voltam a ser o que eram em ${data(l.quando)}. O que aconteceu depois se perde.`,
        "Antes disso o servidor faz um backup de agora, e todos são desconectados.",
      ], "RESTAURAR", async (palavras) => {
        const r = await linha.pedir("admin:restaurarJogadores", {arquivo: l.arquivo, confirmar: palavras});
        avisar(`Restaurados: ${gente(r.restaurado)}.`);
        await buscar();
      });
    }

    function resetar() {
      confirmar("Apagar todos os jogadores", [
        "Todas as contas e todos os personagens são apagados, menos as contas de administração.",
        "Antes disso o servidor faz um backup de agora, e todos são desconectados.",
      ], "RESETAR JOGADORES", async (palavras) => {
        const r = await linha.pedir("admin:resetJogadores", {confirmar: palavras});
        avisar(`Apagados: ${gente(r.apagado)}.`);
        await buscar();
      });
    }
    return {abrir: buscar};
  },
});
