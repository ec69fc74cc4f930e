import { host } from "./host";

const en = {
  store: "Store",
  offer: (goods: string, price: string) => `${goods} for $${price}`,
  buy: "Buy",
  cancel: "Cancel",
  orderPending: "Your last purchase is still on its way.",
  noResponse: "The store does not answer. What you have bought comes as soon as it does.",
  failed: "The store could not complete the purchase.",
  video: "Video",
  reward: "Your reward is near",
  close: "Close",
  share: "Share",
  invite: "Tell your friends about the game",
  closed: "The game is closed.",
  start: "Start again",
  noStorage:
    "This browser keeps nothing: next time you begin anew. To keep your player, allow cookies for this page.",
};

const languages: Record<string, typeof en> = {
  en,
  zh: {
    store: "商店",
    offer: (goods, price) => `${goods}：$${price}`,
    buy: "购买",
    cancel: "取消",
    orderPending: "上一笔购买还在处理中。",
    noResponse: "商店没有回应。恢复后，你购买的物品会自动送达。",
    failed: "商店未能完成这笔购买。",
    video: "视频",
    reward: "奖励马上就到",
    close: "关闭",
    share: "分享",
    invite: "把这个游戏告诉朋友吧",
    closed: "游戏已关闭。",
    start: "重新开始",
    noStorage: "浏览器不保存任何数据，下次会从头开始。想保留角色，请允许本页使用 Cookie。",
  },
  zh_tw: {
    store: "商店",
    offer: (goods, price) => `${goods}：$${price}`,
    buy: "購買",
    cancel: "取消",
    orderPending: "上一筆購買還在處理中。",
    noResponse: "商店沒有回應。恢復後，你購買的物品會自動送達。",
    failed: "商店未能完成這筆購買。",
    video: "影片",
    reward: "獎勵馬上就到",
    close: "關閉",
    share: "分享",
    invite: "把這個遊戲告訴朋友吧",
    closed: "遊戲已關閉。",
    start: "重新開始",
    noStorage: "瀏覽器不儲存任何資料，下次會從頭開始。想保留角色，請允許本頁使用 Cookie。",
  },
  pt: {
    store: "Loja",
    offer: (goods, price) => `${goods} por $${price}`,
    buy: "Comprar",
    cancel: "Cancelar",
    orderPending: "Sua última compra ainda está a caminho.",
    noResponse: "A loja não responde. Sua compra chega assim que ela voltar.",
    failed: "A loja não conseguiu concluir a compra.",
    video: "Vídeo",
    reward: "Sua recompensa está chegando",
    close: "Fechar",
    share: "Compartilhar",
    invite: "Conte do jogo aos seus amigos",
    closed: "O jogo está fechado.",
    start: "Começar de novo",
    noStorage:
      "Este navegador não guarda nada: na próxima vez você começa do zero. Para manter seu jogador, permita cookies nesta página.",
  },
};

/** Texts that the app itself shows, in the language of the game. */
export const getPhrases = () => languages[host.language] ?? en;
