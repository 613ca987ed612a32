"use strict";
// What an administrator may change of a character: the buttons on its page, and the questions behind them. `depois`
// runs when something has changed.
const edicoes = {
  botoes(r, depois) {
    const {personagem: p, skinTestador: skin} = r;
    // He may have earned, spent or learned something since his page was opened.
    const ja = (perguntar) => async () => perguntar(await linha.pedir("admin:personagem", {id: p.id}));
    return h("div", {className: "acoes"},
      botao("Dar item", () => this.darItem(p, depois), "ouro"),
      botao("Montar equipamento", () => this.darEquip(p, depois), "ouro"),
      botao("Ouro", ja((r) => this.ouro(r.personagem, r.character, depois))),
      botao("Nível", ja((r) => this.nivel(r.personagem, depois))),
      botao("Diamantes", ja((r) => this.diamantes(r.personagem, depois))),
      botao("Passe", () => this.passe(p, depois)),
      botao("É gente?", async () => {
        await linha.pedir("admin:antibot", {id: p.id});
        avisar("Ele responde à verificação assim que coletar, pescar ou caçar.");
      }),
      botao("Profissões", ja((r) => this.profissao(r, depois))),
      r.titulosAdmin.length > 0 && botao("Títulos", () => this.titulos(r, depois)),
      skin.existe && botao(skin.tem ? "Tirar traje de testador" : "Dar traje de testador", async () => {
        await linha.pedir("admin:skinTestador", {id: p.id, dar: !skin.tem});
        avisar(skin.tem ? "O traje foi retirado." : "O traje está na mochila dele.");
        depois();
      }));
  },

  darItem(p, depois) {
    let escolhido = null;
    const qual = h("div", {className: "escolhido"}, h("span", {className: "suave"}, "Procure o item abaixo."));
    const qtd = h("input", {type: "number", min: 1, max: 9999, value: 1, required: true});
    const escolher = async (id) => {
      const item = (await catalogo.itens())[id];
      escolhido = id;
      certo.disabled = false;
      por(qual, [imagem(item.icon), nome(item.name)]);
      procurar.limpar();
    };
    const procurar = procurarItem("Nome do item", escolher);
    const {certo} = perguntar(`Dar item a ${p.nome}`, [
      h("div", {className: "barra"}, qual, campo("Quantos", qtd)),
      procurar,
    ], "Dar", async () => {
      const r = await linha.pedir("admin:darItem", {id: p.id, itemId: escolhido, qtd: +qtd.value});
      if (r.sobrou) avisar(`Só ${numero(r.entregues)} couberam: faltou lugar para ${numero(r.sobrou)}.`, "ruim");
      else avisar("Está na mochila dele.");
      depois();
    });
    certo.disabled = true;
  },

  tirar(p, coisa, texto, depois) {
    const qtd = h("input", {type: "number", min: 1, max: coisa.qty || 1, value: coisa.qty || 1, required: true});
    perguntar(`Tirar de ${p.nome}`, [
      h("p", {}, h("b", {}, texto)),
      coisa.qty > 1 ? campo(`Quantos, de ${numero(coisa.qty)}`, qtd) : h("p", {}, "Some da bolsa dele, e não volta sozinho."),
    ], "Tirar", async () => {
      await linha.pedir("admin:tirarItem", {id: p.id, lugar: coisa.lugar, slot: coisa.slot, itemId: coisa.id,
        meta: coisa.meta, qtd: +qtd.value});
      avisar("Tirado.");
      depois();
    }, "perigo");
  },

  ouro(p, ch, depois) {
    const quanto = h("input", {type: "number", min: 0, step: 1, value: ch.currency?.bronze || 0, required: true});
    perguntar(`Ouro de ${p.nome}`, [
      campo("Ouro na mochila dele, a partir de agora", quanto),
      h("p", {className: "suave"}, "O que ele tem no banco não muda."),
    ], "Mudar", async () => {
      await linha.pedir("admin:dinheiro", {id: p.id, bronze: +quanto.value});
      avisar(`Ele tem ${numero(+quanto.value)} de ouro.`);
      depois();
    });
  },

  nivel(p, depois) {
    const nivel = h("input", {type: "number", min: 1, step: 1, value: p.nivel, required: true});
    perguntar(`Nível de ${p.nome}`, [campo("Nível; a experiência recomeça do zero", nivel)], "Mudar", async () => {
      await linha.pedir("admin:nivel", {id: p.id, nivel: +nivel.value});
      avisar(`Ele está no nível ${numero(+nivel.value)}.`);
      depois();
    });
  },

  diamantes(p, depois) {
    const quantos = h("input", {type: "number", min: 0, step: 1, value: p.diamantes || 0, required: true});
    perguntar(`Diamantes da conta de ${p.nome}`, [campo("Diamantes, a partir de agora", quantos)], "Mudar", async () => {
      await linha.pedir("admin:diamantes", {id: p.id, diamantes: +quantos.value});
      avisar(`A conta tem ${numero(+quantos.value)} diamantes.`);
      depois();
    });
  },

  passe(p, depois) {
    const nivel = h("input", {type: "number", min: 0, step: 1, placeholder: "como está"});
    const premium = escolha([["", "como está"], ["1", "com Premium"], ["0", "sem Premium"]], "");
    perguntar(`Passe de ${p.nome}`, [campo("Nível nesta temporada", nivel), campo("Trilha", premium)], "Mudar", async () => {
      await linha.pedir("admin:passe:jogador",
        {id: p.id, ...(nivel.value && {nivel: +nivel.value}), ...(premium.value && {premium: premium.value === "1"})});
      avisar("Mudou. Os prêmios esperam por ele.");
      depois();
    });
  },

  profissao({personagem: p, character: ch, profsLista}, depois) {
    const tem = (id) => ch.professions?.[id]?.level || 1;
    const nivel = h("input", {type: "number", min: 1, step: 1, value: tem(profsLista[0]?.id), required: true});
    const qual = escolha([...profsLista.map((f) => [f.id, f.name]), ["*", "Todas"]], profsLista[0]?.id,
      (id) => (nivel.value = tem(id)));
    perguntar(`Profissões de ${p.nome}`, [campo("Profissão", qual), campo("Nível", nivel)], "Mudar", async () => {
      await linha.pedir("admin:profissao", {id: p.id, prof: qual.value, nivel: +nivel.value});
      avisar("Ele já sabe.");
      depois();
    });
  },

  titulos({personagem: p, titulosAdmin}, depois) {
    const {janela} = perguntar(`Títulos de ${p.nome}`, h("ul", {className: "coisas"}, titulosAdmin.map((t) =>
      h("li", {title: t.desc}, nome(t.titulo), t.usando && selo("usa agora", "bom"),
        botao(t.tem ? "Tirar" : "Dar", async () => {
          await linha.pedir("admin:titulo", {id: p.id, conquista: t.id, dar: !t.tem});
          avisar(t.tem ? "Título retirado." : "Título dado.");
          janela.close();
          depois();
        }, "fino")))), "Fechar");
  },

  // A piece as the workshops of the game could have made it, or a better one.
  async darEquip(p, depois) {
    const [jogo, {items, raridade}] = await Promise.all([catalogo.tabela("game"), catalogo.tabela("items")]);
    const atributos = Object.entries(jogo.atributos || {}).filter(([k, a]) => !k.startsWith("_") && a.nome)
      .map(([k, a]) => [k, a.nome]).sort((a, b) => a[1].localeCompare(b[1], "pt-BR"));
    const doUso = (uso) => Object.entries(items).filter(([, i]) => i.use === uso).map(([id, i]) => [id, i.name])
      .sort((a, b) => a[1].localeCompare(b[1], "pt-BR"));
    const runas = [["", "sem runa"], ...doUso("gema")], encantos = [["", "sem encantamento"], ...doUso("encantamento")];

    let id = null, linhas = [], encaixes = [];
    const qual = h("div", {className: "escolhido"}, h("span", {className: "suave"}, "Procure a peça abaixo."));
    const rar = escolha((raridade?.ordem || []).map((r) => [r, r]), raridade?.ordem?.[0], () => tentar(sortear));
    const mel = h("input", {type: "number", min: 0, value: 0, className: "curto"});
    const copias = h("input", {type: "number", min: 1, max: 20, value: 1, className: "curto"});
    const encanto = escolha(encantos, "");
    const status = h("ul", {className: "status"}), lugares = h("div", {className: "barra"});
    const feitio = h("div", {hidden: true},
      h("div", {className: "barra"}, campo("Raridade", rar), campo("Melhoria +", mel), campo("Cópias", copias)),
      h("h3", {}, "Status"), status,
      h("div", {className: "acoes"},
        botao("Mais uma linha", () => (linhas.push({k: atributos[0][0], v: 0.01}), mostrar()), "fino"),
        botao("Sortear de novo", () => sortear(), "fino")),
      lugares, campo("Encantamento", encanto));

    // The line of a set follows the game's tables, whatever is written in it.
    const mostrar = () => por(status, linhas.length ? linhas.map((l, i) => l.conj
      ? h("li", {}, nome(atributos.find(([k]) => k === l.k)?.[1] || l.k), h("span", {className: "suave"}, "do conjunto"))
      : h("li", {}, escolha(atributos, l.k === "classe" ? l.c : l.k, (k) => (linhas[i] = {k, v: l.v})),
        h("input", {type: "number", min: 0, max: 5000, step: "any", className: "curto", "aria-label": "Por cento",
          value: +(l.v * 100).toFixed(4), oninput: (ev) => (linhas[i].v = +ev.target.value / 100)}), "%",
        h("button", {type: "button", "aria-label": "Tirar linha", onclick: () => (linhas.splice(i, 1), mostrar())}, "×")))
      : h("li", {className: "suave"}, "Nenhuma linha."));

    async function sortear() {
      const r = await linha.pedir("admin:previaEquip", {itemId: id, rarity: rar.value});
      linhas = r.attrs;
      mel.max = r.melMax;
      encaixes = Array.from({length: r.encaixes}, (_, i) => escolha(runas, encaixes[i]?.value || ""));
      por(lugares, encaixes.map((e, i) => campo(`Runa ${i + 1}`, e)));
      mostrar();
    }
    const pecas = procurarItem("Nome da arma, armadura ou acessório", async (novo) => {
      id = novo;
      por(qual, [imagem(items[id].icon), nome(items[id].name), h("span", {className: "suave"}, `nível ${items[id].level || 1}`)]);
      pecas.limpar();
      await sortear();
      feitio.hidden = certo.disabled = false;
    }, (i) => i.use === "equip" && !i.ferramenta && i.slot !== "skin");
    const {certo, janela} = perguntar(`Montar equipamento para ${p.nome}`, [qual, pecas, feitio], "Dar", async () => {
      const r = await linha.pedir("admin:darEquip", {id: p.id, itemId: id, rarity: rar.value, attrs: linhas,
        gemas: encaixes.map((e) => e.value || null), encant: encanto.value || null, mel: +mel.value, qtd: +copias.value});
      if (r.sobrou) avisar(`Só ${numero(r.entregues)} couberam na mochila dele.`, "ruim");
      else avisar("Está na mochila dele.");
      depois();
    });
    janela.classList.add("larga");
    certo.disabled = true;
  },
};
