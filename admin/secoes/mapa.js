"use strict";
// The world from above: land that players may farm, drawn with the mouse, and extra ways into dungeons. Land goes into
// a draft that all administrators share, until one of them publishes it.
// The draft that all administrators share: {place: [edits]}, "geral" or "casa:" and a room.
const rascunho = {
  ops: {}, atualizado: null,
  publicadas: {},  // what stands in the game already: somebody else may have published since
  conhecidas: null,  // what was drawn here, and what had been when this page first looked
  async ler() {
    [{ops: this.ops, atualizado: this.atualizado}, this.publicadas] =
      await Promise.all([linha.pedir("admin:mapa:ler"), lerTabela("map_edits")]);
    this.conhecidas ||= new Set(this.linhas());
  },
  de(lugar) { return this.ops[lugar] || []; },
  linhas() { return Object.entries(this.ops).flatMap(([lugar, l]) => l.map((e) => JSON.stringify([lugar, e]))); },
  // Read once more first: somebody else may have drawn meanwhile.
  async juntar(lugar, ...edicoes) {
    await this.ler();
    await linha.pedir("admin:mapa:gravar", {ops: {...this.ops, [lugar]: [...this.de(lugar), ...edicoes]}});
    for (const e of edicoes) this.conhecidas.add(JSON.stringify([lugar, e]));
  },
  tamanho() { return this.linhas().length; },
  dica() {
    const n = this.tamanho();
    return n ? `Rascunho: ${quantos(n, "mudança", "mudanças")}, que os jogadores ainda não veem.` : "";
  },
  // Shows the draft as it is by now, and gives what others did to it; nothing when it is all his own.
  async rever(mostrar) {
    await mostrar();
    if (!this.tamanho()) throw new Error("Outro administrador já publicou o rascunho, ou o jogou fora.");
    const novas = this.linhas().filter((l) => !this.conhecidas.has(l)).map((l) => JSON.parse(l));
    if (!novas.length) return null;
    const salas = novas.some(([lugar]) => lugar !== "geral") ? (await catalogo.tabela("interiors")).rooms : {};
    const oQue = ([lugar, e]) => lugar !== "geral" ? `Móveis: ${salas[lugar.replace("casa:", "")]?.name || lugar}`
      : e.t === "fazenda-" ? "Uma área de fazenda sai do mapa" : `Área de fazenda: ${e.name}`;
    return [h("p", {className: "erro"}, "Outro administrador também mudou o rascunho:"),
      h("ul", {}, [...new Set(novas.map(oQue))].map((t) => h("li", {}, nome(t))))];
  },
  botoes(depois) {
    if (!this.tamanho()) return [];
    return [
      botao("Jogar fora o rascunho", async () => {
        const deOutros = await this.rever(depois), {atualizado} = this;
        if (deOutros) await certeza("Jogar fora o rascunho", deOutros, "Jogar tudo fora", "perigo");
        await linha.pedir("admin:mapa:descartar", {atualizado});
        await depois();
      }),
      botao("Publicar…", async () => {
        const deOutros = await this.rever(depois), {atualizado} = this;
        perguntar("Publicar o rascunho", [
          deOutros,
          h("p", {}, quantos(this.tamanho(), "mudança vale", "mudanças valem"), " para todos, no mapa e nas casas."),
          h("p", {}, "Quem está jogando vai ler que deve entrar de novo."),
        ], "Publicar", async () => {
          const r = await linha.pedir("admin:mapa:publicar", {atualizado});
          catalogo.esquecer();
          avisar(r.pedacos ? "Publicado. O que muda o chão do mundo fica guardado: o jogo ainda não o lê." : "O mapa mudou para todos.");
          await depois();
        });
      }, "ouro"),
    ];
  },
};

