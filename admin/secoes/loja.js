"use strict";
// What diamonds buy, and for how much. A price of 0 makes a thing free.
secao({
  id: "loja",
  nome: "Loja de diamantes",
  montar(lugar) {
    const corpo = h("div", {className: "cartazes"});
    const guardar = botao("Mudar preços", publicar, "ouro");
    por(lugar, [h("div", {className: "barra"}, h("h2", {}, "Loja de diamantes"), guardar,
      h("span", {className: "suave"}, "Vale na hora, para todos.")), corpo]);
    let campos = [];

    // Money is written as people write it: 4,90.
    const escrito = (v, vezes) => (vezes === 1 ? String(v) : (v / vezes).toFixed(2).replace(".", ","));

    // `vezes`: how many of what the server counts make one of what is typed.
    function preco(tipo, chave, coisa, atual, vezes, texto) {
      const valor = vezes === 1 ? {type: "number", min: 0} : {inputMode: "decimal", pattern: "\\d+([.,]\\d{1,2})?"};
      const e = h("input", {...valor, value: escrito(atual, vezes), required: true, className: "curto", "aria-label": texto});
      campos.push({tipo, chave, id: coisa.id, e, atual, vezes, texto});
      return h("li", {title: coisa.item || coisa.id}, imagem(coisa.icone), nome(coisa.nome), e);
    }

    const novo = (c) => Math.round(c.e.value.replace(",", ".") * c.vezes);
    const mudados = () => campos.filter((c) => novo(c) !== c.atual);

    async function buscar() {
      const r = await linha.pedir("admin:shopping:ler");
      campos = [];
      por(corpo, [
        r.abas.filter((a) => a.produtos.length).map((a) => h("div", {}, h("h3", {}, a.nome + ", em diamantes"),
          h("ul", {className: "coisas"}, a.produtos.map((p) => preco("preco", "preco", p, p.preco, 1, p.nome))))),
        h("div", {}, h("h3", {}, `Diamantes, em ${r.pagamento.moeda || "R$"}`),
          h("ul", {className: "coisas"}, r.pacotes.map((p) => preco("pacote", "centavos", p, p.centavos, 100, p.nome)))),
      ]);
    }

    async function publicar() {
      const ruim = campos.find((c) => !c.e.checkValidity());
      if (ruim) throw (ruim.e.focus(), new Error(`Preço inválido: ${ruim.e.getAttribute("aria-label")}.`));
      const r = await linha.pedir("admin:shopping:ler");
      const agora = (c) => (c.tipo === "preco" ? r.abas.flatMap((a) => a.produtos) : r.pacotes).find((p) => p.id === c.id)?.[c.chave];
      await porCima(mudados().map((c) => {
        const [era, antes, depois] = [c.atual, agora(c), novo(c)].map((v) => escrito(v, c.vezes));
        return {onde: c.texto, antes, depois, deOutro: mudouPara(era, antes)};
      }));
      let mudou = 0;
      for (const tipo of ["preco", "pacote"]) {
        const precos = mudados().filter((c) => c.tipo === tipo && novo(c) !== agora(c)).map((c) => ({id: c.id, [c.chave]: novo(c)}));
        if (precos.length) mudou += (await linha.pedir("admin:shopping:" + tipo, {precos})).mudou;
      }
      avisar(mudou ? quantos(mudou, "preço mudou", "preços mudaram") + " para todos." : "Nenhum preço mudou.");
      await buscar();
    }

    const pendente = () => mudados().length > 0;
    return {abrir: () => pendente() || buscar(), pendente};
  },
});
