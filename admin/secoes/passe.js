"use strict";
// The season of the pass: how it goes, what it costs, and the next one, which is prepared here and started when this one
// is over.
secao({
  id: "passe",
  nome: "Passe",
  montar(lugar) {
    const FASES = {desligado: "Desligado", antes: "Ainda não começou", ativa: "Aberta", resgate: "Só resgate", encerrada: "Encerrada"};
    const corpo = h("div", {className: "cartazes"});
    const resumo = h("div", {className: "cartoes"}), ligar = h("span");
    por(lugar, [h("div", {className: "barra"}, h("h2", {}, "Passe"), ligar), resumo, corpo]);
    let atual = null, proxima = null;

    async function buscar() {
      atual = await linha.pedir("admin:passe:ver");
      const {temporada: t, totais} = atual;
      proxima = atual.proxima?.niveis ? structuredClone(atual.proxima)
        : {nome: "", inicio: "", dias: t.dias || 30, niveis: structuredClone(atual.niveis)};
      const cartao = (valor, texto) => h("div", {className: "cartao"}, h("b", {}, valor), texto);
      por(resumo, [cartao(FASES[atual.fase], t.nome), cartao(numero(atual.dia + 1), `dia de ${numero(t.dias || 30)}`),
        cartao(numero(totais.jogadores), "jogadores"), cartao(numero(totais.premium), "com Premium"),
        cartao(numero(totais.niveisComprados), "níveis comprados"), cartao(numero(atual.diamantesGastos), "diamantes gastos")]);
      por(ligar, botao(atual.ativo ? "Desligar o passe" : "Ligar o passe", async () => {
        await linha.pedir("admin:passe:config", {ativo: !atual.ativo});
        await buscar();
      }));
      por(corpo, [regras(), seguinte()]);
    }

    const campoDe = (texto, tipo, valor, mais = {}) => {
      const e = h("input", {type: tipo, value: valor ?? "", required: true, ...mais});
      return {e, linha: campo(texto, e)};
    };

    function regras() {
      const {temporada: t, xp} = atual;
      const quais = [["nome", "Nome", "text"], ["inicio", "Primeiro dia", "date"], ["dias", "Dias", "number"],
        ["premiumPreco", "Premium, em diamantes", "number"], ["compraBase", "Custo do 1º nível, em diamantes", "number"],
        ["compraPasso", "Aumento por nível", "number"], ["compraTeto", "Teto da soma dos níveis", "number"],
        ["xpNivel", "XP por nível", "number"], ["extraXp", "XP do nível extra", "number"],
        ["extraOuro", "Ouro do nível extra", "number"]].map(([k, texto, tipo]) => [k, campoDe(texto, tipo, t[k])]);
      const ganhos = [["diaria", "XP de uma diária"], ["semanal", "XP de uma semanal"], ["desafio", "XP do desafio"]]
        .map(([k, texto]) => [k, campoDe(texto, "number", xp[k])]);
      const lidos = (l) => Object.fromEntries(l.filter(([, c]) => c.e.value).map(([k, c]) => [k, c.e.type === "number" ? +c.e.value : c.e.value]));
      return h("div", {}, h("h3", {}, "Esta temporada"), [...quais, ...ganhos].map(([, c]) => c.linha),
        botao("Mudar as regras", async () => {
          const {totalCusto} = await linha.pedir("admin:passe:config", {temporada: lidos(quais), xp: lidos(ganhos)});
          avisar(`Mudou para todos. Todos os níveis custam ${numero(totalCusto)} diamantes.`);
          await buscar();
        }, "ouro"));
    }

    function seguinte() {
      const titulo = campoDe("Nome da próxima", "text", proxima.nome);
      const inicio = campoDe("Começa em", "date", proxima.inicio), dias = campoDe("Dura, em dias", "number", proxima.dias);
      const niveis = h("div", {className: "premios"});
      const mostrar = () => por(niveis, [["Nível", "Grátis", "Premium"].map((t) => h("span", {className: "suave"}, t)),
        proxima.niveis.map((n) => [h("b", {}, n.n), ["g", "p"].map((trilha) =>
          h("button", {type: "button", className: "botao fino", "aria-label": `Prêmio ${n.n} ${trilha === "g" ? "grátis" : "premium"}`,
            onclick: () => trocar(n, trilha, mostrar)}, premio(n[trilha])))])]);
      mostrar();
      return h("div", {}, h("h3", {}, "Próxima temporada"), titulo.linha, inicio.linha, dias.linha,
        h("div", {className: "acoes"},
          botao("Guardar a próxima", async () => {
            Object.assign(proxima, {nome: titulo.e.value, inicio: inicio.e.value, dias: +dias.e.value});
            await linha.pedir("admin:passe:proxima", {proxima});
            avisar("Guardada. Ela começa quando você mandar.");
            await buscar();
          }, "ouro"),
          atual.proxima?.niveis && botao("Começar a próxima", comecar, "perigo")),
        h("details", {}, h("summary", {}, "Prêmios, nível a nível", h("b", {}, proxima.niveis.length)), niveis));
    }

    const premio = (p) => (p ? [imagem(p.icone), nome(p.nome), p.qtd > 1 && h("span", {}, "× " + numero(p.qtd))] : "—");

    // A prize that people choose by its name: gold, diamonds or a thing.
    function trocar(nivel, trilha, depois) {
      const velho = nivel[trilha] || {};
      let novo = {...velho};
      const qtd = h("input", {type: "number", min: 1, value: velho.qtd || 1, required: true});
      const qual = h("div", {className: "escolhido"});
      const escolher = (p) => ((novo = p), por(qual, [imagem(p.icone), nome(p.nome)]));
      escolher(novo);
      // Gold and diamonds look as they do in this season.
      const como = (tipo) => atual.niveis.flatMap((n) => [n.g, n.p]).find((p) => p?.tipo === tipo);
      const procurar = procurarItem("Ou procure um item", async (id) => {
        const item = (await catalogo.itens())[id];
        escolher({tipo: "item", item: id, nome: item.name, icone: item.icon, rar: item.rarity || "Comum"});
        procurar.limpar();
      });
      perguntar(`Nível ${nivel.n} · ${trilha === "g" ? "grátis" : "Premium"}`, [
        h("div", {className: "barra"}, qual, campo("Quantos", qtd)),
        h("div", {className: "atalhos"}, [["Ouro", "ouro"], ["Diamantes", "diamante"]].map(([rotulo, tipo]) =>
          h("button", {type: "button", onclick: () => escolher({...como(tipo), tipo, nome: rotulo})}, rotulo))),
        procurar,
      ], "Trocar", () => {
        nivel[trilha] = {...novo, qtd: +qtd.value};
        depois();
      });
    }

    function comecar() {
      const aberta = atual.fase === "ativa" || atual.fase === "resgate";
      perguntar("Começar a próxima temporada?", [
        h("p", {}, `Todos recomeçam do nível 0 em “${atual.proxima.nome}”.`),
        aberta && h("p", {className: "erro"}, `“${atual.temporada.nome}” ainda está aberta: quem não resgatou perde os prêmios.`),
      ], "Começar", async () => {
        await linha.pedir("admin:passe:ativarProxima", {forcar: aberta});
        avisar("A nova temporada vale para todos.");
        await buscar();
      }, "perigo");
    }

    return {abrir: buscar};
  },
});
