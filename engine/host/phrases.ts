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
  codeTitle: "Your sign-in code",
  codeUse:
    "It opens your player on any device: enter this address there. Write it down now, and show it to nobody.",
  codeSaved: "I saved it",
  lastCode:
    "You are leaving this player. Only this address opens it again, so write it down now. If you have just started, you won't need it.",
  sharedComputer:
    "On a shared computer, stop at # and type the code in the game, because browsers remember addresses.",
  needsCode:
    "After you sign out, only your sign-in code opens this player again. Do you have it? If not, go back, and tap Customer Service in the settings.",
  signOut: "Sign out",
  stillSignedIn: "The server does not answer, so you are still signed in here. Try again in a moment.",
  signedOut: "You are signed out here. Enter your sign-in code to go on with your player.",
  lastOrNew: "Go back to your last player, or start as a new one?",
  newPlayer: "New player",
  otherPlayer:
    "This browser has another player. Sign that one out, and open yours? Afterwards, only a sign-in code opens the other one again.",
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
  lostCode:
    "Have you lost your sign-in code? Then create a new one. It replaces the old one, and signs you out on all other devices. For everything else, ask the host of this game.",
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
    noStorage: "浏览器不保存任何数据，下次会从头开始。想保留角色，请允许本页使用 Cookie。",
    codeTitle: "你的登录码",
    codeUse: "用它可以在任何设备上打开你的角色：在那里输入这个地址。现在就记下来，不要给任何人看。",
    codeSaved: "已记下",
    lastCode:
      "你正要离开这个角色，之后只有用这个地址才能再打开它，请现在记下来。如果才刚开始玩，可以不用记。",
    sharedComputer: "在公用电脑上，只输入到 # 为止，再在游戏里输入登录码，因为浏览器会记住地址。",
    needsCode:
      "退出登录后，只有用你的登录码才能再打开这个角色。你有登录码吗？没有的话，请返回，在设置里点“客服”。",
    signOut: "退出登录",
    stillSignedIn: "服务器没有回应，你还没有退出登录，请稍后再试。",
    signedOut: "你在这里已退出登录。请输入登录码，继续玩你的角色。",
    lastOrNew: "要回到上一个角色，还是从新角色开始？",
    newPlayer: "新角色",
    otherPlayer:
      "这个浏览器里有另一个角色。要退出它，打开你的角色吗？之后，另一个角色只有用登录码才能再打开。",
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
    lostCode:
      "登录码丢了吗？可以创建一个新的，旧的随即失效，其他设备也会退出登录。其他问题请找开设这个游戏的人。",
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
    noStorage: "瀏覽器不儲存任何資料，下次會從頭開始。想保留角色，請允許本頁使用 Cookie。",
    codeTitle: "你的登入碼",
    codeUse: "用它可以在任何裝置上開啟你的角色：在那裡輸入這個網址。現在就記下來，不要給任何人看。",
    codeSaved: "已記下",
    lastCode:
      "你正要離開這個角色，之後只有用這個網址才能再開啟它，請現在記下來。如果才剛開始玩，可以不用記。",
    sharedComputer: "在公用電腦上，只輸入到 # 為止，再在遊戲裡輸入登入碼，因為瀏覽器會記住網址。",
    needsCode:
      "登出後，只有用你的登入碼才能再開啟這個角色。你有登入碼嗎？沒有的話，請返回，在設定裡點「客服」。",
    signOut: "登出",
    stillSignedIn: "伺服器沒有回應，你還沒有登出，請稍後再試。",
    signedOut: "你在這裡已登出。請輸入登入碼，繼續玩你的角色。",
    lastOrNew: "要回到上一個角色，還是從新角色開始？",
    newPlayer: "新角色",
    otherPlayer:
      "這個瀏覽器裡有另一個角色。要登出它，開啟你的角色嗎？之後，另一個角色只有用登入碼才能再開啟。",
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
    lostCode:
      "登入碼遺失了嗎？可以建立一個新的，舊的隨即失效，其他裝置也會登出。其他問題請找開設這個遊戲的人。",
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
      "Este navegador não guarda nada: na próxima vez você começa do zero. Para manter seu jogador, permita cookies nesta página.",
    codeTitle: "Seu código de acesso",
    codeUse:
      "Ele abre seu jogador em qualquer aparelho: digite este endereço lá. Anote agora e não mostre a ninguém.",
    codeSaved: "Já anotei",
    lastCode:
      "Você está saindo deste jogador. Só este endereço o abre de novo, então anote agora. Se você acabou de começar, não precisa.",
    sharedComputer:
      "Em um computador compartilhado, pare no # e digite o código no jogo, porque os navegadores lembram endereços.",
    needsCode:
      "Depois de sair, só seu código de acesso abre este jogador de novo. Você tem o código? Se não, volte e toque em Atendimento nas configurações.",
    signOut: "Sair",
    stillSignedIn:
      "O servidor não responde, então você ainda não saiu da conta aqui. Tente de novo daqui a pouco.",
    signedOut: "Você saiu da conta aqui. Digite seu código de acesso para continuar com seu jogador.",
    lastOrNew: "Voltar ao seu último jogador ou começar com um novo?",
    newPlayer: "Novo jogador",
    otherPlayer:
      "Este navegador tem outro jogador. Sair dele e abrir o seu? Depois, só um código de acesso abre o outro de novo.",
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
    lostCode:
      "Perdeu seu código de acesso? Crie um novo. Ele substitui o antigo e encerra a sessão em todos os outros aparelhos. Para todo o resto, fale com quem hospeda este jogo.",
    newCode: "Novo código",
  },
};

/** Texts that the app itself shows, in the language of the game. */
export const getPhrases = () => languages[host.language] ?? en;
