"use strict";
// The line to the server: numbered requests over one WebSocket. It comes back by itself, with the same login.
//
//   const r = await linha.pedir("admin:buscar", {texto: "ana"});       // throws what the server refused
const SEM_CONTA = 4014;
const linha = {
  aoMudar: () => {},  // (true when signed in and ready)
  conta: null,
  ultimo: 0,
  esperando: new Map(),

  // The login lives as long as the browser's tab.
  get token() { return sessionStorage.getItem("orvanth.token"); },
  set token(t) { t ? sessionStorage.setItem("orvanth.token", t) : sessionStorage.removeItem("orvanth.token"); },

  abrir() {
    clearTimeout(this.relogio);
    const ws = new WebSocket(location.origin.replace(/^http/, "ws") + "/ws");
    this.ws = ws;
    ws.onopen = () => this.retomar();
    ws.onmessage = (e) => this.receber(JSON.parse(e.data));
    ws.onclose = ({code}) => {
      this.conta = null;
      for (const {recusar} of this.esperando.values()) recusar(new Error("Sem conexão com o servidor."));
      this.esperando.clear();
      // The server closes a line on which nobody signs in: that is no trouble worth telling.
      const descansou = code === SEM_CONTA;
      if (!descansou) this.aoMudar(false);
      this.relogio = setTimeout(() => this.abrir(), descansou ? 0 : 1500);
    };
  },

  receber(m) {
    if (m.t === "resp") {
      const pedido = this.esperando.get(m.r);
      this.esperando.delete(m.r);
      if (!pedido) return;
      if (m.erro) pedido.recusar(new Error(m.erro));
      else pedido.aceitar(m);
    } else if (m.t === "aviso" && m.texto) {
      avisar(m.texto, m.codigo ? "ruim" : "");
    }
  },

  pedir(tipo, dados = {}) {
    if (!this.ws || this.ws.readyState !== WebSocket.OPEN)
      return Promise.reject(new Error("Sem conexão com o servidor."));
    const r = ++this.ultimo;
    // A restore may take long: only a lost line ends the waiting.
    return new Promise((aceitar, recusar) => {
      this.esperando.set(r, {aceitar, recusar});
      this.ws.send(JSON.stringify({...dados, t: tipo, r}));
    });
  },

  async retomar() {
    if (!this.token) return this.aoMudar(false);
    try {
      this.aceitar(await this.pedir("sessao", {token: this.token}));
    } catch (erro) {
      if (this.ws.readyState !== WebSocket.OPEN) return;  // the line broke again: the login may still be good
      this.token = null;
      this.aoMudar(false);
    }
  },

  // A code stands in the server's log, works once, and makes an administrator of a new account or of a player's.
  async entrar(email, senha, codigo) {
    this.aceitar(await this.pedir("conta:entrar", {email, senha, codigo}));
  },

  async cadastrar(email, senha, codigo) {
    this.aceitar(await this.pedir("conta:criar", {email, senha, codigo}));
  },

  aceitar(r) {
    if (!r.conta.admin) {
      this.pedir("conta:sair").catch(() => {});
      this.token = null;
      throw new Error("Esta conta não é de administração. Se devia ser, o registro do servidor tem um link para ela.");
    }
    this.conta = r.conta;
    this.token = r.token;
    this.aoMudar(true);
  },

  async sair() {
    await this.pedir("conta:sair");
    this.conta = this.token = null;
    this.aoMudar(false);
  },
};
