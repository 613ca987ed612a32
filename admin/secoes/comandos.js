"use strict";
// Any request, written by hand: for what has no section yet.
secao({
  id: "comandos",
  nome: "Comandos",
  montar(lugar) {
    const tipo = h("input", {value: "admin:resumo", spellcheck: false, autocapitalize: "off"});
    const pedido = h("textarea", {className: "json", rows: 6, value: "{}", spellcheck: false});
    const resposta = h("pre", {className: "resposta"});
    let enviado = pedido.value;
    const enviar = async () => {
      let dados;
      try {
        dados = JSON.parse(pedido.value || "{}");
      } catch (erro) {
        throw new Error("Isto não é JSON: " + erro.message);
      }
      try {
        const r = await linha.pedir(tipo.value.trim(), dados);
        resposta.textContent = JSON.stringify(r, null, 2);
        enviado = pedido.value;
      } catch (erro) {
        resposta.textContent = "Recusado: " + erro.message;
      }
    };
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Comandos")),
      campo("Tipo do pedido", tipo),
      campo("Dados (JSON)", pedido),
      h("div", {className: "acoes"}, botao("Enviar", enviar, "ouro")),
      resposta,
    ]);
    return {pendente: () => pedido.value !== enviado};
  },
});
