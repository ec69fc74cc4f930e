import { scheduler } from "#engine/scheduler";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import "#scripts/client_core/phone/sdk_event";
import "#scripts/client_core/time/time_scheduler";
import { type BusinessModules, bus } from "#scripts/client_core/modules/business";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { eventsByCheck, loginChecks, throttledEvents } from "./red_dot_events";
import { RedDotConfig, RedDotKey, type RedDotMap } from "./red_dot_key";
import {
  type RedDotCallback,
  RedDotNode,
  RedDotNodeType,
  type RedDotResult,
  type RedDotState,
} from "./red_dot_node";

type EventCheck = keyof typeof eventsByCheck;
type Check = Exclude<EventCheck, "onUpdateNum"> | (typeof loginChecks)[number] | "checkJuniorWing";

/** Item types whose counts affect badges, as numbered in the item table. */
enum ItemType {
  WingDebris = 16,
  Fashion = 18,
  SeniorWing = 23,
}

/**
 * Type of the data manager that is registered as `Name`. For a class with a single instance, the instance's
 * type.
 */
type Manager<Name extends keyof BusinessModules> = BusinessModules[Name] extends {
  getInstance(): infer Instance;
}
  ? Instance
  : BusinessModules[Name];

/** Names of the target's methods that accept these arguments. */
type MethodName<Target, Arguments extends unknown[]> = {
  // biome-ignore lint/suspicious/noExplicitAny: any truthy result shows the badge
  [Key in keyof Target]-?: Target[Key] extends (...args: Arguments) => any ? Key : never;
}[keyof Target] &
  string;

/**
 * All badges, as a tree whose keys the screens follow. After an event of a feature, its badges are checked
 * again by calling its data manager, which is found by name. Badges stay off while their manager hasn't
 * loaded. Some managers set their badges themselves, with `setRedDot`.
 */
export class RedDotSystem {
  private static _instance: RedDotSystem | undefined;
  _nodeTree: RedDotNode | undefined = undefined;
  _redNodeDic = new Map<string, RedDotNode>();
  private readonly pendingChecks = new Set<Check>();

  /** Returns the single instance. The first call creates it. */
  static getInstance() {
    if (!RedDotSystem._instance) {
      // Stored before the first checks run, because the managers that they call use `getInstance` as well.
      RedDotSystem._instance = new RedDotSystem();
      RedDotSystem._instance.init();
      RedDotSystem._instance.checkAll();
    }
    return RedDotSystem._instance;
  }

  private constructor() {
    Notifier.setThrottles(throttledEvents.map((name) => GameEventType[name]));
    for (const [check, events] of Object.entries(eventsByCheck)) {
      for (const name of events) {
        const event = findLateEvent(name);
        if (event) Notifier.listen(event, this.createListener(check as EventCheck), this);
      }
    }
  }

  // The tree

  init() {
    this._redNodeDic = new Map();
    this.createTree(RedDotConfig);
  }

  createTree({ RedDotRoot }: RedDotMap) {
    this._nodeTree = this.createNode(RedDotRoot, "RedDotRoot", undefined, true);
  }

  createNode(children: RedDotMap, key: string, parent?: RedDotNode, isRoot = false) {
    const node = new RedDotNode(key);
    if (isRoot) node.nodeType = RedDotNodeType.Root;
    else node.parentNode = parent;
    this._redNodeDic.set(key, node);
    for (const [name, subtree] of Object.entries(children))
      node.addChild(this.createNode(subtree, name, node));
    return node;
  }

  /** Adds keys that are only known at runtime, such as one for each run of an event. */
  addChildNode(parentKey: string, children: RedDotMap) {
    const parent = this.getRedDotNode(parentKey);
    if (!parent) return Log.e("RedDot", parentKey, "节点 不存在");
    for (const [key, subtree] of Object.entries(children))
      parent.addChild(this.createNode(subtree, key, parent));
  }

  getRedDotNode(key: string) {
    return this._redNodeDic.get(key);
  }

  setRedDot(key: string, state: RedDotResult) {
    const node = this.getRedDotNode(key);
    if (node) node.redState = state;
  }

  /**
   * Returns the state of a badge. Runs the pending checks first, so that the state is up to date between two
   * frames as well.
   */
  getRedDot(key: string) {
    this.runPendingChecks();
    return this.getRedDotNode(key)?.redState;
  }

