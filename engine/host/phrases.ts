import { host } from "./host";

const en = {
  store: "Store",
  offer: (goods: string, price: string) => `${goods} for $${price}`,
  buy: "Buy",
  cancel: "Cancel",
  busy: "Your last purchase is still on its way.",
  silent: "The store does not answer. What you have bought comes as soon as it does.",
  failed: "The store could not complete the purchase.",
  late: "Your last purchase has arrived.",
  video: "Video",
  reward: "Your reward is near",
  close: "Close",
  share: "Share",
  invite: "Tell your friends about the game",
};

const languages: Record<string, typeof en> = {
  en,
  zh: {
    store: "商店",
    offer: (goods, price) => `${goods}：$${price}`,
    buy: "购买",
    cancel: "取消",
    busy: "上一笔购买还在处理中。",
    silent: "商店没有回应。恢复后，你购买的物品会自动送达。",
    failed: "商店未能完成这笔购买。",
    late: "你上一笔购买的物品已送达。",
    video: "视频",
    reward: "奖励马上就到",
    close: "关闭",
    share: "分享",
    invite: "把这个游戏告诉朋友吧",
  },
  zh_tw: {
    store: "商店",
    offer: (goods, price) => `${goods}：$${price}`,
    buy: "購買",
    cancel: "取消",
    busy: "上一筆購買還在處理中。",
    silent: "商店沒有回應。恢復後，你購買的物品會自動送達。",
    failed: "商店未能完成這筆購買。",
    late: "你上一筆購買的物品已送達。",
    video: "影片",
    reward: "獎勵馬上就到",
    close: "關閉",
    share: "分享",
    invite: "把這個遊戲告訴朋友吧",
  },
  pt: {
    store: "Loja",
    offer: (goods, price) => `${goods} por $${price}`,
    buy: "Comprar",
    cancel: "Cancelar",
    busy: "Sua última compra ainda está a caminho.",
    silent: "A loja não responde. Sua compra chega assim que ela voltar.",
    failed: "A loja não conseguiu concluir a compra.",
    late: "Sua última compra chegou.",
    video: "Vídeo",
    reward: "Sua recompensa está chegando",
    close: "Fechar",
    share: "Compartilhar",
    invite: "Conte do jogo aos seus amigos",
  },
};

/** What the app itself says to the player, in the language of the game. */
export const phrases = () => languages[host.language] ?? en;
