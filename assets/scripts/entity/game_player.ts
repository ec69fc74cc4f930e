import { bigint, int, mapOf, nested, record, string, uint } from "./record";
import type { Key } from "./tracked_object";

/** The player's record, as the server knows it. The login fills it, and deltas keep it up to date. */
export class GamePlayer extends record("GamePlayer", {
  PlayerUid: bigint,
  RandomSeed: uint,
  AccountUid: bigint,
  UserName: string,
  MoveSpeedProp: nested("GamePlayerProp"),
  MissProp: nested("GamePlayerProp"),
  HpProp: nested("GamePlayerProp"),
  AttackProp: nested("GamePlayerProp"),
  RecoverProp: nested("GamePlayerProp"),
  AttackSpeedProp: nested("GamePlayerProp"),
  CritProp: nested("GamePlayerProp"),
  CritDmgProp: nested("GamePlayerProp"),
  DoubleShotsProp: nested("GamePlayerProp"),
  TripleShotsProp: nested("GamePlayerProp"),
  CoinAdditionProp: nested("GamePlayerProp"),
  PartnerDmgProp: nested("GamePlayerProp"),
  PartnerAtkSpeedProp: nested("GamePlayerProp"),
  SkillCDProp: nested("GamePlayerProp"),
  BossDmgProp: nested("GamePlayerProp"),
  PickGetProp: nested("GamePlayerProp"),
  MineStoreProp: nested("GamePlayerProp"),
  MineSpeedProp: nested("GamePlayerProp"),
  ExpendRewardProp: nested("GamePlayerProp"),
  /** By item ID. */
  BagManager: mapOf("GameItem"),
  /** By gloop ID. */
  GloopManager: mapOf("GameGloop"),
  MineManager: nested("GameMineManager"),
  /** Current stage. */
  CurProgress: uint,
  /**
   * 1 from a defeat until the player calls the boss again. In the meantime, the stages before the boss
   * repeat.
   */
  CurProgressLoop: uint,
  /** Highest stage reached. */
  MaxProgress: uint,
  /** By task ID. */
  GameSimpleTaskManager: mapOf("GameSimpleTask"),
  EquipManager: nested("GameEquipManager"),
  PartnerManager: nested("GamePartnerManager"),
  SkillManager: nested("GameSkillManager"),
  /** By summon type: 1 equipment, 2 skill books, 3 pets. */
  DrawManager: mapOf("GameDrawCard"),
  /** Logs the client in again after a lost connection. Never show or log it. */
  Token: string,
  ADSManager: nested("GameADSManager"),
  timeManger: nested("TimeItem"),
  HookRewardManger: nested("HookReward"),
  DungeonMgr: nested("DungeonManager"),
  ResearchManager: nested("GameResearchManager"),
  BlessMgr: nested("GameBlessManager"),
  FlyBoxMgr: nested("GameFlyBoxManager"),
  LoginRewardRecord: nested("LoginRewardRecord"),
  MailMgr: nested("GameMailManager"),
  TaskCountManger: nested("TaskCountItem"),
  GuideMgr: nested("GuideManager"),
  SevenTaskMgr: nested("SevenTaskManager"),
  /** By the ID of the product's table row, not by the store's product ID. */
  ProductMgr: mapOf("ProductItem"),
  RemainsManager: nested("GameRemainsManager"),
  MasteryManager: nested("GameMasteryManager"),
  GloopExpAdditionProp: nested("GamePlayerProp"),
  FightTimeProp: nested("GamePlayerProp"),
  BaseAttackProp: nested("GamePlayerProp"),
  SkillDmgProp: nested("GamePlayerProp"),
  CollectionMgr: nested("GameCollectionManager"),
  /** By exchange ID. */
  ExchangeMgr: mapOf("ExchangeItem"),
  /** By pact page. */
  ContractMgr: mapOf("ContractManager"),
  RegionMgr: nested("RegionManager"),
  ReissueOrderMgr: mapOf("GameReissueOrder"),
  OtherPropMgr: nested("GameOtherPropMgr"),
  BattlePassMgr: nested("GameBattlePassManager"),
  CreateAccountInviterInfo: nested("InviterInfo"),
  ShareActVer: string,
  ServerId: int,
  TempDataMgr: nested("TempDataMgr"),
  StringPropMgr: nested("StringPropManager"),
  GuildManager: nested("PlayerGuildManager"),
  GuildTechManager: nested("GameGuildTechManager"),
  PayStatsManager: nested("GamePayStatsManager"),
  TimeLimitMgr: mapOf("TimeLimitItem"),
  ChampionMgr: nested("GameChampionManager"),
  CujuActManager: nested("GameCujuActManager"),
  FirstRechargeManager: nested("FirstRechargeManager"),
  OpenId: string,
  MineChampionMgr: nested("GameMineChampionManager"),
  ShopMgr: mapOf("GameShopManager"),
  IntClientId: int,
  UgcManager: nested("GameUgcManager"),
  ArtifactManager: nested("GameArtifactManager"),
  /** By hero pool. */
  GameGloopDrawManager: mapOf("GameGloopDraw"),
  accumulateMgr: nested("GameAccumulateManger"),
  welfareManager: nested("GameWelfareManager"),
  /** By line-up type, which is a fight type. */
  LineupMgr: mapOf("LineupManager"),
  /** By chapter of the Gloop Guide. */
  chapterMgr: mapOf("GameChapterManager"),
  ArenaInfo: nested("GameArenaInfo"),
  /** By cycle key. */
  CycleManager: mapOf("CycleItem"),
  RegionId: int,
  /** By card type: 1 life, 2 week, 3 month, 100 hero draw. */
  PrivilegeMgr: mapOf("PrivilegeItem"),
  DropManager: nested("DropSysManager"),
  /** By subscription ID. */
  subscribeMgr: mapOf("SubscribeObj"),
  RoleDrawManager: nested("GameRoleDrawManager"),
  SummonWeekManager: nested("GameSummonWeekManager"),
  ActivityManager: nested("GameActivityManager"),
  DecorateManager: nested("GameDecorateManager"),
  WingsManager: nested("GameWingsManager"),
  ConsumeManager: mapOf("ConsumeItem"),
  GVGMgr: nested("GameGVGManager"),
  DomainMgr: nested("GameDomainManager"),
  WorldBossMgr: nested("GameWorldBossManager"),
  LinkageCardMgr: nested("GameLinkageCardManager"),
  FashionMgr: nested("GameFashionManager"),
  MountMgr: nested("GameMountManager"),
  Questionnaire: nested("QuestionnaireManager"),
  PersistDataManager: mapOf("PersistItem"),
  ProgressChampionMgr: nested("GameProgressChampionManager"),
  NewVipMgr: nested("NewVipMgr"),
  GuardMgr: nested("GameGuardManager"),
  LegendGloopDrawManager: nested("GameLegendGloopDrawManager"),
  WeekBattlePassMgr: nested("WeekBattlePassManager"),
  PlayerBase: nested("GamePlayerBase"),
  FlagManager: nested("GameFlagManager"),
  LoginSignManager: nested("GameLoginSignManager"),
  /** By gloop ID. */
  BlopAwakeningMgr: mapOf("BlopAwakeningItem"),
  // An older version, from 2 January 2027, stored a number in the next slot. A new field would start with it.
}) {
  /**
   * Number of changes to each field so far, by slot. If the number is the same as before, the field hasn't
   * changed.
   */
  declare readonly _changes: number[];

  constructor() {
    super();
    this._changes = new Array(this._slots.length).fill(0);
  }

  protected override _markChanged(slot: Key, before: unknown) {
    this._changes[Number(slot)]++;
    super._markChanged(slot, before);
  }

  /** Only logs the ID, because the record is long and contains the token. */
  override toJSON() {
    return { PlayerUid: this.PlayerUid };
  }
}
