"use strict";
// What happens at fixed or hidden hours: the arena's games, and the merchant in the sewers. An operator may call
// either at once.
secao({
  id: "eventos",
  nome: "Eventos",
  montar(lugar) {
    const A_CADA_MS = 3000;
    const fases = {fechado: "fechado", inscricao: "inscrições abertas", contagem: "começando", jogando: "em jogo",
      oculto: "ninguém achou ainda", achado: "aberto a todos"};
    const arena = h("div", {className: "fichas"}), esgoto = h("div", {className: "fichas"});
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Arena")), arena,
      h("div", {className: "barra"}, h("h2", {}, "Comerciante ilegal")), esgoto,
    ]);
    const ficha = (titulo, fase, linhas, botoes) =>
      h("section", {className: "ficha"}, h("h3", {}, titulo, " ", selo(fases[fase] || fase, fase === "fechado" ? "" : "bom")),
        linhas.filter(Boolean).map((l) => h("p", {}, l)), h("div", {className: "acoes"}, botoes));
    const fazer = (tipo, dados, texto) => async () => {
      await linha.pedir(tipo, dados);
      avisar(texto);
      await buscar();
    };

    // Whom nobody waits for, an operator lets sign up for a while.
    function abrirAgora(ev) {
      const seg = h("input", {type: "number", min: 1, value: 120, required: true});
      perguntar(`Abrir ${ev.nome}`, [
        campo("Segundos para se inscrever", seg),
        ev.fase === "jogando" && h("p", {}, "O jogo de agora termina antes, com os prêmios."),
      ], "Abrir", fazer("evento:forcar", {tipo: ev.tipo, get inscricaoSeg() { return +seg.value; }}, "As inscrições estão abertas."));
    }

    const deArena = (ev) => ficha(ev.nome, ev.fase, [
      `Todo dia às ${ev.horario}`,
      ev.fase !== "fechado" && `Até ${hora(ev.ate)}: ${quantos(ev.inscritos, "inscrito", "inscritos")}, ` +
        `${numero(ev.jogadores)} em campo`,
      ev.fase === "jogando" && ev.placar && `Vermelho ${ev.placar.vermelho} × ${ev.placar.azul} Azul`,
    ], [
      botao("Abrir agora", () => abrirAgora(ev), "ouro"),
      ev.fase === "jogando" && botao("Terminar", fazer("evento:terminar", {tipo: ev.tipo}, "Terminou, com os prêmios.")),
    ]);

    function doEsgoto({ev, fila}) {
      const acao = (qual, texto) => fazer("esgoto:admin", {acao: qual}, texto);
      return ficha(ev ? `Esgoto em ${ev.continente}` : "Nenhum esgoto agora", ev ? ev.fase : "fechado", [
        ev && `Perto de ${ev.tx}, ${ev.ty}; ${quantos(ev.dentro.length, "jogador", "jogadores")} lá dentro; ` +
          `${quantos(ev.loja.filter((o) => o.qtd > 0).length, "oferta resta", "ofertas restam")}`,
        fila.length > 0 && `Os próximos aparecem em ${fila.map(data).join(" e ")}`,
      ], [
        botao(ev ? "Trocar por outro" : "Aparecer agora", acao("aparecer", "Apareceu."), "ouro"),
        ev?.fase === "achado" && botao("Fechar a entrada", acao("fechar", "Ninguém mais entra.")),
        ev && botao("Encerrar", acao("encerrar", "O comerciante se foi.")),
      ]);
    }

    async function buscar() {
      const [eventos, merc] = await Promise.all([linha.pedir("evento:estado"), linha.pedir("esgoto:admin", {acao: "estado"})]);
      por(arena, eventos.l.map(deArena));
      por(esgoto, doEsgoto(merc));
    }

    let relogio = 0;
    return {
      abrir() {
        clearInterval(relogio);
        relogio = setInterval(() => document.hidden || !linha.conta || document.querySelector("dialog[open]") ||
          buscar().catch(() => {}), A_CADA_MS);
        return buscar();
      },
      fechar: () => clearInterval(relogio),
    };
  },
});
