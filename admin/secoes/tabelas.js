"use strict";
// The game's tables as they are now. One looks for something, changes it as JSON, sees what would be published, and
// publishes. Edits gather in this browser until then.
secao({
  id: "tabelas",
  nome: "Tabelas",
  montar(lugar) {
    const ACHADOS_MAX = 500, JSON_MAX = 300000;  // more text than anybody edits by hand
    const LETRAS_MIN = 3;                        // before all tables are fetched and searched
    const vivas = new Map(), minhas = new Map();  // as the server has them; with what was edited here
    let arquivo = "", caminho = [], arquivos = [], mostrado = "", posto = "";
    let idas = 0;  // an answer that comes late leads nobody away from where he went meanwhile

    const tabela = new Tabela({
      chave: (l) => l.caminho.join("/"),
      abrir: (l) => tentar(() => mostrar(l.caminho, l.deTodas)),
      colunas: [
        {id: "onde", nome: "Onde", largura: "minmax(160px, 1.6fr)", valor: (l) => l.onde,
          celula: (l) => h("span", {title: l.caminho.join(" / ")}, l.onde)},
        {id: "valor", nome: "O que há", largura: "minmax(160px, 2.5fr)", valor: (l) => (l.tabela ? l.valor : resumir(l.valor)),
          celula: (l) => nome(l.tabela ? bytes(l.valor) : resumir(l.valor))},
      ],
    });
    const migalhas = h("div", {className: "migalhas"});
    const procurar = busca("Achar um nome, uma chave ou um valor", () => tentar(async () => {
      if (!arquivo && simples(procurar.value.trim()).length >= LETRAS_MIN) await lerTodas();
      listar();
    }), 250);
    const texto = h("textarea", {className: "json", spellcheck: false, "aria-label": "JSON"});
    const guardar = botao("Guardar edição", () => editar());
    const publicar = botao("Publicar…", () => rever(), "ouro");
    // On top: what went wrong is said at the foot of the page.
    const lado = h("aside", {className: "ficha editor", hidden: true}, h("div", {className: "acoes"}, guardar), texto);
    const procurado = h("span", {className: "suave"});
    por(lugar, [
      h("div", {className: "barra"}, h("h2", {}, "Tabelas"), procurar, procurado, botao("Histórico", () => historico(voltar)), publicar),
      migalhas,
      h("div", {className: "duas"}, tabela.e, lado),
    ]);

    function resumir(v) {
      if (Array.isArray(v)) return `lista de ${v.length}`;
      if (v === null || typeof v !== "object") return JSON.stringify(v) ?? "—";
      const quem = v.name ?? v.nome ?? v.titulo ?? v.id;
      return (quem === undefined ? "" : quem + " · ") + Object.keys(v).slice(0, 8).join(", ");
    }
    const em = (raiz, passos) => passos.reduce((v, p) => v?.[p], raiz);
    const escrevendo = () => texto.value !== posto;

    // What is in the editor goes when another place opens.
    async function deixar() {
      if (escrevendo()) await certeza("Deixar o que você escreveu?", "A edição ainda não foi guardada, e se perde.", "Deixar");
      texto.value = posto;
    }

    async function abrirLista() {
      await deixar();
      const minha = ++idas;
      arquivo = "";
      caminho = [];
      arquivos = (await linha.pedir("admin:dados:lista")).arquivos;
      if (minha === idas) listar();
    }

    async function ler(nomeDela) {
      if (minhas.has(nomeDela)) return;
      const conteudo = await lerTabela(nomeDela);
      if (minhas.has(nomeDela)) return;  // asked for twice: it may have been edited since the first answer
      vivas.set(nomeDela, conteudo);
      minhas.set(nomeDela, structuredClone(conteudo));
    }

    async function lerTodas() {
      for (const {arquivo: nomeDela} of arquivos) await ler(nomeDela);
    }

    // `deTodas`: the way begins with the table's name.
    async function mostrar(novo, deTodas = false) {
      await deixar();
      const minha = ++idas;
      procurar.value = "";  // what is typed while the table is on its way stays
      if (deTodas) {
        await ler(novo[0]);
        if (minha !== idas) return;
        arquivo = novo[0];
        novo = novo.slice(1);
      }
      caminho = novo;
      tabela.e.scrollTop = 0;
      listar();
    }

    function listar() {
      const achar = simples(procurar.value.trim());
      const raiz = minhas.get(arquivo);
      por(migalhas, [
        h("button", {type: "button", onclick: () => tentar(abrirLista)}, "tabelas"),
        arquivo && [arquivo, ...caminho].map((passo, i) =>
          h("button", {type: "button", onclick: () => tentar(() => mostrar(caminho.slice(0, i)))}, String(passo))),
      ]);
      procurado.textContent = !achar ? "" : arquivo ? `só em ${caminho.at(-1) ?? arquivo}` : achar.length < LETRAS_MIN ? "só nos nomes" : "em todas";
      lado.hidden = !arquivo;
      publicar.disabled = !Object.keys(remendos()).length;
      if (!arquivo) {
        const linhas = arquivos.filter((a) => a.arquivo.includes(achar))
          .map((a) => ({caminho: [a.arquivo], onde: a.arquivo, valor: a.tamanho, tabela: true, deTodas: true}));
        if (achar.length >= LETRAS_MIN)
          for (const [nomeDela, minha] of minhas)
            linhas.push(...achados(minha, achar, nomeDela).map((l) => ({...l, caminho: [nomeDela, ...l.caminho], deTodas: true})));
        return tabela.por(linhas);
      }
      const aqui = em(raiz, caminho);
      const folha = aqui === null || typeof aqui !== "object";
      const json = JSON.stringify(aqui, null, 2);
      guardar.disabled = texto.disabled = json.length > JSON_MAX;
      // What is being written stays when an answer comes late, or another word is searched for.
      const agora = [arquivo, ...caminho, json].join("\n");
      if (agora !== mostrado) texto.value = posto = texto.disabled ? "Abra uma parte da tabela para editar." : json;
      mostrado = agora;
      const filhos = folha ? [] : Object.keys(aqui).map((k) => ({caminho: [...caminho, k], onde: k, valor: aqui[k]}));
      tabela.por(achar ? achados(aqui, achar) : filhos);
    }

    // Everything below that holds the text, whether as key or as value. A record is found by what stands in it, and
    // shown by the names on the way to it.
    function achados(aqui, achar, nomeDela = arquivo) {
      const r = [], comeco = nomeDela === arquivo ? caminho : [], raiz = minhas.get(nomeDela);
      const olhar = (v, passos) => {
        if (r.length >= ACHADOS_MAX) return;
        for (const k of Object.keys(v)) {
          const filho = v[k], dentro = filho !== null && typeof filho === "object";
          if (simples(k).includes(achar) || (!dentro && simples(filho).includes(achar))) {
            const para = dentro ? [...passos, k] : passos;
            const chave = para.join("/");
            if (para.length > comeco.length && r.at(-1)?.chave !== chave)
              r.push({caminho: para, chave, onde: comNomes(raiz, nomeDela, para), valor: em(raiz, para)});
          }
          if (dentro) olhar(filho, [...passos, k]);
        }
      };
      if (aqui !== null && typeof aqui === "object") olhar(aqui, comeco);
      return r;
    }

    // "classes › Mago › Bola de Fogo": who has a name is called by it.
    function comNomes(raiz, nomeDela, passos) {
      const r = [nomeDela];
      passos.forEach((k, i) => {
        const v = em(raiz, passos.slice(0, i + 1)), texto = v?.name ?? v?.nome ?? v?.titulo;
        if (typeof texto === "string" || i === passos.length - 1) r.push(texto ?? k);
      });
      return r.join(" › ");
    }

    function editar() {
      let novo;
      try {
        novo = JSON.parse(texto.value);
      } catch (erro) {
        throw new Error("Isto não é JSON: " + erro.message);
      }
      if (caminho.length) em(minhas.get(arquivo), caminho.slice(0, -1))[caminho.at(-1)] = novo;
      else minhas.set(arquivo, novo);
      avisar("Guardado aqui. Os jogadores só recebem o que for publicado.");
      mostrado = "";
      listar();
    }

    function remendos() {
      const r = {};
      for (const [nomeDela, minha] of minhas) {
        const d = diferenca(vivas.get(nomeDela), minha);
        if (d !== undefined) r[nomeDela] = d;
      }
      return r;
    }

    // What was edited here, on top of what the tables are by now: others may have published since they were read.
    async function aPublicar() {
      const tudo = {}, linhas = [];
      for (const nomeDela of Object.keys(remendos())) {
        const lida = vivas.get(nomeDela), agora = await lerTabela(nomeDela);
        const d = diferenca(agora, juntar(lida, minhas.get(nomeDela), agora));
        if (d === undefined) continue;
        tudo[nomeDela] = d;
        linhas.push(...mudancas(d, agora, lida, [nomeDela]));
      }
      return {tudo, linhas: linhas.sort((a, b) => !!b.deOutro - !!a.deOutro)};
    }

    async function rever() {
      await deixar();
      const {tudo, linhas} = await aPublicar();
      perguntar("Publicar", [
        h("p", {}, "Quem está jogando vai ler que deve entrar de novo."),
        listaDeMudancas(linhas.slice(0, 200)),
        !linhas.length && h("p", {className: "vazio"}, "Outro administrador já publicou o mesmo."),
        h("details", {}, h("summary", {}, "O remendo, como o servidor recebe"), h("pre", {}, JSON.stringify(tudo, null, 2))),
        botao("Jogar fora estas edições", () => {
          minhas.clear();
          document.querySelector("dialog").close();
          return abrirLista();
        }, "fino"),
      ], "Publicar", async () => {
        if (JSON.stringify((await aPublicar()).linhas) !== JSON.stringify(linhas))
          throw new Error("Outro administrador publicou enquanto isso: feche esta janela e reveja.");
        if (linhas.length) for (const parte of await emPartes(tudo)) await linha.pedir("admin:dados:publicar", {remendos: parte});
        avisar("Publicado.");
        minhas.clear();
        catalogo.esquecer();
        const [onde, dentro] = [arquivo, caminho];
        if (onde) await ler(onde);
        caminho = dentro;
        listar();
      }).janela.classList.add("larga");
    }

    // What was not edited here is read again: the numbers may have changed meanwhile.
    async function voltar() {
      const editadas = remendos();
      if (escrevendo()) editadas[arquivo] = true;
      for (const nomeDela of [...minhas.keys()]) if (!editadas[nomeDela]) minhas.delete(nomeDela);
      if (!arquivo) return abrirLista();
      await ler(arquivo);
      listar();
    }

    return {abrir: voltar, pendente: () => escrevendo() || Object.keys(remendos()).length > 0};
  },
});

