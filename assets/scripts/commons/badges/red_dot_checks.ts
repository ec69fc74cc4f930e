import { reportException } from "#scripts/client_core/events/notifier";
import { type BusinessModules, bus } from "#scripts/client_core/modules/business";
import { RedDotKey } from "./red_dot_key";
import type { RedDotAnswer } from "./red_dot_node";
import { RedDotTree } from "./red_dot_tree";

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
type Question<Target, Arguments extends unknown[]> = {
  // biome-ignore lint/suspicious/noExplicitAny: the answer is whatever lights a badge
  [Key in keyof Target]-?: Target[Key] extends (...args: Arguments) => any ? Key : never;
}[keyof Target] &
  string;

function managerNamed<Name extends keyof BusinessModules>(name: Name) {
  const module = bus.getModule(name as string, false) as object | undefined;
  const manager =
    module && "getInstance" in module ? (module as { getInstance(): object }).getInstance() : module;
  return manager as Manager<Name> | undefined;
}

/**
 * Updates each badge by calling its feature's data manager, which is found by name. Badges stay off while
 * their manager hasn't loaded.
 */
export class RedDotChecks extends RedDotTree {
  // Roster and gear

  checkGoods() {
    this.show(RedDotKey.WeaponEnhance, "gamedata_equip", "isBagUpgradeGoods", 1);
    this.show(RedDotKey.WeaponBatter, "gamedata_equip", "canEquipBetterWeapon");
    this.show(RedDotKey.ArmorEnhance, "gamedata_equip", "isBagUpgradeGoods", 2);
    this.show(RedDotKey.ArmorBatter, "gamedata_equip", "canEquipBetterArmor");
    this.show(RedDotKey.SkillEnhance, "gamedata_skill", "isBagUpgradeGoods");
    this.show(RedDotKey.PartnerEnhance, "gamedata_partner", "isBagUpgradeGoods");
    this.checkArtifactRed();
    this.checkJuniorWing();
    this.checkOneKey();
    this.checkHandbook();
    this.checkRoleHandbook();
  }

  checkOneKey() {
    this.show(RedDotKey.PartnerOneKey, "gamedata_partner", "isOneKeyRed");
    this.show(RedDotKey.SkillOneKey, "gamedata_skill", "isOneKeyRed");
    this.checkProgressChampionships();
  }

  checkHandbook() {
    this.show(RedDotKey.HandbookEquip, "GameDataHandbook", "isBagUpgrade", "equip");
    this.show(RedDotKey.HandbookSkill, "GameDataHandbook", "isBagUpgrade", "skill");
    this.show(RedDotKey.HandbookPartner, "GameDataHandbook", "isBagUpgrade", "partner");
    this.show(RedDotKey.HandbookWing, "GameDataHandbook", "isBagUpgrade", "wing");
  }

  checkRoleHandbook = () => this.show(RedDotKey.HandbookRole, "GameDataHandbook", "isUnitsUpgrade");
  checkArtifactRed = () => this.show(RedDotKey.Artifact, "ArtifactManager", "isUpgradeGoods");
  checkArtifactForge = () => this.show(RedDotKey.ArtifactForge, "gamedata_artifact_forge", "isRed");
  checkEquipSKill = () => this.show(RedDotKey.SkillEquip, "gamedata_skill", "isEquipSkillRed");
  checkEquipPartner = () => this.show(RedDotKey.PartnerEquip, "gamedata_partner", "isEquipPartnerRed");
  checkNewRole = () => this.show(RedDotKey.NewRole, "gamedata_role", "hasNew");
  checkFashion = () => this.show(RedDotKey.Fashion, "gamedata_role", "isUnlockFashion");
  checkJuniorWing = () => this.show(RedDotKey.JuniorWing, "GameDataWing", "isJuniorRed");
  checkSeniorWing = () => this.show(RedDotKey.SeniorWing, "GameDataWing", "isSeniorRed");

  checkMount() {
    this.show(RedDotKey.MountJunior, "GameDataMount", "isJuniorRed");
    this.show(RedDotKey.MountSenior, "GameDataMount", "isSeniorRed");
    this.show(RedDotKey.MountEquip, "GameDataMount", "isBattleSkillRed");
  }

  checkDecorate() {
    this.show(RedDotKey.DecorateHead, "gamedata_decorate", "isHeadRed");
    this.show(RedDotKey.DecorateHeadframe, "gamedata_decorate", "isRed", 1);
    this.show(RedDotKey.DecorateTitle, "gamedata_decorate", "isRed", 2);
    this.show(RedDotKey.DecorateBubble, "gamedata_decorate", "isRed", 3);
  }

