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
    "This browser keeps nothing here: next time you begin anew. To keep your player, allow cookies, and open the game in a tab of its own.",
  codeTitle: "Your sign-in code",
  codeFor: (name: string) =>
    `Is ${name} your player? The code opens ${name} on any device. After signing out, nothing else does.`,
  codeUse:
    "It opens your player on any device: enter this address there. Write it down now, and show it to nobody.",
  codeSaved: "I saved it",
  sharedComputer:
    "On a shared computer, enter only the part that ends with #. The game then asks for the code.",
  needsCode:
    "If this isn't your player, sign out. If it is, only your sign-in code opens it again. Have you lost the code? Then go back, and tap Customer Service in the settings.",
  signOut: "Sign out",
  stillSignedIn: "The server does not answer, so you are still signed in here. Try again in a moment.",
  enterCodeToGoOn: "To go on with your player, enter your sign-in code. No code? Ask the host of this game.",
  newPlayer: "New player",
  whoPlays: "Who is playing?",
  haveCode: "I have a sign-in code",
  openPlayer: (name: string) => `This link opens the player ${name}. Is that you?`,
  replacePlayer: (last: string, name: string) =>
    `Sign out ${last}, and open ${name}? Only a sign-in code opens ${last} again.`,
  copy: "Copy",
  copied: "Copied",
  signIn: "Sign in",
  back: "Back",
  enterCode:
    "Enter your sign-in code. You got it when you linked your account. If it is lost, tap Customer Service in the settings of your other device, or ask the host of this game.",
  wrongCode: "This code is not valid. Compare each character. Only your latest code works.",
  noServer: "The server does not answer. Try again in a moment.",
  support: "Customer Service",
  askHost: "The host of this game can help you.",
  lostCode: (name: string) =>
    `Have you lost the sign-in code of ${name}? Then create a new one. It replaces the old one, and signs you out on all other devices. For everything else, ask the host of this game.`,
  newCode: "New code",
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
    noStorage:
      "浏览器在这里不保存任何数据，下次会从头开始。想保留角色，请允许使用 Cookie，并在单独的标签页中打开游戏。",
    codeTitle: "你的登录码",
    codeFor: (name) =>
      `“${name}”是你的角色吗？登录码可以在任何设备上打开“${name}”。退出登录后，只有用登录码才能再打开。`,
    codeUse: "用它可以在任何设备上打开你的角色：在那里输入这个地址。现在就记下来，不要给任何人看。",
    codeSaved: "已记下",
    sharedComputer: "在公用电脑上，只输入以 # 结尾的那一部分，游戏随后会让你输入登录码。",
    needsCode:
      "如果这不是你的角色，请退出登录。如果是，之后只有用你的登录码才能再打开它。登录码丢了吗？那就返回，在设置里点“客服”。",
    signOut: "退出登录",
    stillSignedIn: "服务器没有回应，你还没有退出登录，请稍后再试。",
    enterCodeToGoOn: "想继续玩你的角色，请输入登录码。没有登录码？请找开设这个游戏的人。",
    newPlayer: "新角色",
    whoPlays: "谁在玩？",
    haveCode: "我有登录码",
    openPlayer: (name) => `这个链接会打开角色“${name}”。这是你吗？`,
    replacePlayer: (last, name) => `要退出“${last}”，打开“${name}”吗？之后只有用登录码才能再打开“${last}”。`,
    copy: "复制",
    copied: "已复制",
    signIn: "登录",
    back: "返回",
    enterCode:
      "请输入登录码，它在你绑定账号时显示过。如果丢了，请在另一台设备的设置里点“客服”，或者找开设这个游戏的人。",
    wrongCode: "登录码无效，请逐个字符核对。只有最新的登录码有效。",
    noServer: "服务器没有回应，请稍后再试。",
    support: "客服",
    askHost: "开设这个游戏的人可以帮你。",
    lostCode: (name) =>
      `“${name}”的登录码丢了吗？可以创建一个新的，旧的随即失效，其他设备也会退出登录。其他问题请找开设这个游戏的人。`,
    newCode: "新登录码",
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
    noStorage:
      "瀏覽器在這裡不儲存任何資料，下次會從頭開始。想保留角色，請允許使用 Cookie，並在單獨的分頁中開啟遊戲。",
    codeTitle: "你的登入碼",
    codeFor: (name) =>
      `「${name}」是你的角色嗎？登入碼可以在任何裝置上開啟「${name}」。登出後，只有用登入碼才能再開啟。`,
    codeUse: "用它可以在任何裝置上開啟你的角色：在那裡輸入這個網址。現在就記下來，不要給任何人看。",
    codeSaved: "已記下",
    sharedComputer: "在公用電腦上，只輸入以 # 結尾的那一部分，遊戲隨後會讓你輸入登入碼。",
    needsCode:
      "如果這不是你的角色，請登出。如果是，之後只有用你的登入碼才能再開啟它。登入碼遺失了嗎？那就返回，在設定裡點「客服」。",
    signOut: "登出",
    stillSignedIn: "伺服器沒有回應，你還沒有登出，請稍後再試。",
    enterCodeToGoOn: "想繼續玩你的角色，請輸入登入碼。沒有登入碼？請找開設這個遊戲的人。",
    newPlayer: "新角色",
    whoPlays: "誰在玩？",
    haveCode: "我有登入碼",
    openPlayer: (name) => `這個連結會開啟角色「${name}」。這是你嗎？`,
    replacePlayer: (last, name) =>
      `要登出「${last}」，開啟「${name}」嗎？之後只有用登入碼才能再開啟「${last}」。`,
    copy: "複製",
    copied: "已複製",
    signIn: "登入",
    back: "返回",
    enterCode:
      "請輸入登入碼，它在你綁定帳號時顯示過。如果遺失了，請在另一台裝置的設定裡點「客服」，或者找開設這個遊戲的人。",
    wrongCode: "登入碼無效，請逐個字元核對。只有最新的登入碼有效。",
    noServer: "伺服器沒有回應，請稍後再試。",
    support: "客服",
    askHost: "開設這個遊戲的人可以幫你。",
    lostCode: (name) =>
      `「${name}」的登入碼遺失了嗎？可以建立一個新的，舊的隨即失效，其他裝置也會登出。其他問題請找開設這個遊戲的人。`,
    newCode: "新登入碼",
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
      "O navegador não guarda nada aqui: na próxima vez você começa do zero. Para manter seu jogador, permita cookies e abra o jogo em uma aba própria.",
    codeTitle: "Seu código de acesso",
    codeFor: (name) =>
      `${name} é seu jogador? O código abre ${name} em qualquer aparelho. Depois de sair da conta, só ele abre.`,
    codeUse:
      "Ele abre seu jogador em qualquer aparelho: digite este endereço lá. Anote agora e não mostre a ninguém.",
    codeSaved: "Já anotei",
    sharedComputer:
      "Em um computador compartilhado, digite só a parte que termina em #. O jogo então pede o código.",
    needsCode:
      "Se este jogador não é seu, toque em Sair. Se é, só seu código de acesso o abre de novo. Perdeu o código? Então volte e toque em Atendimento nas configurações.",
    signOut: "Sair",
    stillSignedIn:
      "O servidor não responde, então você ainda não saiu da conta aqui. Tente de novo daqui a pouco.",
    enterCodeToGoOn:
      "Para continuar com seu jogador, digite seu código de acesso. Sem código? Fale com quem hospeda este jogo.",
    newPlayer: "Novo jogador",
    whoPlays: "Quem está jogando?",
    haveCode: "Tenho um código de acesso",
    openPlayer: (name) => `Este link abre o jogador ${name}. É você?`,
    replacePlayer: (last, name) =>
      `Sair de ${last} e abrir ${name}? Depois, só um código de acesso abre ${last} de novo.`,
    copy: "Copiar",
    copied: "Copiado",
    signIn: "Entrar",
    back: "Voltar",
    enterCode:
      "Digite seu código de acesso. Você o recebeu ao vincular sua conta. Se o perdeu, toque em Atendimento nas configurações do outro aparelho, ou fale com quem hospeda este jogo.",
    wrongCode: "Este código não é válido. Confira cada caractere. Só o seu código mais recente funciona.",
    noServer: "O servidor não responde. Tente de novo daqui a pouco.",
    support: "Atendimento",
    askHost: "Quem hospeda este jogo pode ajudar você.",
    lostCode: (name) =>
      `Perdeu o código de acesso de ${name}? Crie um novo. Ele substitui o antigo e encerra a sessão em todos os outros aparelhos. Para todo o resto, fale com quem hospeda este jogo.`,
    newCode: "Novo código",
  },
};

/** Texts that the app itself shows, in the language of the game. */
export const getPhrases = () => languages[host.language] ?? en;
