"use strict";
// What players report as broken, and what they wish for.
secao({
  id: "reportes",
  nome: "Reportes",
  montar(lugar) {
    const tabela = new Tabela({
      chave: (l) => l.id,
      altura: 52,
      abrir: (l) => abrirReporte(l),
      vazio: "Nenhum reporte aqui.",
      colunas: [
        {id: "quando", nome: "Quando", largura: "84px", valor: (l) => l.quando, celula: (l) => haQuanto(l.quando)},
        {id: "tipo", nome: "Tipo", largura: "92px", valor: (l) => l.tipo, larga: true,
          celula: (l) => selo(l.tipo, l.tipo === "bug" ? "ruim" : "")},
        {id: "texto", nome: "Reporte", largura: "minmax(180px, 5fr)", valor: (l) => l.texto,
          celula: (l) => h("div", {className: "duas-linhas"}, l.texto)},
        {id: "quem", nome: "Jogador", largura: "minmax(90px, 1fr)", valor: (l) => l.persNome},
      ],
    });
    let estado = "aberto", tipo = "";
    const contas = h("span", {className: "suave"});
    por(lugar, [
      h("div", {className: "barra"},
        h("h2", {}, "Reportes"),
        abas([["aberto", "Abertos"], ["corrigido", "Corrigidos"]], estado, (v) => ((estado = v), tentar(buscar))),
        abas([["", "Tudo"], ["bug", "Defeitos"], ["melhoria", "Ideias"]], tipo, (v) => ((tipo = v), tentar(buscar))),
        contas),
      tabela.e,
    ]);

    async function buscar() {
      const r = await linha.pedir("admin:reportes", {estado, tipo});
      tabela.por(r.reportes);
      const soma = (o) => Object.values(o).reduce((a, b) => a + b, 0);
      contas.textContent = `${quantos(soma(r.abertos), "aberto", "abertos")}, ` +
        quantos(soma(r.corrigidos), "corrigido", "corrigidos");
      contarNoMenu("reportes", soma(r.abertos));
    }

    function abrirReporte(l) {
      const nota = h("input", {maxLength: 500, value: l.nota || ""});
      const o = l.onde || {};
      const aberto = l.estado === "aberto";
      perguntar(`Reporte ${l.id}`, [
        h("blockquote", {}, l.texto),
        h("p", {className: "suave"},
          `${l.persNome || "?"}, ${data(l.quando)} · ${o.mapa ?? "?"} ${o.x ?? ""}, ${o.y ?? ""} · nível ${o.nivel ?? "?"} · ` +
          `${o.aparelho ?? "?"} ${o.versao ?? ""}`),
        l.resolvidoPor && h("p", {className: "suave"}, `Corrigido por ${l.resolvidoPor}, ${data(l.resolvidoEm)}`),
        aberto && campo("Nota", nota),
      ], aberto ? "Marcar como corrigido" : "Abrir de novo", async () => {
        await linha.pedir("admin:reporte:marcar", {id: l.id, estado: aberto ? "corrigido" : "aberto", nota: nota.value});
        await buscar();
      });
    }
    return {abrir: buscar};
  },
});