  // Upgrades

  checkPersonalMastery = () => this.show(RedDotKey.PersonalMastery, "gamedata_mastery", "isRed");
  checkResearch = () => this.show(RedDotKey.Research, "gamedata_research", "isRed");

  checkRemains() {
    this.show(RedDotKey.PersonalRemainsFind, "gamedata_remains", "isRed");
    this.show(RedDotKey.PersonalRemainsEquip, "gamedata_remains", "ishaveCanEquipIndex");
  }

  // Draws and shop

  checkDraw = () => this.show(RedDotKey.Draw, "gamedata_draw", "getRedDotState");
  checkFreeDiamond = () => this.show(RedDotKey.FreeDiamond, "GameDataExchange", "getRedDotState");
  checkDrawWing = () => this.show(RedDotKey.DrawWing, "gamedata_draw_wing", "isRed");
  checkDrawRolePrivilege = () =>
    this.show(RedDotKey.DrawRolePrivilege, "gamedata_draw_role_privilege_card", "isRed");
  checkFund = () => this.show(RedDotKey.Fund, "FundManager", "isReceiveRed");
  checkPrivileges = () =>
    this.show(RedDotKey.PrivilegeCards, "GameDataPrivilegeCards", "isWelfaresPrivilegeCardsRed");
  checkIsVip = () => this.show(RedDotKey.SettingVip, "gamedata_vip", "isRed");
  checkMultiRecharge = () =>
    this.show(RedDotKey.MultiCanGetAndNewTog, "gamedata_first_multi_recharge", "checkIsRed");
  checkNewHandAccumulateRecharge = () =>
    this.show(RedDotKey.NewHandAccumulateRecharge, "new_hand_accumulate_recharge_data", "isRed");
  checkAccumulateRecharge = () => this.show(RedDotKey.AccumulateRecharge, "AccumulateRechargeData", "isRed");

  checkDrawRoleForever() {
    this.show(RedDotKey.DrawRoleForever, "gamedata_draw_role_forever", "isRed");
    this.show(RedDotKey.DrawRoleLegend, "gamedata_draw_role_legend", "isRed");
  }

  checkDrawHeroWeek() {
    this.show(RedDotKey.DrawHeroWeekTask, "DrawHeroWeekData", "isTaskRed");
    this.show(RedDotKey.DrawHeroWeekStore, "DrawHeroWeekData", "isStoreRed");
  }

  checkDiamondDrawWeek() {
    this.show(RedDotKey.DiamondDrawWeekTask, "DiamondDrawWeekData", "isTaskRed");
    this.show(RedDotKey.DiamondDrawWeekStore, "DiamondDrawWeekData", "isStoreRed");
  }

  checkWelfares() {
    this.show(RedDotKey.DailyDiscount, "GameDataWelfares", "isDailyDiscountRed");
    this.show(RedDotKey.AccumulateCharge, "GameDataWelfares", "isRechargeRed");
  }

  checkVipRed() {
    this.show(RedDotKey.VipDailyGift, "VipData", "canGetDailyGift");
    this.show(RedDotKey.VipDailyExp, "VipData", "canGetDailyExp");
  }

  checkBattlePass() {
    this.show(RedDotKey.BattlepassReward, "BattlePassData", "isRewardRed");
    this.show(RedDotKey.BattlepassTask, "BattlePassData", "isTaskRed");
  }

  // Battle modes

  checkChampionship = () => this.show(RedDotKey.RunChampionship, "run_championship_rank_data", "isRed");
  checkMineChampionships = () => this.show(RedDotKey.MineChampionships, "mining_rank_data", "isRed");
  checkProgressChampionships = () => this.show(RedDotKey.ServerChallengeData, "ServerChallengeData", "isRed");
  checkTiangong = () => this.show(RedDotKey.TianGongFirst, "tiangong_data", "isRed");
  checkWorldBoss = () => this.show(RedDotKey.DungeonWorldBoss, "gamedata_worldboss", "isRed");

  checkPVPArena() {
    this.show(RedDotKey.PVPArenaFreeItem, "pvp_data", "isFreeChallege");
    this.show(RedDotKey.PVPArenaRecord, "pvp_data", "isHaveNewRecord");
  }

  // Guild, camp and mine

  checkGuild() {
    this.checkGuildBossDay();
    this.checkGuildSignRed();
    this.checkGuildScience();
    this.checkGuildApplication();
    this.checkGuildGvg();
  }

