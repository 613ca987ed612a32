"use strict";
// The pieces of which every section is built.
//
// Nothing on this page is ever written as HTML: `h` makes elements, and whatever text it gets stays text. Names,
// letters and complaints come from players, who may write what they like.

// h("p", {className: "suave"}, "Olá, ", h("b", {}, nome))
function h(tipo, propriedades, ...filhos) {
  const e = document.createElement(tipo);
  for (const [chave, valor] of Object.entries(propriedades || {})) {
    if (valor === undefined || valor === null || valor === false) continue;
    if (chave.startsWith("on")) e.addEventListener(chave.slice(2), valor);
    else if (chave in e) e[chave] = valor;
    else e.setAttribute(chave, valor === true ? "" : valor);
  }
  por(e, filhos, true);
  return e;
}

// Puts new contents into an element.
function por(e, filhos, juntar = false) {
  const bons = [filhos].flat(Infinity).filter((f) => f !== undefined && f !== null && f !== false);
  if (juntar) e.append(...bons);
  else e.replaceChildren(...bons);
  return e;
}

// A name that a player chose: whatever signs it holds, it changes nothing around it.
const nome = (texto) => h("bdi", {className: "nome", title: String(texto ?? "")}, String(texto ?? "—"));

// --- numbers and times ---

const numero = (n) => (n === null || n === undefined || n === "" ? "—" : Number(n).toLocaleString("pt-BR"));
// "1 valor", "3 valores"
const quantos = (n, um, muitos) => `${numero(n)} ${n === 1 ? um : muitos}`;
const data = (ms) =>
  ms ? new Date(ms).toLocaleString("pt-BR", {dateStyle: "short", timeStyle: "medium"}) : "—";
// Short, for columns: the day only when it is another one.
function hora(ms) {
  const t = new Date(ms), hoje = t.toDateString() === new Date().toDateString();
  return t.toLocaleString("pt-BR", hoje ? {timeStyle: "medium"} : {day: "2-digit", month: "2-digit", hour: "2-digit", minute: "2-digit"});
}
function bytes(n) {
  const unidades = ["B", "KB", "MB", "GB"];
  let i = 0;
  for (; n >= 1024 && i < unidades.length - 1; ++i) n /= 1024;
  return n.toLocaleString("pt-BR", {maximumFractionDigits: n < 10 && i ? 1 : 0}) + " " + unidades[i];
}
function haQuanto(ms) {
  if (!ms) return "—";
  const min = Math.round((Date.now() - ms) / 60000);
  if (min < 1) return "agora";
  if (min < 60) return `há ${min} min`;
  return min < 1440 ? `há ${Math.round(min / 60)} h` : `há ${Math.round(min / 1440)} d`;
}
// For searching: small letters without accents.
const simples = (t) => String(t ?? "").normalize("NFD").replace(/[\u0300-\u036f]/g, "").toLowerCase();

// --- buttons and fields ---

// What it does may take a while: meanwhile it cannot be pressed again, and what goes wrong is shown.
function botao(texto, fazer, tipo = "") {
  const b = h("button", {type: "button", className: "botao " + tipo}, texto);
  b.addEventListener("click", async () => {
    b.disabled = true;
    await tentar(fazer);
    b.disabled = false;
  });
  return b;
}

async function tentar(fazer) {
  try {
    return await fazer();
  } catch (erro) {
    avisar(erro.message, "ruim");
  }
}

// A field with its label. `e` is the input itself.
function campo(rotulo, e) {
  return h("label", {className: "campo"}, h("span", {}, rotulo), e);
}

// escolha([["", "Todas"], ["mundo", "Mundo"]], "", mudou)
function escolha(opcoes, valor, mudou) {
  const e = h("select", {onchange: () => mudou && mudou(e.value)});
  por(e, opcoes.map(([v, texto]) => h("option", {value: v}, texto)));
  e.value = valor;
  return e;
}