  // Handlers and followers of badges

  /**
   * Sets the handler of a key, which is called right away and on every change. A key has only one handler, so
   * this replaces the previous one, even if `follow` has set it.
   */
  bindRedCallBack(key: string, callBack: RedDotCallback, instance?: object) {
    const node = this.getRedDotNode(key);
    if (!node) return;
    Object.assign(node, { callBack, instance });
    node.updateStateCallback();
  }

  bindRedsCallBack(keys: readonly string[], callBack: RedDotCallback, instance?: object) {
    for (const key of keys) this.bindRedCallBack(key, callBack, instance);
  }

  removeRedCallBack(key: string) {
    const node = this.getRedDotNode(key);
    if (node) Object.assign(node, { callBack: undefined, instance: undefined });
  }

  removeRedsCallBack(keys: readonly string[]) {
    for (const key of keys) this.removeRedCallBack(key);
  }

  /**
   * Like `bindRedCallBack`, but a key can have any number of followers. `Notifier.ignoreScope(owner)` ends
   * the calls for an owner.
   */
  follow<Owner extends object>(
    key: string,
    onState: (this: Owner, state: RedDotState) => unknown,
    owner: Owner,
  ) {
    Notifier.listen(getEventName(key), onState, owner);
    this.bindRedCallBack(key, notifyFollowers);
  }

  // When badges are checked

  private createListener(check: EventCheck) {
    return check === "onUpdateNum" ? this.onUpdateNum : () => this.scheduleCheck(check);
  }

  /**
   * Runs a check only once, at the latest in the next frame, because one server response may change hundreds
   * of entries.
   */
  private scheduleCheck(check: Check) {
    if (this.pendingChecks.size === 0) scheduler.once(this, this.runPendingChecks);
    this.pendingChecks.add(check);
  }

  private runPendingChecks() {
    const checks = [...this.pendingChecks];
    this.pendingChecks.clear();
    for (const check of checks) this[check]();
  }

  checkAll() {
    for (const check of loginChecks) this[check]();
  }

  /** Updates the badges that depend on the count of an item. */
  onUpdateNum({ itemId, itemType }: { itemId: number; itemType: number }) {
    if (itemId === Const.ITEMS.item_11013001) this.scheduleCheck("checkRemains");
    if (itemType === ItemType.WingDebris) this.scheduleCheck("checkJuniorWing");
    else if (itemType === ItemType.Fashion) this.scheduleCheck("checkFashion");
    else if (itemType === ItemType.SeniorWing) this.scheduleCheck("checkSeniorWing");
  }

  updateLock() {
    this.checkOneKey();
    this.checkMount();
  }

  /** Updates the badges that depend on the time of day. */
  checkHourlyRed() {
    this.checkGuildBossDay();
    this.checkChampionship();
    this.checkMineChampionships();
    this.checkPVPArena();
    this.checkVipRed();
  }

  // How a badge is checked

  private updateBadge<Name extends keyof BusinessModules, Arguments extends unknown[]>(
    key: string,
    manager: Name,
    method: MethodName<Manager<Name>, Arguments>,
    ...args: Arguments
  ) {
    this.setRedDot(key, this.callManager(manager, method, ...args) as RedDotResult);
  }

  /** Calls a manager's method. An error is reported, and the other badges are still checked. */
  private callManager<Name extends keyof BusinessModules, Arguments extends unknown[]>(
    manager: Name,
    method: MethodName<Manager<Name>, Arguments>,
    ...args: Arguments
  ): unknown {
    try {
      const managerMethods = findManager(manager) as
        | Record<string, ((...args: Arguments) => unknown) | undefined>
        | undefined;
      return managerMethods?.[method]?.(...args);
    } catch (error) {
      reportException("RedDot", `${method} of ${manager} failed:`, error);
    }
  }

  // Checks: roster and gear