  checkGuildBossDay = () => this.show(RedDotKey.GuildBoss, "GuildManager", "isBossRed");
  checkGuildSignRed = () => this.show(RedDotKey.GuildSign, "GuildManager", "isSignRed");
  checkGuildScience = () => this.show(RedDotKey.GuildScience, "GuildManager", "isScienceRed");
  checkGuildApplication = () => this.show(RedDotKey.GuildApplication, "GuildManager", "isApplicationRed");
  checkGuildGvg = () => this.show(RedDotKey.GuildGvg, "GuildManager", "isGvgRed");
  checkTerritoryBBQRed = () => this.show(RedDotKey.TerritoryBBQ, "TerritoryManager", "isBBQRed");
  checkTerritoryServerRed = () => this.show(RedDotKey.TerritoryServer, "TerritoryManager", "isServerRed");
  checkTerritoryReportRed = () => this.show(RedDotKey.TerritoryReport, "TerritoryManager", "isReportRed");
  checkTerritoryTributeRed = () => this.show(RedDotKey.TerritoryTribute, "TerritoryManager", "isTributeRed");
  checkMineRank = () => this.show(RedDotKey.MineRank, "MineRegionRankData", "isRed");

  // Mail, chat and friends

  checkMail = () => this.show(RedDotKey.Mail, "gamedata_mail", "canGetNormalReward");
  checkPrivateUnread = () => this.show(RedDotKey.ChatPrivate, "ChatMgr", "isPrivateRed");

  checkFriendsApplies() {
    const friends = managerNamed("FriendsMgr");
    this.setRedDot(RedDotKey.FriendsApply, Boolean(friends?.applyList?.length));
  }

  // Events

  checkShareAct = () => this.show(RedDotKey.ShareTaskAct, "ShareTaskActData", "isRed");
  checkCookieFactory = () => this.show(RedDotKey.CookieFactoryStore, "CookieFactoryData", "isStoreRed");
  checkBingo = () => this.show(RedDotKey.Bingo, "BingoData", "isRed");
  checkCeleTask = () => this.show(RedDotKey.CeleTask, "CeleTaskData", "isRed");
  checkLuckyCard = () => this.show(RedDotKey.CeleLuckyCard, "LuckyCardData", "isRed");
  checkLinkageCard = () => this.show(RedDotKey.LinkageCardTask, "gamedata_linkage_card", "isTaskRed");

  checkParty() {
    this.show(RedDotKey.BirthdayPartyDaily, "PartyData", "isDailyRed");
    this.show(RedDotKey.BirthdayPartyLevel, "PartyData", "isLevelRed");
    this.show(RedDotKey.BirthdayPartyServer, "PartyData", "isServerRed");
  }

  checkLinkage86() {
    this.show(RedDotKey.Linkage86GroupShare, "Linkage86Manager", "isRed", 1);
    this.show(RedDotKey.Linkage86EveryShare, "Linkage86Manager", "isRed", 2);
    this.show(RedDotKey.Linkage86GameClub, "Linkage86Manager", "isRed", 3);
    this.show(RedDotKey.Linkage86Collect, "Linkage86Manager", "isRed", 4);
    this.show(RedDotKey.LinkageCommunity, "Linkage86Manager", "isLinkageCommunityRed");
    this.show(RedDotKey.LinkageEaster, "Linkage86Manager", "isEasterRed");
  }

  /**
   * Updates the badges of the seven-day event. Each edition has a badge key of its own, added when the
   * edition first appears.
   */
  checkSevenWelfare() {
    const keys = this.ask("sevenWelfare_data", "getAllRedKeys") as Record<string, string> | undefined;
    for (const [edition, key] of Object.entries(keys ?? {})) {
      if (!this.getRedDotNode(key)) this.addChildNode(RedDotKey.SevenWelfare, { [key]: {} });
      this.show(key, "sevenWelfare_data", "isRedById", Number(edition));
    }
  }

  private show<Name extends keyof BusinessModules, Arguments extends unknown[]>(
    key: string,
    manager: Name,
    question: Question<Manager<Name>, Arguments>,
    ...args: Arguments
  ) {
    this.setRedDot(key, this.ask(manager, question, ...args) as RedDotAnswer);
  }

  /** Calls a manager's method. An error is reported, and the other badges are still checked. */
  private ask<Name extends keyof BusinessModules, Arguments extends unknown[]>(
    manager: Name,
    question: Question<Manager<Name>, Arguments>,
    ...args: Arguments
  ): unknown {
    try {
      const managerMethods = managerNamed(manager) as
        | Record<string, ((...args: Arguments) => unknown) | undefined>
        | undefined;
      return managerMethods?.[question]?.(...args);
    } catch (error) {
      reportException("RedDot", `${question} of ${manager} failed:`, error);
    }
  }
}