// What turns `a` into `b`, as a patch that the server understands; nothing when they are equal. Records in a list of
// the same length are patched one by one, any other list is replaced.
function diferenca(a, b) {
  const estrutura = (v) => v !== null && typeof v === "object";
  const inteiro = (v) => (v === null || estrutura(v) ? {$replace: v} : v);
  if (!estrutura(a) || !estrutura(b)) return a === b ? undefined : inteiro(b);
  const listas = Array.isArray(a);
  if (listas !== Array.isArray(b) || (listas && a.length !== b.length) || "$replace" in b) return inteiro(b);
  const r = {};
  for (const k of Object.keys(a)) if (!(k in b)) r[k] = null;
  for (const k of Object.keys(b)) {
    const d = k in a ? diferenca(a[k], b[k]) : inteiro(b[k]);
    if (d !== undefined) r[k] = d;
  }
  return Object.keys(r).length ? r : undefined;
}

const igual = (a, b) => (a === undefined || b === undefined ? a === b : diferenca(a, b) === undefined);

// `minha` was made out of `lida`, while others made `agora` out of it: both kinds of changes together. Where both
// changed the same, `minha` holds.
function juntar(lida, minha, agora) {
  if (igual(lida, minha)) return agora;
  if (igual(lida, agora)) return minha;
  const tres = [lida, minha, agora], listas = tres.filter(Array.isArray);
  let partes = tres.map(porChave);
  if (partes.includes(null) && listas.length === 3 && listas.every((v) => v.length === agora.length))
    partes = tres.map((v) => new Map(v.entries()));
  if (partes.includes(null) || listas.length % 3) return minha;
  const [l, m, a] = partes;
  const r = new Map();
  for (const k of new Set([...a.keys(), ...m.keys()])) {
    const v = juntar(l.get(k), m.get(k), a.get(k));
    if (v !== undefined) r.set(k, v);
  }
  return Array.isArray(agora) ? [...r.values()] : Object.fromEntries(r);
}