  checkGoods() {
    this.updateBadge(RedDotKey.WeaponEnhance, "gamedata_equip", "isBagUpgradeGoods", 1);
    this.updateBadge(RedDotKey.WeaponBatter, "gamedata_equip", "canEquipBetterWeapon");
    this.updateBadge(RedDotKey.ArmorEnhance, "gamedata_equip", "isBagUpgradeGoods", 2);
    this.updateBadge(RedDotKey.ArmorBatter, "gamedata_equip", "canEquipBetterArmor");
    this.updateBadge(RedDotKey.SkillEnhance, "gamedata_skill", "isBagUpgradeGoods");
    this.updateBadge(RedDotKey.PartnerEnhance, "gamedata_partner", "isBagUpgradeGoods");
    this.checkArtifactRed();
    this.checkJuniorWing();
    this.checkOneKey();
    this.checkHandbook();
    this.checkRoleHandbook();
  }

  checkOneKey() {
    this.updateBadge(RedDotKey.PartnerOneKey, "gamedata_partner", "isOneKeyRed");
    this.updateBadge(RedDotKey.SkillOneKey, "gamedata_skill", "isOneKeyRed");
    this.checkProgressChampionships();
  }

  checkHandbook() {
    this.updateBadge(RedDotKey.HandbookEquip, "GameDataHandbook", "isBagUpgrade", "equip");
    this.updateBadge(RedDotKey.HandbookSkill, "GameDataHandbook", "isBagUpgrade", "skill");
    this.updateBadge(RedDotKey.HandbookPartner, "GameDataHandbook", "isBagUpgrade", "partner");
    this.updateBadge(RedDotKey.HandbookWing, "GameDataHandbook", "isBagUpgrade", "wing");
  }

  checkRoleHandbook = () => this.updateBadge(RedDotKey.HandbookRole, "GameDataHandbook", "isUnitsUpgrade");
  checkArtifactRed = () => this.updateBadge(RedDotKey.Artifact, "ArtifactManager", "isUpgradeGoods");
  checkArtifactForge = () => this.updateBadge(RedDotKey.ArtifactForge, "gamedata_artifact_forge", "isRed");
  checkEquipSKill = () => this.updateBadge(RedDotKey.SkillEquip, "gamedata_skill", "isEquipSkillRed");
  checkEquipPartner = () => this.updateBadge(RedDotKey.PartnerEquip, "gamedata_partner", "isEquipPartnerRed");
  checkNewRole = () => this.updateBadge(RedDotKey.NewRole, "gamedata_role", "hasNew");
  checkFashion = () => this.updateBadge(RedDotKey.Fashion, "gamedata_role", "isUnlockFashion");
  checkJuniorWing = () => this.updateBadge(RedDotKey.JuniorWing, "GameDataWing", "isJuniorRed");
  checkSeniorWing = () => this.updateBadge(RedDotKey.SeniorWing, "GameDataWing", "isSeniorRed");

  checkMount() {
    this.updateBadge(RedDotKey.MountJunior, "GameDataMount", "isJuniorRed");
    this.updateBadge(RedDotKey.MountSenior, "GameDataMount", "isSeniorRed");
    this.updateBadge(RedDotKey.MountEquip, "GameDataMount", "isBattleSkillRed");
  }

  checkDecorate() {
    this.updateBadge(RedDotKey.DecorateHead, "gamedata_decorate", "isHeadRed");
    this.updateBadge(RedDotKey.DecorateHeadframe, "gamedata_decorate", "isRed", 1);
    this.updateBadge(RedDotKey.DecorateTitle, "gamedata_decorate", "isRed", 2);
    this.updateBadge(RedDotKey.DecorateBubble, "gamedata_decorate", "isRed", 3);
  }

  // Checks: upgrades

  checkPersonalMastery = () => this.updateBadge(RedDotKey.PersonalMastery, "gamedata_mastery", "isRed");
  checkResearch = () => this.updateBadge(RedDotKey.Research, "gamedata_research", "isRed");

  checkRemains() {
    this.updateBadge(RedDotKey.PersonalRemainsFind, "gamedata_remains", "isRed");
    this.updateBadge(RedDotKey.PersonalRemainsEquip, "gamedata_remains", "ishaveCanEquipIndex");
  }

  // Checks: draws and shop

