"use strict";
const telefone = () => matchMedia("(max-width: 760px)").matches;

// A table for thousands of rows: only those in sight exist. A press on a column's head sorts by it.
//
//   const t = new Tabela({
//     chave: (l) => l.id,
//     colunas: [{id: "nome", nome: "Nome", largura: "minmax(140px, 2fr)", valor: (l) => l.nome, celula: (l) => …}],
//     abrir: (l) => …,                     // a row was pressed
//   });
//   secao.append(t.e); t.por(linhas);
//
// `valor` is what a column sorts by, and is shown when there is no `celula`. `largura` begins with the least it needs,
// in pixels. A column with `larga` is left out on a phone.
class Tabela {
  constructor({colunas, chave, abrir, vazio = "Nada aqui.", ordem = null, altura = 36}) {
    Object.assign(this, {chave, abrir, vazio, ordem, altura, linhas: [], feitas: new Map()});
    this.cabeca = h("div", {className: "cabeca", role: "row"});
    this.corpo = h("div", {className: "linhas", role: "rowgroup"});
    this.e = h("div", {className: "tabela", role: "table", tabIndex: -1}, this.cabeca, this.corpo);
    this.e.addEventListener("scroll", () => this.desenhar(), {passive: true});
    new ResizeObserver(() => this.desenhar()).observe(this.e);
    matchMedia("(max-width: 760px)").addEventListener("change", () => this.trocarColunas(this.todas));
    this.trocarColunas(colunas);
  }

  trocarColunas(colunas) {
    this.todas = colunas;
    this.colunas = colunas.filter((c) => !(telefone() && c.larga));
    const larguras = this.colunas.map((c) => c.largura || "minmax(90px, 1fr)");
    this.e.style.setProperty("--colunas", larguras.join(" "));
    this.e.style.setProperty("--minimo", larguras.reduce((soma, l) => soma + parseInt(l.match(/\d+/)[0]), 0) + "px");
    por(this.cabeca, this.colunas.map((c) =>
      h("button", {type: "button", className: c.num ? "num" : "", title: c.dica || c.nome,
        onclick: () => this.ordenar(c.id)}, c.nome, h("i", {}, this.seta(c)))));
    this.refazer();
  }

  seta(c) {
    return !this.ordem || this.ordem[0] !== c.id ? "" : this.ordem[1] > 0 ? "▲" : "▼";
  }

  // First as a person would read it, then the other way round, then as the rows came.
  ordenar(id) {
    const coluna = this.todas.find((c) => c.id === id);
    const primeiro = coluna.num ? -1 : 1;
    if (!this.ordem || this.ordem[0] !== id) this.ordem = [id, primeiro];
    else this.ordem = this.ordem[1] === primeiro ? [id, -primeiro] : null;
    this.trocarColunas(this.todas);
    this.por(this.originais);
  }

  por(linhas) {
    this.originais = linhas;
    this.linhas = linhas;
    const coluna = this.ordem && this.todas.find((c) => c.id === this.ordem[0]);
    if (coluna) {
      const ordem = this.ordem[1];
      const valores = new Map(linhas.map((l) => [l, coluna.valor(l)]));
      const letras = new Intl.Collator("pt-BR", {numeric: true, sensitivity: "base"});
      this.linhas = [...linhas].sort((a, b) => {
        const [x, y] = [valores.get(a), valores.get(b)];
        const [semX, semY] = [x === null || x === undefined, y === null || y === undefined];
        if (semX || semY) return semX - semY;  // what has no value comes last, either way
        return ordem * (typeof x === "number" && typeof y === "number" ? x - y : letras.compare(x, y));
      });
    }
    this.refazer();
  }

  // Draws every row anew; one in which somebody is typing stays as it is.
  refazer() {
    for (const [chave, e] of this.feitas)
      if (!e.contains(document.activeElement) || e === document.activeElement) {
        e.remove();
        this.feitas.delete(chave);
      }
    this.desenhar();
  }

  desenhar() {
    if (!this.e.isConnected) return requestAnimationFrame(() => this.e.isConnected && this.desenhar());
    this.corpo.style.height = Math.max(1, this.linhas.length) * this.altura + "px";
    if (!this.linhas.length) return por(this.corpo, h("p", {className: "vazio"}, this.vazio));
    this.corpo.querySelector(".vazio")?.remove();
    const folga = 6;
    const primeira = Math.max(0, Math.floor(this.e.scrollTop / this.altura) - folga);
    const ultima = Math.min(this.linhas.length, primeira + Math.ceil(this.e.clientHeight / this.altura) + 2 * folga);
    const ficam = new Set();
    for (let i = primeira; i < ultima; ++i) {
      const chave = String(this.chave(this.linhas[i]));
      ficam.add(chave);
      let e = this.feitas.get(chave);
      if (!e) {
        this.feitas.set(chave, (e = this.fazer(this.linhas[i])));
        this.corpo.append(e);
      }
      e.style.transform = `translateY(${i * this.altura}px)`;
    }
    for (const [chave, e] of this.feitas)
      if (!ficam.has(chave)) {
        e.remove();
        this.feitas.delete(chave);
      }
  }

  fazer(l) {
    const e = h("div", {className: "linha" + (this.abrir ? " abre" : ""), role: "row"});
    e.style.height = this.altura + "px";
    if (this.abrir) {
      e.tabIndex = 0;
      e.addEventListener("click", (ev) => ev.target.closest("button, input, a") || this.abrir(l));
      e.addEventListener("keydown", (ev) => ev.key === "Enter" && ev.target === e && this.abrir(l));
    }
    return por(e, this.colunas.map((c) => {
      const dentro = c.celula ? c.celula(l) : c.num ? numero(c.valor(l)) : nome(c.valor(l));
      return h("div", {role: "cell", className: c.num ? "num" : ""}, dentro);
    }));
  }
}
