"use strict";
// The log of what matters. A kind is a family and an event: "seguranca:" finds all that the server found strange.
secao({
  id: "registro",
  nome: "Registro",
  montar(lugar) {
    const familias = ["seguranca:", "admin:", "login", "conta:", "pers:", "dados:"];
    const quem = (l) => l.email ?? l.contaId ?? "";
    const tabela = new Tabela({
      chave: (l) => l.id,
      // Long ones are cut in their row.
      abrir: (l) => perguntar(l.tipo, [h("p", {className: "suave"}, [data(l.quando), quem(l)].filter(Boolean).join(" · ")),
        h("p", {}, comNomes(legivel(l.detalhe || "—")))], "Fechar"),
      vazio: "Nada registrado com esse tipo.",
      colunas: [
        {id: "quando", nome: "Quando", largura: "100px", valor: (l) => l.quando,
          celula: (l) => h("span", {title: data(l.quando)}, hora(l.quando))},
        {id: "tipo", nome: "Tipo", largura: "minmax(130px, 1.2fr)", valor: (l) => l.tipo},
        {id: "detalhe", nome: "O que foi", largura: "minmax(200px, 4fr)", valor: (l) => comNomes(legivel(l.detalhe ?? ""))},
        {id: "conta", nome: "Conta", largura: "minmax(100px, 1fr)", valor: quem, larga: true},
        {id: "ip", nome: "Endereço", largura: "minmax(100px, 1fr)", valor: (l) => l.ip ?? "", larga: true},
      ],
    });
    // What a player's game was answered is written down as it was sent.
    const legivel = (texto) => !texto.includes('{"') ? texto
      : texto.replace(/"ok":true,?|,?"versao":\d*/g, "").replace(/"(\w+)":/g, "$1 ").replace(/,(?=\w+ )/g, " · ")
        .replace(/[{}"]/g, "");
    // Things are written down by their ids.
    let itens = {}, conta = null;
    const comNomes = (texto) => texto.replace(/ITM_\w+/g, (id) => itens[id]?.name || id);
    const soDele = h("span", {className: "selo", hidden: true});
    const tipo = busca("Tipo, como seguranca:", () => tentar(buscar));
    const limite = escolha([[100, "100 linhas"], [500, "500 linhas"]], 100, () => tentar(buscar));
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Registro"), soDele, tipo, limite,
        h("div", {className: "atalhos"}, familias.map((f) =>
          h("button", {type: "button", onclick: () => ((tipo.value = f), tentar(buscar))}, f)))),
      tabela.e,
    ]);
    async function buscar() {
      itens = await catalogo.itens().catch(() => ({}));
      const r = await linha.pedir("admin:registros", {tipo: tipo.value.trim(), limite: +limite.value,
        conta: conta ?? undefined});
      tabela.por(r.registros);
    }
    return {
      // "seguranca:", or "de/12/Ana": what one player did.
      abrir(pedido) {
        const [, id, quem] = pedido.match(/^de\/(\d+)\/(.*)/) || [];
        conta = id ? +id : null;
        soDele.hidden = !id;
        por(soDele, ["só a conta de ", nome(quem),
          h("button", {type: "button", "aria-label": "Mostrar todos", onclick: () => ir("registro")}, "×")]);
        if (id) tipo.value = "";
        else if (pedido) tipo.value = pedido;
        return buscar();
      },
    };
  },
});
