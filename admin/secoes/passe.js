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
    let atual = null;

    async function buscar() {
      atual = await linha.pedir("admin:passe:ver");
      const {temporada: t, totais} = atual;
      const cartao = (valor, texto) => h("div", {className: "cartao"}, h("b", {}, valor), texto);
      por(resumo, [cartao(FASES[atual.fase], t.nome), cartao(numero(atual.dia + 1), `dia de ${numero(t.dias || 30)}`),
        cartao(numero(totais.jogadores), "jogadores"), cartao(numero(totais.premium), "com Premium"),
        cartao(numero(totais.niveisComprados), "níveis comprados"), cartao(numero(atual.diamantesGastos), "diamantes gastos")]);
      por(ligar, botao(atual.ativo ? "Desligar o passe" : "Ligar o passe", async () => {
        await linha.pedir("admin:passe:config", {ativo: !atual.ativo});
        await buscar();
      }));
      // What he has written and not sent yet stays.
      por(corpo, [regras, seguinte].map((fazer, i) => (corpo.children[i]?.pendente() ? corpo.children[i] : fazer())));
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
      const valores = () => ({temporada: lidos(quais), xp: lidos(ganhos)});
      const rotulo = (k) => [...quais, ...ganhos].find(([outra]) => outra === k)[1].linha.textContent;
      let lido = valores();
      const e = h("div", {}, h("h3", {}, "Esta temporada"), [...quais, ...ganhos].map(([, c]) => c.linha),
        botao("Mudar as regras", async () => {
          const mudou = diferenca(lido, valores()) || {}, agora = await linha.pedir("admin:passe:ver");
          await porCima(mudancas(mudou, agora, lido, []).map((m) => ({...m, onde: rotulo(m.onde.split(" / ")[1])})));
          const {totalCusto} = await linha.pedir("admin:passe:config", mudou);
          avisar(`Mudou para todos. Todos os níveis custam ${numero(totalCusto)} diamantes.`);
          lido = valores();
          await buscar();
        }, "ouro"));
      e.pendente = () => !igual(lido, valores());
      return e;
    }

    function seguinte() {
      const guardada = (r) => r.proxima?.niveis && r.proxima;
      let lida = guardada(atual) || {nome: "", inicio: "", dias: atual.temporada.dias || 30, niveis: atual.niveis};
      const proxima = structuredClone(lida);
      const titulo = campoDe("Nome da próxima", "text", proxima.nome);
      const inicio = campoDe("Começa em", "date", proxima.inicio), dias = campoDe("Dura, em dias", "number", proxima.dias);
      const niveis = h("div", {className: "premios"});
      const mostrar = () => por(niveis, [["Nível", "Grátis", "Premium"].map((t) => h("span", {className: "suave"}, t)),
        proxima.niveis.map((n) => [h("b", {}, n.n), ["g", "p"].map((trilha) =>
          h("button", {type: "button", className: "botao fino", "aria-label": `Prêmio ${n.n} ${trilha === "g" ? "grátis" : "premium"}`,
            onclick: () => trocar(n, trilha, mostrar)}, premio(n[trilha])))])]);
      mostrar();
      const minha = () => Object.assign(proxima, {nome: titulo.e.value, inicio: inicio.e.value, dias: +dias.e.value});
      const emTexto = (p) => [["Nome", p.nome], ["Começa em", p.inicio], ["Dias", String(p.dias)], ...p.niveis.flatMap((n) =>
        [["g", "grátis"], ["p", "Premium"]].map(([k, trilha]) => [`Nível ${n.n} · ${trilha}`, `${n[k]?.nome} × ${n[k]?.qtd || 1}`]))];
      const e = h("div", {}, h("h3", {}, "Próxima temporada"), titulo.linha, inicio.linha, dias.linha,
        h("div", {className: "acoes"},
          botao("Guardar a próxima", async () => {
            const agora = guardada(await linha.pedir("admin:passe:ver")) || lida;
            const [era, antes, depois] = [lida, agora, minha()].map(emTexto);
            await porCima(era.map(([onde, v], i) => ({onde, antes: antes[i][1], depois: depois[i][1],
              deOutro: v !== depois[i][1] && mudouPara(v, antes[i][1])})));
            await linha.pedir("admin:passe:proxima", {proxima: juntar(lida, minha(), agora)});
            avisar("Guardada. Ela começa quando você mandar.");
            lida = structuredClone(minha());
            await buscar();
          }, "ouro"),
          guardada(atual) && botao("Começar a próxima", comecar, "perigo")),
        h("details", {}, h("summary", {}, "Prêmios, nível a nível", h("b", {}, proxima.niveis.length)), niveis));
      e.pendente = () => !igual(lida, minha());
      return e;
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

    async function comecar() {
      atual = await linha.pedir("admin:passe:ver");  // somebody else may have prepared another one
      if (!atual.proxima?.niveis) throw new Error("Outro administrador já começou a próxima temporada.");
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

    return {abrir: buscar, pendente: () => [...corpo.children].some((e) => e.pendente())};
  },
});