  checkDraw = () => this.updateBadge(RedDotKey.Draw, "gamedata_draw", "getRedDotState");
  checkFreeDiamond = () => this.updateBadge(RedDotKey.FreeDiamond, "GameDataExchange", "getRedDotState");
  checkDrawWing = () => this.updateBadge(RedDotKey.DrawWing, "gamedata_draw_wing", "isRed");
  checkDrawRolePrivilege = () =>
    this.updateBadge(RedDotKey.DrawRolePrivilege, "gamedata_draw_role_privilege_card", "isRed");
  checkFund = () => this.updateBadge(RedDotKey.Fund, "FundManager", "isReceiveRed");
  checkPrivileges = () =>
    this.updateBadge(RedDotKey.PrivilegeCards, "GameDataPrivilegeCards", "isWelfaresPrivilegeCardsRed");
  checkIsVip = () => this.updateBadge(RedDotKey.SettingVip, "gamedata_vip", "isRed");
  checkMultiRecharge = () =>
    this.updateBadge(RedDotKey.MultiCanGetAndNewTog, "gamedata_first_multi_recharge", "checkIsRed");
  checkNewHandAccumulateRecharge = () =>
    this.updateBadge(RedDotKey.NewHandAccumulateRecharge, "new_hand_accumulate_recharge_data", "isRed");
  checkAccumulateRecharge = () =>
    this.updateBadge(RedDotKey.AccumulateRecharge, "AccumulateRechargeData", "isRed");

  checkDrawRoleForever() {
    this.updateBadge(RedDotKey.DrawRoleForever, "gamedata_draw_role_forever", "isRed");
    this.updateBadge(RedDotKey.DrawRoleLegend, "gamedata_draw_role_legend", "isRed");
  }

  checkDrawHeroWeek() {
    this.updateBadge(RedDotKey.DrawHeroWeekTask, "DrawHeroWeekData", "isTaskRed");
    this.updateBadge(RedDotKey.DrawHeroWeekStore, "DrawHeroWeekData", "isStoreRed");
  }

  checkDiamondDrawWeek() {
    this.updateBadge(RedDotKey.DiamondDrawWeekTask, "DiamondDrawWeekData", "isTaskRed");
    this.updateBadge(RedDotKey.DiamondDrawWeekStore, "DiamondDrawWeekData", "isStoreRed");
  }

  checkWelfares() {
    this.updateBadge(RedDotKey.DailyDiscount, "GameDataWelfares", "isDailyDiscountRed");
    this.updateBadge(RedDotKey.AccumulateCharge, "GameDataWelfares", "isRechargeRed");
  }

  checkVipRed() {
    this.updateBadge(RedDotKey.VipDailyGift, "VipData", "canGetDailyGift");
    this.updateBadge(RedDotKey.VipDailyExp, "VipData", "canGetDailyExp");
  }

  checkBattlePass() {
    this.updateBadge(RedDotKey.BattlepassReward, "BattlePassData", "isRewardRed");
    this.updateBadge(RedDotKey.BattlepassTask, "BattlePassData", "isTaskRed");
  }

  // Checks: battle modes

  checkChampionship = () =>
    this.updateBadge(RedDotKey.RunChampionship, "run_championship_rank_data", "isRed");
  checkMineChampionships = () => this.updateBadge(RedDotKey.MineChampionships, "mining_rank_data", "isRed");
  checkProgressChampionships = () =>
    this.updateBadge(RedDotKey.ServerChallengeData, "ServerChallengeData", "isRed");
  checkTiangong = () => this.updateBadge(RedDotKey.TianGongFirst, "tiangong_data", "isRed");
  checkWorldBoss = () => this.updateBadge(RedDotKey.DungeonWorldBoss, "gamedata_worldboss", "isRed");

  checkPVPArena() {
    this.updateBadge(RedDotKey.PVPArenaFreeItem, "pvp_data", "isFreeChallege");
    this.updateBadge(RedDotKey.PVPArenaRecord, "pvp_data", "isHaveNewRecord");
  }

  // Checks: guild, camp and mine

  checkGuild() {
    this.checkGuildBossDay();
    this.checkGuildSignRed();
    this.checkGuildScience();
    this.checkGuildApplication();
    this.checkGuildGvg();
  }