secao({
  id: "mapa",
  nome: "Mapa",
  montar(lugar) {
    const MENOR = 10;  // tiles; the smallest farm with its fence
    const SVG = "http://www.w3.org/2000/svg";
    const papel = document.createElementNS(SVG, "svg");
    const vista = h("div", {className: "mundo"}, papel);
    const lado = h("aside", {className: "ficha"});
    const dica = h("span", {className: "suave"});
    const desenhar = botao("Desenhar área de fazenda", () => comecar(!desenhando));
    const acoes = h("span", {className: "barra"});
    const perto = abas([["1", "Inteiro"], ["2", "2×"], ["4", "4×"]], "1", (v) => aproximar(+v));
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Mapa"), perto, desenhar, dica, acoes),
      h("div", {className: "duas"}, vista, lado),
    ]);

    let mundo = null, areas = [], portais = null, desenhando = false, marcada = null;

    async function buscar() {
      const [w, terras, info] = await Promise.all([catalogo.tabela("world"), lerTabela("farm_areas"),
        linha.pedir("admin:masmInfo"), rascunho.ler()]);
      [mundo, portais] = [w, info];
      // As the game reads them: the last word on an area holds.
      const todas = new Map((terras.areas || []).map((a) => [a.id, a]));
      const aplicar = (lista, novo) => {
        for (const e of lista) {
          const antes = todas.get(e.id);
          todas.delete(e.id);
          if (e.t === "fazenda+") todas.set(e.id, {...e, novo});
          else if (novo && antes) todas.set(e.id, {...antes, some: true});
        }
      };
      aplicar(rascunho.publicadas.geral || [], false);
      aplicar(rascunho.de("geral"), true);
      areas = [...todas.values()];
      mostrar();
    }

    // --- the picture ---

    const forma = (tipo, propriedades, texto) => {
      const e = document.createElementNS(SVG, tipo);
      for (const [k, v] of Object.entries(propriedades)) e.setAttribute(k, v);
      if (texto) e.textContent = texto;
      return e;
    };
    // What is in the middle stays there.
    function aproximar(vezes) {
      const x = (vista.scrollLeft + vista.clientWidth / 2) / vista.scrollWidth;
      const y = (vista.scrollTop + vista.clientHeight / 2) / vista.scrollHeight;
      papel.style.width = vezes * 100 + "%";
      vista.scrollTo(x * vista.scrollWidth - vista.clientWidth / 2, y * vista.scrollHeight - vista.clientHeight / 2);
    }

    function mostrar() {
      const {widthTiles: w, heightTiles: a} = mundo;
      papel.setAttribute("viewBox", `0 0 ${w} ${a}`);
      const figura = mundo.terrain?.detail?.image || mundo.terrain?.image;
      por(papel, [
        figura && forma("image", {href: "/admin/" + figura, width: w, height: a}),
        areas.map((x) => {
          const e = forma("rect", {x: x.x, y: x.y, width: x.w, height: x.h, tabindex: 0, role: "button",
            class: "area" + (x.some ? " some" : x.novo ? " nova" : "") + (x.id === marcada ? " marcada" : "")});
          e.append(forma("title", {}, x.name || "Fazendas"));
          e.addEventListener("click", () => marcar(x.id));
          return e;
        }),
        portais.ativas.map((p) => {
          const e = forma("circle", {cx: p.tx, cy: p.ty, r: 12, class: "portal"});
          e.append(forma("title", {}, nomeDaMasmorra(p.k)));
          return e;
        }),
      ]);
      por(acoes, rascunho.botoes(buscar));
      dica.textContent = desenhando ? "Arraste sobre o mapa, de um canto ao outro." : rascunho.dica();
      desenhar.textContent = desenhando ? "Parar de desenhar" : "Desenhar área de fazenda";
      papel.classList.toggle("desenhando", desenhando);
      mostrarLado();
    }

    function marcar(id) {
      if (desenhando) return;
      marcada = id;
      mostrar();
    }
    function comecar(sim) {
      desenhando = sim;
      marcada = null;
      mostrar();
    }

    // A corner is a tile.
    const azulejo = (ev) => {
      const r = papel.getBoundingClientRect();
      return [Math.round((ev.clientX - r.left) / r.width * mundo.widthTiles), Math.round((ev.clientY - r.top) / r.height * mundo.heightTiles)]
        .map((v, i) => Math.max(0, Math.min(v, i ? mundo.heightTiles : mundo.widthTiles)));
    };
    papel.addEventListener("pointerdown", (ev) => {
      if (!desenhando) return;
      ev.preventDefault();
      papel.setPointerCapture(ev.pointerId);
      const de = azulejo(ev), nova = forma("rect", {class: "area nova"});
      let area = null;
      papel.append(nova);
      const mover = (m) => {
        const ate = azulejo(m);
        area = {x: Math.min(de[0], ate[0]), y: Math.min(de[1], ate[1]), w: Math.abs(de[0] - ate[0]), h: Math.abs(de[1] - ate[1])};
        for (const [k, v] of Object.entries({x: area.x, y: area.y, width: area.w, height: area.h})) nova.setAttribute(k, v);
        dica.textContent = `${area.w} × ${area.h} passos`;
      };
      papel.addEventListener("pointermove", mover);
      papel.addEventListener("pointerup", () => {
        papel.removeEventListener("pointermove", mover);
        comecar(false);
        if (!area) return;
        if (area.w < MENOR || area.h < MENOR) return avisar(`Pequena demais: cada lado quer ${MENOR} passos.`, "ruim");
        perguntarArea(area);
      }, {once: true});
    });

    // --- land for farms ---

    const guardar = async (edicao) => {
      await rascunho.juntar("geral", edicao);
      await buscar();
    };

    function perguntarArea(area) {
      const comNome = h("input", {value: area.name || "Fazendas", maxLength: 40, required: true});
      const guilda = h("input", {type: "checkbox", checked: !!area.guilda});
      perguntar("Área de fazenda", [
        h("p", {}, `${area.w} × ${area.h} passos, a partir de ${area.x}, ${area.y}.`),
        campo("Nome, como os jogadores leem no mapa", comNome),
        h("label", {className: "marca-ao-lado"}, guilda, " Só para fazendas de guilda"),
      ], "Pôr no rascunho", async () => {
        const id = area.id || "FAZ_ADM_" + Date.now().toString(36).toUpperCase();
        marcada = id;
        await guardar({t: "fazenda+", id, name: comNome.value.trim(), x: area.x, y: area.y, w: area.w, h: area.h,
          guilda: guilda.checked || undefined});
      });
    }

    // --- beside it: what was pressed, and the dungeons ---

    const nomeDaMasmorra = (k) => portais.masmorras.find((m) => m.k === k)?.nome || k;

    function mostrarLado() {
      const a = areas.find((x) => x.id === marcada);
      const qual = escolha(portais.masmorras.map((m) => [m.k, `${m.nome} (${m.continente})`]), portais.masmorras[0]?.k);
      const qtd = h("input", {type: "number", min: 1, max: 20, value: 1, className: "curto", "aria-label": "Quantos"});
      por(lado, [
        h("h3", {}, "Terra de fazenda"),
        a ? [
          h("p", {}, h("b", {}, a.name || "Fazendas"), ` · ${a.w} × ${a.h} passos`, a.guilda ? " · de guilda" : "",
            a.treino ? " · terreno de treino" : ""),
          a.some && h("p", {className: "erro"}, "Some quando o rascunho for publicado."),
          h("div", {className: "acoes"},
            !a.some && !a.treino && botao("Mudar", async () => {
              await buscar();  // somebody else may have changed it
              const agora = areas.find((x) => x.id === a.id && !x.some);
              if (!agora) throw new Error("Outro administrador tirou esta área.");
              perguntarArea(agora);
            }),
            // Quests lead to the training ground.
            !a.some && !a.treino && botao("Tirar do mapa", () => guardar({t: "fazenda-", id: a.id}), "perigo")),
        ] : h("p", {className: "suave"}, `${quantos(areas.length, "área", "áreas")} no mapa. Aperte uma para ver, ou desenhe outra.`),
        h("h3", {}, "Portais de masmorra"),
        h("p", {className: "suave"}, `Abrem em lugares sorteados, por ${numero(portais.minutos)} min, além da masmorra da vez.`),
        h("div", {className: "barra"}, qual, qtd, botao("Abrir", async () => {
          const r = await linha.pedir("admin:masmInvocar", {k: qual.value, qtd: +qtd.value});
          avisar(`${r.nome}: ${quantos(r.criadas, "portal aberto", "portais abertos")}.`);
          await buscar();
        }, "ouro")),
        portais.ativas.length > 0 && [
          h("ul", {className: "coisas"}, portais.ativas.map((p) => h("li", {}, nome(nomeDaMasmorra(p.k)),
            h("span", {className: "suave"}, `${p.tx}, ${p.ty} · ${Math.ceil(p.resta / 60000)} min`)))),
          botao("Fechar todos", async () => {
            const r = await linha.pedir("admin:masmRemover");
            avisar(quantos(r.removidas, "portal fechado.", "portais fechados."));
            await buscar();
          }, "perigo"),
        ],
      ]);
    }

    return {abrir: buscar};
  },
});