// What something holds, by what it is known by: keys, or in a list the ids of its records. Nothing for a list in which
// something has no name of its own.
function porChave(v) {
  if (v === null || typeof v !== "object") return null;
  if (!Array.isArray(v)) return new Map(Object.entries(v));
  const r = new Map(v.map((x) => [typeof x === "string" ? x : x?.id, x]));
  return r.size === v.length && !r.has(undefined) ? r : null;
}

// Of two lists only what the other one does not have.
function soODiferente(a, b) {
  // The server sorts the keys of what it stores.
  const letras = (x) => JSON.stringify(x, (_, v) => (v === null || typeof v !== "object" || Array.isArray(v) ? v
    : Object.fromEntries(Object.entries(v).sort())));
  const fora = (de, outra) => {
    const ha = new Set(outra.map(letras));
    return de.filter((x) => !ha.has(letras(x)));
  };
  return [fora(a, b), fora(b, a)];
}

// The same patch for people: one line for each value, with what stood there, and what others did to it since it was
// read here.
function mudancas(remendo, antes, lida, onde) {
  const curto = (v) => {
    const t = v === undefined ? "nada" : JSON.stringify(v);
    return t.length > 160 ? t.slice(0, 160) + "…" : t;
  };
  const dois = (a, b) => {
    const listas = Array.isArray(a) && Array.isArray(b) && soODiferente(a, b);
    return (listas && listas.flat().length ? listas.map((l) => (l.length ? l : undefined)) : [a, b]).map(curto);
  };
  if (remendo === null || typeof remendo !== "object" || "$replace" in remendo) {
    const [a, d] = dois(antes, remendo === null ? undefined : typeof remendo === "object" ? remendo.$replace : remendo);
    return [{onde: onde.join(" / "), antes: a, depois: d, deOutro: !igual(lida, antes) && dois(lida, antes).join(" → ")}];
  }
  return Object.keys(remendo).flatMap((k) => mudancas(remendo[k], antes?.[k], lida?.[k], [...onde, k]));
}

// One message has a limit. All tables go together when they fit, else one after the other.
async function emPartes(remendos) {
  const {conteudo: s} = await linha.pedir("admin:dados:ler", {arquivo: "servidor"});
  const maximo = Math.max(s.rede?.mensagemMaxBytes || 32768, s.personagem?.salvarMaxBytes || 2000000) - 1000;
  const cabe = (r) => new TextEncoder().encode(JSON.stringify(r)).length <= maximo;
  if (cabe(remendos)) return [remendos];
  const partes = Object.entries(remendos).map(([nomeDela, d]) => ({[nomeDela]: d}));
  const grande = partes.find((p) => !cabe(p));
  if (grande) throw new Error(`A edição de ${Object.keys(grande)[0]} passa de ${bytes(maximo)}: publique-a em partes.`);
  return partes;
}
