"use strict";
// The server at a glance: how much there is, what waits for somebody, who plays now.
secao({
  id: "visao",
  nome: "Visão geral",
  montar(lugar) {
    const A_CADA_MS = 10000;
    const cartoes = h("div", {className: "cartoes"});
    const seguranca = h("div", {className: "faixa", hidden: true});
    const filtrados = h("span", {className: "suave"});
    const tabela = new Tabela({
      chave: (l) => l.persId,
      abrir: (l) => ir("jogadores/" + l.persId),
      vazio: "Ninguém está jogando agora.",
      colunas: [
        {id: "nome", nome: "Jogador", largura: "minmax(130px, 2fr)", valor: (l) => l.nome},
        {id: "nivel", nome: "Nível", largura: "64px", num: true, valor: (l) => l.nivel},
        {id: "classe", nome: "Classe", valor: (l) => classes[l.classe] || l.classe, larga: true},
        {id: "mapa", nome: "Lugar", largura: "minmax(130px, 1.5fr)", valor: (l) => l.mapa,
          celula: (l) => nome(l.mapa ? `${l.mapa} · ${l.x}, ${l.y}` : "")},
        {id: "conta", nome: "Conta", largura: "minmax(140px, 2fr)", valor: (l) => l.conta, larga: true},
        {id: "ip", nome: "Endereço", largura: "minmax(110px, 1fr)", valor: (l) => l.ip, larga: true},
      ],
    });
    let online = [], classes = {};
    const filtro = busca("Achar entre quem está jogando", () => mostrar(), 80);
    const mostrar = () => {
      const t = simples(filtro.value.trim());
      const achados = online.filter((l) => simples([l.nome, l.conta, l.classe, l.mapa, l.ip].join("\n")).includes(t));
      filtrados.textContent = t ? `${achados.length} de ${online.length}` : "";
      tabela.por(achados);
    };
    por(lugar, [cartoes, seguranca, h("div", {className: "barra"}, h("h2", {}, "Jogando agora"), filtrados, filtro), tabela.e]);

    const cartao = (n, texto, endereco, tipo = "") =>
      h(endereco ? "a" : "div", {className: "cartao " + tipo, href: endereco && "#" + endereco},
        h("b", {}, numero(n)), h("span", {}, texto));

    async function buscar() {
      const r = await linha.pedir("admin:resumo");
      classes = await catalogo.classes();
      online = r.online;
      por(cartoes, [
        cartao(online.length, "jogando agora", null, "ouro"),
        cartao(r.denunciasAbertas, "denúncias abertas", "denuncias", r.denunciasAbertas ? "ruim" : ""),
        cartao(r.reportesAbertos, "reportes abertos", "reportes"),
        cartao(r.contas, "contas"),
        cartao(r.personagens, "personagens", "jogadores"),
        cartao(r.banidos, "contas banidas"),
      ]);
      seguranca.hidden = !r.seguranca24h;
      por(seguranca, [
        h("span", {className: "suave"}, `O servidor estranhou ${quantos(r.seguranca24h, "coisa", "coisas")} em 24 h:`),
        r.seguranca24hTipos.map((t) =>
          h("a", {className: "selo", href: "#registro/" + encodeURIComponent(t.tipo),
            title: `${t.contas} contas, a última vez ${haQuanto(t.ultimo)}`},
            t.tipo.replace("seguranca:", ""), h("b", {}, numero(t.n)))),
      ]);
      mostrar();
    }

    let relogio = 0;
    return {
      abrir() {
        clearInterval(relogio);
        relogio = setInterval(() => document.hidden || !linha.conta || buscar().catch(() => {}), A_CADA_MS);
        return buscar();
      },
      fechar: () => clearInterval(relogio),
    };
  },
});