  checkGuildBossDay = () => this.updateBadge(RedDotKey.GuildBoss, "GuildManager", "isBossRed");
  checkGuildSignRed = () => this.updateBadge(RedDotKey.GuildSign, "GuildManager", "isSignRed");
  checkGuildScience = () => this.updateBadge(RedDotKey.GuildScience, "GuildManager", "isScienceRed");
  checkGuildApplication = () =>
    this.updateBadge(RedDotKey.GuildApplication, "GuildManager", "isApplicationRed");
  checkGuildGvg = () => this.updateBadge(RedDotKey.GuildGvg, "GuildManager", "isGvgRed");
  checkTerritoryBBQRed = () => this.updateBadge(RedDotKey.TerritoryBBQ, "TerritoryManager", "isBBQRed");
  checkTerritoryServerRed = () =>
    this.updateBadge(RedDotKey.TerritoryServer, "TerritoryManager", "isServerRed");
  checkTerritoryReportRed = () =>
    this.updateBadge(RedDotKey.TerritoryReport, "TerritoryManager", "isReportRed");
  checkTerritoryTributeRed = () =>
    this.updateBadge(RedDotKey.TerritoryTribute, "TerritoryManager", "isTributeRed");
  checkMineRank = () => this.updateBadge(RedDotKey.MineRank, "MineRegionRankData", "isRed");

  // Checks: mail, chat and friends

  checkMail = () => this.updateBadge(RedDotKey.Mail, "gamedata_mail", "canGetNormalReward");
  checkPrivateUnread = () => this.updateBadge(RedDotKey.ChatPrivate, "ChatMgr", "isPrivateRed");

  checkFriendsApplies() {
    const friends = findManager("FriendsMgr");
    this.setRedDot(RedDotKey.FriendsApply, Boolean(friends?.applyList?.length));
  }

  // Checks: events

  checkShareAct = () => this.updateBadge(RedDotKey.ShareTaskAct, "ShareTaskActData", "isRed");
  checkCookieFactory = () =>
    this.updateBadge(RedDotKey.CookieFactoryStore, "CookieFactoryData", "isStoreRed");
  checkBingo = () => this.updateBadge(RedDotKey.Bingo, "BingoData", "isRed");
  checkCeleTask = () => this.updateBadge(RedDotKey.CeleTask, "CeleTaskData", "isRed");
  checkLuckyCard = () => this.updateBadge(RedDotKey.CeleLuckyCard, "LuckyCardData", "isRed");
  checkLinkageCard = () => this.updateBadge(RedDotKey.LinkageCardTask, "gamedata_linkage_card", "isTaskRed");

  checkParty() {
    this.updateBadge(RedDotKey.BirthdayPartyDaily, "PartyData", "isDailyRed");
    this.updateBadge(RedDotKey.BirthdayPartyLevel, "PartyData", "isLevelRed");
    this.updateBadge(RedDotKey.BirthdayPartyServer, "PartyData", "isServerRed");
  }

  checkLinkage86() {
    this.updateBadge(RedDotKey.Linkage86GroupShare, "Linkage86Manager", "isRed", 1);
    this.updateBadge(RedDotKey.Linkage86EveryShare, "Linkage86Manager", "isRed", 2);
    this.updateBadge(RedDotKey.Linkage86GameClub, "Linkage86Manager", "isRed", 3);
    this.updateBadge(RedDotKey.Linkage86Collect, "Linkage86Manager", "isRed", 4);
    this.updateBadge(RedDotKey.LinkageCommunity, "Linkage86Manager", "isLinkageCommunityRed");
    this.updateBadge(RedDotKey.LinkageEaster, "Linkage86Manager", "isEasterRed");
  }

  /**
   * Updates the badges of the Server Launch Party. Each run of the event has a badge key of its own, added
   * when the run first appears.
   */
  checkSevenWelfare() {
    const keys = this.callManager("sevenWelfare_data", "getAllRedKeys") as Record<string, string> | undefined;
    for (const [edition, key] of Object.entries(keys ?? {})) {
      if (!this.getRedDotNode(key)) this.addChildNode(RedDotKey.SevenWelfare, { [key]: {} });
      this.updateBadge(key, "sevenWelfare_data", "isRedById", Number(edition));
    }
  }
}

const getEventName = (key: string) => `badge.${key}`;
const notifyFollowers: RedDotCallback = (key, state) => Notifier.trigger(getEventName(key), state);

function findManager<Name extends keyof BusinessModules>(name: Name) {
  const module = bus.getModule(name as string, false) as object | undefined;
  const manager =
    module && "getInstance" in module ? (module as { getInstance(): object }).getInstance() : module;
  return manager as Manager<Name> | undefined;
}
