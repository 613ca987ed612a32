"use strict";
// Complaints of players about each other, with what the server gathered when they were made.
secao({
  id: "denuncias",
  nome: "Denúncias",
  montar(lugar) {
    const tabela = new Tabela({
      chave: (l) => l.id,
      abrir: (l) => ir("denuncias/" + l.id),
      vazio: "Nenhuma denúncia aqui.",
      colunas: [
        {id: "quando", nome: "Quando", largura: "84px", valor: (l) => l.quando, celula: (l) => haQuanto(l.quando)},
        {id: "alvo", nome: "Denunciado", largura: "minmax(120px, 1.4fr)", valor: (l) => l.alvoNome},
        {id: "motivo", nome: "Motivo", largura: "minmax(130px, 2fr)", valor: (l) => l.motivo},
        {id: "de", nome: "Por", valor: (l) => l.deNome, larga: true},
        {id: "estado", nome: "Estado", largura: "92px", valor: (l) => l.estado, larga: true,
          celula: (l) => selo(l.estado, l.estado === "aberta" ? "ruim" : "")},
      ],
    });
    const lado = h("aside", {className: "ficha", hidden: true});
    const escritas = new Map();  // notes that were not sent yet, by complaint
    let estado = "aberta", denuncias = [], aberta = "";
    const qual = abas([["aberta", "Abertas"], ["resolvida", "Resolvidas"], ["todas", "Todas"]], estado, (v) => {
      estado = v;
      tentar(buscar);
    });
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Denúncias"), qual),
      h("div", {className: "duas"}, tabela.e, lado),
    ]);

    async function buscar() {
      const r = await linha.pedir("admin:denuncias", {estado});
      denuncias = r.denuncias;
      tabela.por(denuncias);
      contarNoMenu("denuncias", r.abertas);
      mostrar();
    }

    function mostrar() {
      const d = denuncias.find((x) => String(x.id) === aberta);
      // Somebody followed a link to one that is resolved by now.
      if (aberta && !d && estado !== "todas") return qual.escolher((estado = "todas")), tentar(buscar);
      lado.hidden = !d;
      lugar.classList.toggle("com-ficha", !!d);
      if (d) por(lado, ficha(d, () => tentar(buscar)));
    }

    return {
      abrir(id) {
        aberta = id;
        return buscar();
      },
      pendente: () => escritas.size > 0,
    };

    function ficha(d, refazer) {
      const onde = (p) => (p ? `${p.mapa} · ${p.x}, ${p.y}` : "—");
      const p = d.provas || {};
      const guardada = d.nota || "";
      const nota = h("input", {maxLength: 300, value: escritas.get(d.id) ?? guardada,
        oninput: () => (nota.value === guardada ? escritas.delete(d.id) : escritas.set(d.id, nota.value))});
      return [
        h("div", {className: "titulo"}, h("h2", {}, nome(d.alvoNome)), d.alvoOnline && selo("jogando", "bom"),
          d.alvoMudoAte > Date.now() && selo("silenciado"), moderar.banido(d) && selo("banido", "ruim"),
          h("button", {type: "button", className: "fechar", "aria-label": "Fechar", onclick: () => ir("denuncias")}, "×")),
        h("p", {}, h("b", {}, d.motivo)),
        d.texto && h("blockquote", {}, d.texto),
        h("dl", {}, [
          ["Denunciado por", nome(d.deNome)],
          ["Quando", data(d.quando)],
          ["Estava em", onde(p.denunciado)],
          ["Quem denunciou estava em", onde(p.denunciante)],
          ["Nível", numero(p.nivel)],
        ].map(([k, v]) => [h("dt", {}, k), h("dd", {}, v)])),
        h("h3", {}, "O que disse por último"),
        p.falas?.length
          ? h("ul", {className: "falas"}, p.falas.map((f) => h("li", {title: data(f.t)}, h("i", {}, f.canal, ": "), f.texto)))
          : h("p", {className: "vazio"}, "Nada no chat."),
        h("div", {className: "acoes"},
          botao("Silenciar", () => moderar.silenciar(d.alvoContaId, d.alvoNome, refazer)),
          d.alvoOnline && botao("Desconectar", () => moderar.expulsar(d.alvoId, d.alvoNome, refazer)),
          !moderar.banido(d) && botao("Banir", () => moderar.banir(d.alvoContaId, d.alvoNome, refazer), "perigo"),
          botao("Ver personagem", () => ir("jogadores/" + d.alvoId))),
        d.estado === "resolvida" &&
          h("p", {className: "suave"}, `Resolvida por ${d.resolvidoPor || "?"}, ${data(d.resolvidoEm)}`),
        campo("Nota", nota),
        botao(d.estado === "aberta" ? "Resolver" : "Guardar a nota", async () => {
          await linha.pedir("admin:denuncia:resolver", {id: d.id, nota: nota.value});
          escritas.delete(d.id);
          avisar("Denúncia resolvida.");
          ir("denuncias");
        }, "ouro"),
      ];
    }
  },
});