// A search field that waits until somebody has stopped typing.
function busca(dica, mudou, espera = 250) {
  let relogio = 0;
  const agora = () => (clearTimeout(relogio), mudou(e.value));
  const e = h("input", {
    type: "search",
    placeholder: dica,
    "aria-label": dica,
    oninput: () => (clearTimeout(relogio), (relogio = setTimeout(agora, espera))),
    onkeydown: (ev) => ev.key === "Enter" && agora(),
  });
  return e;
}

// Small buttons of which one is chosen.
function abas(opcoes, valor, mudou) {
  const e = h("div", {className: "abas", role: "tablist"});
  e.escolher = (v) => {
    for (const b of e.children) b.setAttribute("aria-selected", b.dataset.valor === v);
  };
  por(e, opcoes.map(([v, texto]) => {
    const b = h("button", {type: "button", role: "tab", onclick: () => (e.escolher(v), mudou(v))}, texto);
    b.dataset.valor = v;
    return b;
  }));
  e.escolher(valor);
  return e;
}

// A picture of the game, named as the tables name it; nothing without one.
const imagem = (caminho) =>
  caminho && h("img", {className: "figura", src: "/admin/" + caminho, alt: "", loading: "lazy",
    onerror: (ev) => ev.target.remove()});

const selo = (texto, tipo = "") => h("span", {className: "selo " + tipo}, texto);

// --- notices and questions ---

function avisar(texto, tipo = "bom") {
  let lugar = document.querySelector(".avisos");
  if (!lugar) document.body.append((lugar = h("div", {className: "avisos", role: "status"})));
  // On top of an open question, which lies above everything else.
  const pergunta = document.querySelector("dialog[open]");
  (pergunta || document.body).append(lugar);
  const aviso = h("div", {className: "aviso " + tipo, onclick: () => aviso.remove()}, texto);
  lugar.append(aviso);
  setTimeout(() => aviso.remove(), tipo === "ruim" ? 9000 : 5000);
}

// Asks something in a window of its own. `fazer` runs when the main button is pressed; the window closes once it
// has succeeded. Without `fazer` it only shows.
function perguntar(titulo, corpo, texto, fazer, tipo = "ouro") {
  const janela = h("dialog", {className: "janela", "aria-label": titulo});
  const certo = h("button", {type: "submit", className: "botao " + tipo}, texto);
  const forma = h(
    "form",
    {method: "dialog"},
    h("h2", {}, titulo),
    h("div", {className: "corpo"}, corpo),
    h("footer", {}, fazer && h("button", {type: "button", className: "botao", onclick: () => janela.close()}, "Cancelar"),
      certo),
  );
  forma.addEventListener("submit", async (ev) => {
    ev.preventDefault();
    certo.disabled = true;
    const pronto = await tentar(async () => (await fazer?.(), true));
    certo.disabled = false;
    if (pronto) janela.close();
  });
  janela.addEventListener("close", () => {
    const avisos = janela.querySelector(".avisos");
    if (avisos) document.body.append(avisos);
    janela.remove();
  });
  const corpoDela = forma.querySelector(".corpo"), mexeu = () => janela.classList.toggle("mexida", !!fazer);
  corpoDela.addEventListener("input", mexeu);
  corpoDela.addEventListener("click", (ev) => ev.target.closest("button") && mexeu());
  janela.append(forma);
  document.body.append(janela);
  janela.showModal();
  return {janela, certo};
}

// Goes on only when the answer is yes.
const certeza = (titulo, corpo, texto, tipo) => new Promise((sim, nao) =>
  perguntar(titulo, corpo, texto, sim, tipo).janela.addEventListener("close", () => nao(new Error("Nada mudou."))));

// Buttons that fill a number in: [["1 h", 60], …]
function atalhos(e, opcoes) {
  return h(
    "div",
    {className: "atalhos"},
    opcoes.map(([texto, valor]) =>
      h("button", {type: "button", onclick: () => ((e.value = valor), e.dispatchEvent(new Event("input")))}, texto)),
  );
}
