type Row = [id: number, key: string, text: string];
type Table = [columns: ["ID", "KeyID", "Desc"], ...rows: Row[]];

/** English, simplified Chinese, traditional Chinese and Portuguese, by the number of the key. */
const texts: Record<number, [en: string, zh: string, tw: string, pt: string]> = {
  3: ["Reminder", "提示", "提示", "Aviso"],
  27: ["OK", "确定", "確定", "OK"],
  136: ["Cancel", "取消", "取消", "Cancelar"],
  176: ["Confirm", "确认", "確認", "Confirmar"],
  689: [
    "Game configuration load failed, please restart the game or try again",
    "游戏配置加载失败，请重启游戏或重试",
    "遊戲設定載入失敗，請重新啟動遊戲或重試",
    "Falha ao carregar a configuração do jogo, reinicie o jogo ou tente novamente",
  ],
  690: ["Restart", "重启", "重新啟動", "Reiniciar"],
  691: ["Retry", "重试", "重試", "Tentar de novo"],
  11205: [
    "Privacy Policy URL copied",
    "隐私政策链接已复制",
    "隱私權政策連結已複製",
    "Link da Política de Privacidade copiado",
  ],
  12086: ["Loading resources", "正在加载资源", "正在載入資源", "Carregando recursos"],
  12087: ["Preload resources", "预加载资源", "預先載入資源", "Pré-carregando recursos"],
  12088: ["Updating resources", "正在更新资源", "正在更新資源", "Atualizando recursos"],
  12089: ["Loading configuration", "加载配置中", "載入設定中", "Carregando configuração"],
  12090: ["Game login in progress", "游戏登录中", "遊戲登入中", "Entrando no jogo"],
  12091: ["Check for updates", "检查更新", "檢查更新", "Verificando atualizações"],
  12092: ["Load game data", "加载游戏数据", "載入遊戲資料", "Carregando dados do jogo"],
  12674: [
    "The network is not good, please try again",
    "网络不佳，请重试",
    "網路不佳，請重試",
    "A rede não está boa, tente novamente",
  ],
  12675: [
    "Say no to bad games and pirated copies. Protect yourself and watch out for scams.\\n",
    "抵制不良游戏，拒绝盗版游戏。注意自我保护，谨防受骗上当。\\n",
    "抵制不良遊戲，拒絕盜版遊戲。注意自我保護，謹防受騙上當。\\n",
    "Diga não a jogos nocivos e cópias piratas. Proteja-se e cuidado com golpes.\\n",
  ],
  12676: [
    "A little play keeps the mind fresh, too much wears you out. Plan your time and enjoy a healthy life.",
    "适度游戏益脑，沉迷游戏伤身。合理安排时间，享受健康生活。",
    "適度遊戲益腦，沉迷遊戲傷身。合理安排時間，享受健康生活。",
    "Jogar um pouco faz bem à mente, jogar demais cansa. Organize seu tempo e viva com saúde.",
  ],
  12677: ["", "", "", ""],
  12678: ["", "", "", ""],
  12679: ["", "", "", ""],
  12680: ["", "", "", ""],
  12681: ["", "", "", ""],
  12682: ["", "", "", ""],
  12683: ["", "", "", ""],
  12684: ["", "", "", ""],
  12692: [
    "",
    "本游戏包含卡通风格的战斗和应用内购买。未成年人请在监护人指导下游玩，并合理安排游戏时间。",
    "本遊戲包含卡通風格的戰鬥和應用程式內購買。未成年人請在監護人指導下遊玩，並合理安排遊戲時間。",
    "Este jogo contém batalhas em estilo de desenho animado e compras no aplicativo. Menores de idade devem jogar com a orientação de um responsável e com tempo equilibrado.",
  ],
  12695: [
    "Please open the settings interface, grant friend information permission, and then view the ranking.",
    "请打开设置界面，授予好友信息权限后再查看排行榜。",
    "請開啟設定介面，授予好友資訊權限後再查看排行榜。",
    "Abra as configurações, permita o acesso às informações de amigos e depois veja o ranking.",
  ],
  12700: ["\\tHealthy game advice\\n", "健康游戏忠告\\n", "健康遊戲忠告\\n", "Jogue com saúde\\n"],
  12702: ["Connect game server", "连接游戏服务器", "連線至遊戲伺服器", "Conectando ao servidor do jogo"],
  8000294: ["Support", "客服", "客服", "Suporte"],
  8000295: ["Repair", "修复", "修復", "Reparar"],
};

const createTable = (column: number): Table => [
  ["ID", "KeyID", "Desc"],
  ...Object.entries(texts).map(([id, row]): Row => [Number(id), `i18n_${id}`, row[column]]),
];

/**
 * Built-in texts for the first screens, and for the dialog that reports that the text tables can't be loaded.
 * By language, in the format of a table file, with the same texts as in the tables.
 */
export const i18n_local_const: Record<string, Table | undefined> = {
  str_zh: createTable(1),
  str_en: createTable(0),
  str_en_zh: createTable(1),
  str_zh_tw: createTable(2),
  str_en_pt: createTable(3),
};
