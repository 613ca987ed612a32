"use strict";
// Houses from within: furniture is moved with the mouse, taken away, or added from the game's catalogue. What is changed
// goes into the same draft as the map.
secao({
  id: "casas",
  nome: "Casas",
  montar(lugar) {
    const AZULEJO = 32, PERTO = 56;  // pixels; of what somebody uses there
    const SVG = "http://www.w3.org/2000/svg";
    const papel = document.createElementNS(SVG, "svg");
    const qual = escolha([], "", () => abrir(qual.value));
    const dica = h("span", {className: "suave"}), acoes = h("span", {className: "barra"});
    const lado = h("aside", {className: "ficha"});
    por(lugar, [h("div", {className: "barra"}, h("h2", {}, "Casas"), qual, dica, acoes), h("div", {className: "duas"}, h("div", {className: "mundo sala"}, papel), lado)]);

    let salas = {}, moveis = {}, vivas = {}, sala = null, coisas = [], marcada = null;

    async function buscar() {
      const [interiores, catalogoDeArte] = await Promise.all([catalogo.tabela("interiors"),
        catalogo.tabela("assets_catalog"), rascunho.ler()]);
      [salas, moveis, vivas] = [interiores.rooms, catalogoDeArte.props, rascunho.publicadas.interiors || {}];
      const antes = qual.value;
      por(qual, Object.entries(salas).filter(([, s]) => s.base).map(([k, s]) =>
        h("option", {value: k}, `${s.name || k} (${k.replaceAll("_", " ")})`)));
      if (antes) qual.value = antes;
      por(acoes, rascunho.botoes(buscar));
      abrir(qual.value);
    }

    // The room as players will find it once the draft is published.
    function abrir(chave) {
      sala = salas[chave];
      coisas = (sala.sprites || []).map((s, i) => ({...s, ref: s.ref || "s" + i}));
      for (const e of [...(vivas[chave] || []), ...rascunho.de("casa:" + chave)]) {
        const i = coisas.findLastIndex((c) => c.ref === e.ref);
        if (e.t === "add" && e.prop) coisas.push({ref: e.oid, prop: e.prop, x: e.x, y: e.y});
        if (e.t === "prof" && i >= 0) coisas[i].flat = e.dabs === 0;
        if (e.t === "mov" && i >= 0) Object.assign(coisas[i], {x: e.x, y: e.y});
        if (e.t === "del" && i >= 0) coisas.splice(i, 1);
      }
      // Where a hero sleeps, opens his chest or climbs the stairs stays where it is: the thing that shows it stays, too.
      for (const uso of [...(sala.uses || []), ...(sala.links || [])]) {
        const longe = (c) => Math.hypot(c.x - uso.x, c.y - uso.y);
        const dela = coisas.filter((c) => moveis[c.prop]).sort((a, b) => longe(a) - longe(b))[0];
        if (dela && longe(dela) < PERTO) dela.uso = uso.label;
      }
      mostrar();
    }

    const forma = (tipo, propriedades) => {
      const e = document.createElementNS(SVG, tipo);
      for (const [k, v] of Object.entries(propriedades)) e.setAttribute(k, v);
      return e;
    };
    const mudar = async (...edicoes) => {
      await rascunho.juntar("casa:" + qual.value, ...edicoes);
      await buscar();
    };
    // In the middle of the room, from where it is dragged to its place. One walks on a carpet, not behind it.
    function juntar(prop) {
      const ref = "adm" + Date.now().toString(36);
      marcada = ref;
      return mudar({t: "add", prop, oid: ref, x: sala.w * AZULEJO / 2, y: Math.round(sala.h * AZULEJO * 0.6)},
        ...(prop.includes("TAPETE") ? [{t: "prof", ref, dabs: 0}] : []));
    }

    function mostrar() {
      const [w, a] = [sala.w * AZULEJO, sala.h * AZULEJO];
      papel.setAttribute("viewBox", `0 0 ${w} ${a}`);
      dica.textContent = rascunho.dica() || "Arraste um móvel para outro lugar, ou aperte nele.";
      const emPe = [...coisas].filter((c) => moveis[c.prop]).sort((x, y) => !!y.flat - !!x.flat || x.y - y.y);
      por(papel, [forma("image", {href: "/admin/" + sala.base, width: w, height: a}), emPe.map(desenhar)]);
      mostrarLado();
    }

    function desenhar(c) {
      const m = moveis[c.prop], vezes = m.scale || 1, [largura, altura] = [m.width * vezes, m.height * vezes];
      const colocar = (e, x, y) => {
        e.setAttribute("x", x - (m.anchorX ?? 0.5) * largura);
        e.setAttribute("y", y - (m.anchorY ?? 1) * altura);
      };
      const e = forma("image", {href: "/admin/" + m.image, width: largura, height: altura, tabindex: 0, role: "button",
        "aria-label": c.ref, class: "movel" + (c.ref === marcada ? " marcado" : "") + (c.uso ? " fixo" : "")});
      colocar(e, c.x, c.y);
      e.addEventListener("pointerdown", (ev) => {
        ev.preventDefault();
        if (c.uso) return marcar(c.ref);
        e.setPointerCapture(ev.pointerId);
        const escala = sala.w * AZULEJO / papel.getBoundingClientRect().width;
        let x = c.x, y = c.y;
        const mover = (m2) => {
          x = Math.round(c.x + (m2.clientX - ev.clientX) * escala);
          y = Math.round(c.y + (m2.clientY - ev.clientY) * escala);
          colocar(e, x, y);
        };
        e.addEventListener("pointermove", mover);
        e.addEventListener("pointerup", () => {
          e.removeEventListener("pointermove", mover);
          marcada = c.ref;
          if (x === c.x && y === c.y) mostrar();
          else tentar(() => mudar({t: "mov", ref: c.ref, x, y}));
        }, {once: true});
      });
      return e;
    }
    const marcar = (ref) => ((marcada = ref), mostrar());

    function mostrarLado() {
      const c = coisas.find((x) => x.ref === marcada);
      const achados = h("ul", {className: "moveis"});
      const listar = (t) => por(achados, Object.entries(moveis)
        .filter(([id]) => id.startsWith("MOV_") && simples(id).replaceAll("_", " ").includes(simples(t))).slice(0, 60)
        .map(([id, m]) => h("li", {}, h("button", {type: "button", title: nomeDoMovel(id), "aria-label": nomeDoMovel(id),
          onclick: () => tentar(() => juntar(id))}, imagem(m.image)))));
      por(lado, [
        c && [
          h("h3", {}, nomeDoMovel(c.prop || c.ref)),
          c.uso ? h("p", {className: "suave"}, `“${c.uso}”: quem entra usa isto, então fica onde está.`)
            : h("div", {className: "acoes"}, botao("Tirar da casa", () => mudar({t: "del", ref: c.ref}), "perigo")),
        ],
        h("h3", {}, "Pôr um móvel"),
        busca("Cama, mesa, vaso…", listar, 80), achados,
      ]);
      listar("");
    }
    // "MOV_CAMA_04_v01" is what a catalogue knows.
    const nomeDoMovel = (id) => {
      const t = id.replace(/^(MOV|VIL)_|_v\d+$/g, "").replaceAll("_", " ").toLowerCase();
      return t[0].toUpperCase() + t.slice(1);
    };

    return {abrir: buscar};
  },
});
