import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import { SlotType } from "#scripts/entity/wire_rules";
import { PLOTS } from "#scripts/game_data/rules/farm_rules";
import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { stackOf } from "#server/game/bag";
import { allGuilds } from "#server/game/guild/guild_book";
import { isUpgradable, propertyNames } from "#server/game/properties";
import { gloopBook, loaded, tables } from "#server/game/tables";
import type { Fighter } from "./fights";
import type { Resident } from "./resident";

const [GEM, COIN, CRYSTAL, HERO_TICKET, DUST] = [11011001, 11011002, 11012001, 11014001, 11013001];
const SUMMON_TICKETS = { 1: 11024102, 2: 11024103, 3: 11024101 };
const SADDLE = 11016002;
/** Better used for something else than in a shop. */
const KEPT = [GEM, SADDLE];
const DAYS_OF_SAVING = 20;
/** For what can be worn people wait longer. */
const DAYS_FOR_BEAUTY = 40;
const [CAKE, CREAM] = [11022044, 11022045];
/** Ads that need no quest, letter or blessing to be watched for. */
const ADS = [1, 2, 3, 11, 15, 16, 17, 18, 101, 102, 103, 104, 107, 108, 161, 162, 163, 175, 177];
const BLESSINGS = [151, 152, 153];
/** Those who fight and those who help. */
const TEAM = 6;
const TEAMS = [
  AppConst.MainFieldType,
  AppConst.ArenaPVPType,
  AppConst.WorldBossType,
  AppConst.WestJourneyId,
  AppConst.DungeonMountId,
];

const idsOf = (rows: readonly { ID: number }[] = []) => rows.map(({ ID }) => ID);
const all = <Row>(table: { getAll(): Record<string | number, Row> }) => Object.values(table.getAll());
const bestFirst = (goods: { keys(): readonly (string | number)[] }) =>
  goods
    .keys()
    .map(Number)
    .sort((a, b) => b - a);

const itemsIn = (boxId: number) =>
  (tables.BoxConfigData.getField(boxId, "rewards") ?? []).map(
    (reward) => tables.BoxRewardConfigData.getField(reward, "itemId") ?? 0,
  );
const isBoxOfCostumes = (item: number) =>
  itemsIn(item).some((inside) => tables.FashionConfigData.getOne(inside));
const isWearable = (item: number) =>
  isBoxOfCostumes(item) ||
  Boolean(tables.FashionConfigData.getOne(item) ?? tables.DecorationConfigData.getOne(item));

/** How somebody spends his visits: takes what is free, fights wherever he can, and spends all that he has. */
export class Habits {
  private planted = 0;
  private heroDraws = 0;

  constructor(
    private readonly me: Resident,
    private readonly fighter: Fighter,
  ) {}

  private get record(): GamePlayer {
    return this.me.record;
  }

  /** `seconds` on the main line, in several walks with what they bring spent between them. */
  visit(seconds: number, walks: number, isShort = false) {
    const { me } = this;
    me.wakeUp();
    me.during("idle box", () => me.does("Get_Hook_Reward"));
    this.claim();
    if (!isShort) this.watchAds();
    for (let walk = 0; walk < walks; walk++) {
      this.grow();
      me.settle();
      const { coins } = this.fighter.walk(seconds / walks);
      stackOf(this.record, COIN).Count += Math.floor(coins);
      me.claimMainQuests();
    }
    this.fightElsewhere();
    this.guild();
    this.mine();
    this.farm();
    this.events();
    this.shop();
    this.claim();
    this.grow();
    me.claimMainQuests();
    me.player.takePushes();
  }

  // What is free

  private claim() {
    const { me, record } = this;
    // What they bring hangs on who sent them.
    for (const { MailID, ConfId } of record.MailMgr.Mails.values())
      me.during(`letter ${ConfId}`, () => me.does("Get_Mail_Rewards", { MailId: MailID }));
    me.during("daily quests", () => {
      const { TaskConfigData } = tables;
      const done = record.GameSimpleTaskManager.values().filter(
        ({ ID, count, getReward }) =>
          !getReward &&
          !TaskConfigData.isMainTask(ID) &&
          count >= (TaskConfigData.getField(ID, "count") ?? 0),
      );
      if (done.length > 0) me.does("TasksGetReward", { TaskIds: done.map(({ ID }) => ID).join() });
    });
    me.during("logins", () => {
      me.does("LoginRewardGet");
      me.does("LoginSignRewardGet");
      for (const ID of idsOf(loaded.SevenTaskConfigData)) me.does("Get_Seven_Task_Reward", { ID });
      me.does("NewVipGetExp");
      me.does("NewVipGetDailyReward", { Selects: [0, 0, 0, 0], SelectType: 2 });
    });
    me.during("free offers", () => {
      for (const { ID, num, consume } of loaded.ExchangeItemsConfigData ?? [])
        if (!consume) me.does("ExchangeItem", { ExchangeId: ID, ExchangeCount: num });
      for (const ActPreviewId of idsOf(loaded.ActivityPreviewConfigData))
        me.does("ActPreviewGetReward", { ActPreviewId });
      for (const LineUpId of idsOf(loaded.RecommendLineupConfigData))
        me.does("LineUpRecommendGetReward", { LineUpId });
      for (const version of idsOf(loaded.VersionUpdateConfigData)) me.does("GetVersionRewards", { version });
      for (const ID of idsOf(loaded.KuangShanACTConfigData)) me.does("Get_Rank_Mine_Reward", { ID });
    });
    me.during("passes", () => {
      for (const ID of idsOf(loaded.BattlePassRewardConfigData))
        me.does("Get_Battle_pass_Rewards", { ID, Type: 1, ItemId: 0 });
      me.repeats("Get_Battle_pass_Extra_Rewards");
      for (const CfgId of idsOf(loaded.WeekBattelPassData))
        me.does("WeekBattlePassTakeFreeReward", { CfgId });
    });
    me.during("championships", () => {
      me.does("Get_Champion_Rewards", { RewardType: 1 });
      me.does("Get_Mine_Champion_Rewards", { RewardType: 1 });
      me.does("ProgressChampionGetRewards");
    });
    me.during("boxes", () => this.openBoxes());
  }

  /** Costumes, frames, titles and bubbles are good for one time, and so are boxes of them. */
  private wears(item: number): boolean {
    const { FashionMgr, DecorateManager } = this.record;
    return isBoxOfCostumes(item)
      ? itemsIn(item).every((costume) => this.wears(costume))
      : FashionMgr.Fashions.get(item) !== undefined || DecorateManager.Stats.get(item) !== undefined;
  }

  /** What he lacks comes first, the dearest of it. */
  private openBoxes() {
    const { me } = this;
    for (const { ID: boxId, type } of all(tables.BoxConfigData)) {
      const count = type === "optional" ? me.has(boxId) : 0;
      if (count === 0) continue;
      const items = itemsIn(boxId).reverse();
      items.sort((a, b) => Number(this.wears(a)) - Number(this.wears(b)));
      if (items.some((itemId) => me.does("OpenItemBox", { boxId, count: 1, itemId })) && count > 1)
        items.some((itemId) => me.does("OpenItemBox", { boxId, count: count - 1, itemId }));
    }
  }

  private watchAds() {
    const { me } = this;
    me.during("ads", () => {
      for (const ADSType of [...ADS, ...BLESSINGS]) me.repeats("ADSGetReward", { ADSType, argument_1: 0 }, 5);
    });
  }

  // Fights

  private fightElsewhere() {
    const { me, fighter } = this;
    const fights: Record<string, () => unknown> = {
      "boss rush": () => fighter.climb(AppConst.DungeonTypeBossRushId),
      "coin cave": () => fighter.climb(AppConst.DungeonTypeCoinId),
      "relic village": () => fighter.climb(AppConst.DungeonTypeRemainsId),
      lamp: () => {
        while (fighter.lamp());
      },
      "world boss": () => me.repeats("WorldBossFightResult"),
      journey: () => fighter.journey(),
      "mount trial": () => fighter.ride(),
      arena: () => this.duel(),
      race: () => fighter.race(),
    };
    for (const [name, fight] of Object.entries(fights)) me.during(name, fight);
  }

  /** By how many duels he has fought and won. */
  readonly duels = { fought: 0, won: 0 };

  private duel() {
    const { me, record } = this;
    me.does("ArenaRankInfo");
    for (;;) {
      const offered = record.ArenaInfo.CurrChallengeList.keys().map(Number);
      const TargetPlayerId = offered[this.duels.fought % offered.length];
      const fight = TargetPlayerId && me.ask("ArenaChallenge", { TargetPlayerId });
      if (!fight) return;
      this.duels.fought++;
      this.duels.won += Number(fight.FightResult === 1);
      me.settle();
    }
  }

  private guild() {
    const { me, record, fighter } = this;
    me.during("guild", () => {
      const open = allGuilds(me.player.players).filter(({ joinType }) => joinType === GuildJoinType.Free);
      if (!record.GuildManager.GuildId) open.some(({ id }) => me.does("GuildJoin", { GuildId: id }));
      me.does("GuildMainInfo");
      me.does("GuildSign");
      me.settle();
      fighter.guildBoss();
      me.does("GVGSignUp");
    });
  }

  // Growth

  private grow() {
    const { me } = this;
    me.during("hero draws", () => this.callHeroes());
    me.during("heroes", () => this.raiseHeroes());
    me.during("summons", () => this.summon());
    me.during("gear", () => this.wearBest());
    me.during("coins", () => this.strengthen());
    me.during("talents", () => this.learn());
    me.during("relics", () => this.raiseRelics());
    me.during("wings", () => this.raiseWings());
    me.during("mounts", () => this.raiseMounts());
    me.during("rings", () => this.forge());
    me.during("pacts", () => {
      while ([1, 2, 3].some((ID) => me.does("Quen_Ching", { ID })));
    });
    me.claimMainQuests();
  }

  private callHeroes() {
    const { me, record } = this;
    me.does("RoleDraw", { DrawCount: 1 });
    me.does("GloopDrawMainInfo");
    // Every other time the tickets go into the pool of the season.
    const machines = [
      () =>
        record.GameGloopDrawManager.keys().some((id) =>
          me.does("GloopDrawCard", { poolId: Number(id), drawCnt: 10 }),
        ),
      () => me.does("RoleDraw", { DrawCount: 10 }),
    ];
    while (me.has(HERO_TICKET) >= 10 && [0, 1].some((turn) => machines[(this.heroDraws + turn) % 2]()))
      this.heroDraws++;
    me.does("LegendBlopDrawChoose", { ItemId: loaded.LegendDrawCardData?.[0]?.itemId });
    me.drawsAll("LegendBlopDraw");
  }

  private raiseHeroes() {
    const { me, record } = this;
    for (const { ID, fragmentID } of all(gloopBook))
      if (!record.GloopManager.get(ID) && me.has(fragmentID) > 0) me.does("GloopActivate", { GloopId: ID });
    const heroes = record.GloopManager.values().sort(
      (a, b) => b.Level - a.Level || b.Star - a.Star || a.ID - b.ID,
    );
    for (const { ID } of heroes)
      while (
        (me.has(CRYSTAL) > 0 && me.does("GloopUpgrade", { GloopId: ID, Count: 1000 })) ||
        me.does("GloopPromote", { GloopId: ID })
      );
    const best = heroes.slice(0, TEAM).map(({ ID }) => ID);
    for (const Type of TEAMS)
      [best, best.slice(0, 3), best.slice(0, 2), best.slice(0, 1)].some((ids) =>
        me.does("SetBattleLineup", { Type, BlopIds: ids.join() }),
      );
    this.feedTemple();
  }

  private feedTemple() {
    const { me } = this;
    const spare = all(gloopBook).filter(({ fragmentID }) => me.has(fragmentID) > 0);
    if (spare.length === 0) return;
    for (const { ID: blopId } of all(gloopBook)) {
      for (const { fragmentID } of spare) {
        const count = me.has(fragmentID);
        if (count > 0) me.does("Blop_Awaken_Progress_Bar", { blopId, shard: `${fragmentID},${count}` });
      }
      me.does("Blop_Awaken_Summon", { blopId });
    }
  }

  private summon() {
    const { me } = this;
    for (const [type, ticket] of Object.entries(SUMMON_TICKETS)) {
      const drawType = Number(type);
      me.repeats("Draw_Card", { drawType, drawMode: "privilege_draw" });
      while (me.has(ticket) >= 35 && me.does("Draw_Card", { drawType, drawMode: "max_draw" }));
      while (me.has(ticket) >= 10 && me.does("Draw_Card", { drawType, drawMode: "min_draw" }));
    }
    // Gems go around, to whichever kind has been drawn least.
    for (let isLeft = true; isLeft && me.has(GEM) >= 500; ) {
      const kinds = this.record.DrawManager.keys()
        .map(Number)
        .sort((a, b) => this.drawn(a) - this.drawn(b));
      isLeft = kinds.some((drawType) =>
        ["max_draw", "min_draw"].some((drawMode) => me.does("Draw_Card", { drawType, drawMode })),
      );
    }
  }

  private drawn(type: number) {
    return this.record.DrawManager.get(type)?.drawCardCount ?? 0;
  }

  private wearBest() {
    const { me, record } = this;
    const { ItemConfigData } = tables;
    for (const [place, pieces] of [ItemConfigData.getAllWeapon(), ItemConfigData.getAllArmor()].entries()) {
      me.does("EquipUpgrade", { ItemId: 0, itemDetailType: place + 1 });
      const piece = bestFirst(record.EquipManager.Equips).find((id) => pieces.includes(id));
      if (piece) me.does("EquipWear", { ItemId: piece, Position: place + 1 });
    }
    me.does("SkillUpgrade", { ItemId: 0 });
    me.does("PartnerUpgrade", { ItemId: 0 });
    me.does("SkillWearMulti", { ItemIds: bestFirst(record.SkillManager.Skills) });
    me.does("PartnerWearMulti", { ItemIds: bestFirst(record.PartnerManager.Partners) });
    me.settle();
    for (const UnitID of idsOf(loaded.CollectionConfigData)) me.does("CollectionEnhance", { UnitID });
    for (const UnitID of idsOf(loaded.FettersConfigData)) me.does("GloopCollectionEnhance", { UnitID });
    for (const FashionId of idsOf(loaded.FashionConfigData))
      if (!record.FashionMgr.Fashions.get(FashionId)) me.does("FashionUnlock", { FashionId });
  }

  /** Whatever is cheapest, again and again. */
  private strengthen() {
    const { me, record } = this;
    const { MainPlayerData } = tables;
    const names = propertyNames.filter(isUpgradable);
    const level = (name: string) => playerProp(record, name)?.Level ?? 0;
    const price = (name: string) =>
      level(name) < MainPlayerData.getPropMaxLevel(name)
        ? MainPlayerData.getPropExpend(name, level(name))
        : Number.POSITIVE_INFINITY;
    const closed = new Set<string>();
    for (;;) {
      const open = names.filter((name) => !closed.has(name));
      const [cheapest] = open.sort((a, b) => price(a) - price(b));
      if (!cheapest || price(cheapest) > me.has(COIN)) return;
      const Count = 1 + Math.floor(level(cheapest) / 50);
      if (!me.does("PropUpgrade", { PropName: cheapest, Count })) closed.add(cheapest);
    }
  }

  private learn() {
    const { me, record } = this;
    const trees = [
      ["MasteryEnhance", loaded.ProficiencyConfigData, record.MasteryManager.NodeStageMap],
      ["GuildTechEnchance", loaded.GuildScieneConfigData, record.GuildTechManager.NodeStageMap],
    ] as const;
    for (const [name, rows, known] of trees)
      for (const NodeId of idsOf(rows))
        while (me.does(name, { NodeId, Stage: Number(known.get(NodeId) ?? 0) + 1 }));
  }

  private raiseRelics() {
    const { me, record } = this;
    while (me.does("RemainsFindNew"));
    const relics = record.RemainsManager.Remains.values().sort((a, b) => a.Level - b.Level);
    const [, price = 0] = tables.RemainsDrawData.getOne(relics.length + 1)?.Consume ?? [];
    const isSaving = price > 0 && price < DAYS_OF_SAVING * me.earnedPerDay(DUST);
    if (!isSaving) while (relics.some(({ ID }) => me.does("RemainsUpgrade", { ItemId: ID, Count: 1 })));
    for (const { ID } of relics) me.does("ReaminsWear", { ItemId: ID });
  }

  private raiseWings() {
    const { me, record } = this;
    me.does("WingDraw", { DrawCount: 1 });
    me.drawsAll("WingDraw");
    const groups = new Set((loaded.WingsAttributeConfigData ?? []).map(({ WingsGroupId }) => WingsGroupId));
    for (const WingId of groups) while (me.does("WingUpgrade", { WingId }));
    for (const SeniorWingId of record.WingsManager.SeniorWings.keys().map(Number))
      while (me.does("SeniorWingUpgrade", { SeniorWingId }));
    for (const [place, gloop] of record.GloopManager.values()
      .sort((a, b) => b.Level - a.Level)
      .entries()) {
      const wing = record.WingsManager.Wings.keys().map(Number)[place];
      if (wing && place < TEAM) me.does("WingWear", { WingId: wing, GloopId: gloop.ID });
    }
  }

  private raiseMounts() {
    const { me, record } = this;
    const { BaseMountConfigData, SeniorMountConfigData } = tables;
    const mount = () =>
      all(BaseMountConfigData).find(({ Rank }) => Rank === record.MountMgr.MountTier)?.BaseMountItemId;
    while (mount() && me.does("Mount_Upgrade", { MountId: mount() }));
    for (const MountId of new Set(
      all(SeniorMountConfigData).map(({ SeniorMountGroupId }) => SeniorMountGroupId),
    )) {
      while (me.does("Mount_Upgrade", { MountId }));
      me.does("Mount_Skill_Wear", { MountId });
    }
  }

  /** Each of the best heroes wears one. */
  private wearRings() {
    const { me, record } = this;
    const free = bestFirst(record.ArtifactManager.Artifacts);
    const team = record.GloopManager.values()
      .sort((a, b) => b.Level - a.Level)
      .slice(0, TEAM);
    for (const { ID, ArtifactId } of team)
      if (!ArtifactId)
        free.some((ItemId) => me.does("ArtifactWear", { ItemId, GloopId: ID, AwakenArtifactId: 0 }));
  }

  private forge() {
    const { me, record } = this;
    me.does("ArtifactDraw", { DrawType: 1, DrawCount: 1 });
    for (const DrawType of [1, 2]) me.drawsAll("ArtifactDraw", { DrawType });
    me.repeats("ArtifactExtraReward");
    const { Artifacts, AwakenArtifacts } = record.ArtifactManager;
    const copies = () => bestFirst(Artifacts).filter((id) => (Artifacts.get(id)?.Count ?? 0) > 0);
    // Each level of an awakened ring takes a fresh one of its kind.
    const { ArtifactConfigData, ArtifactAwakeConfigData } = tables;
    const kindOf = (id = 0) => ArtifactConfigData.getField(id, "GroupId");
    const awake = AwakenArtifacts.values().map(({ ArtifactID }) =>
      kindOf(ArtifactAwakeConfigData.getField(ArtifactID, "OriginId")),
    );
    for (const id of copies())
      while (!awake.includes(kindOf(id)) && me.does("ArtifactUpgrade", { ItemId: id, GloopId: 0 }));
    this.wearRings();
    // Common ones wake the better ones up.
    const awakenings = all(ArtifactAwakeConfigData);
    const isSleeper = (id: number) => awakenings.some(({ OriginId }) => OriginId === id);
    const food = () =>
      copies().findLast(
        (id) => !awake.includes(kindOf(id)) && !isSleeper(id) && ArtifactConfigData.getField(id, "ExpGain"),
      );
    for (const id of copies().filter(isSleeper))
      if (food())
        me.does("ArtifactCharge", { ItemId: id, GloopId: 0, AwakenArtifactId: 0, Materials: [food()] });
    for (const AwakenArtifactId of AwakenArtifacts.keys().map(Number))
      while (
        me.does("ArtifactAwaken", { AwakenArtifactId }) ||
        (food() && me.does("ArtifactCharge", { AwakenArtifactId, Materials: [food()] }))
      );
  }

  private mine() {
    const { me, record } = this;
    me.during("mine", () => {
      me.does("MineOpen");
      while (this.dig());
      for (const { Bright, BoxId, X, Y } of record.MineManager.Items.values())
        if (Bright && BoxId) me.does("MineGetItem", { Deep: Y, X });
      me.does("ResearchCenterOpen");
      for (const NodeId of idsOf(loaded.ResearchConfigData))
        me.does("ResearchNodeEnhance", {
          NodeId,
          Stage: (record.ResearchManager.UnlockedNodes.get(NodeId)?.Stage ?? 0) + 1,
        });
    });
  }

  private dig() {
    const { me, record } = this;
    const lit = record.MineManager.Items.values()
      .filter(({ Bright }) => Bright)
      .sort((a, b) => b.OreType - a.OreType || b.Y - a.Y);
    const solid = lit.find(({ SlotType: slot }) => slot !== SlotType.Blank);
    const room = lit.find(({ SlotType: slot }) => slot === SlotType.Blank);
    return [MineTool.Dynamite, MineTool.Drill, MineTool.Pickaxe].some((tool) => {
      const cell = tool === MineTool.Pickaxe ? solid : room;
      return cell && me.has(tool) > 0 && me.does("MineDig", { Deep: cell.Y, X: cell.X, ItemType: tool });
    });
  }

  private farm() {
    const { me } = this;
    me.during("farm", () => {
      const TarPlayerId = me.player.id;
      if (!me.does("DomainQueryMain")) return;
      for (let CropUid = Math.max(1, this.planted - 30); CropUid <= this.planted; CropUid++) {
        for (const Stage of [2, 3, 4]) me.does("DomainFarmCropGetStageReward", { CropUid, Stage });
        me.does("DomainFarmCropDealEvent", { CropUid, TarPlayerId });
        me.does("DomainFarmCropTake", { CropUid, TarPlayerId });
      }
      for (const CropSeedId of idsOf(loaded.FarmSeedConfigData).reverse())
        for (const PlotId of PLOTS)
          if (me.has(CropSeedId) > 0 && me.does("DomainFarmCropPlant", { CropSeedId, PlotId }))
            this.planted++;
      for (const ItemId of idsOf(loaded.FarmCropConfigData))
        if (me.has(ItemId) > 0) me.does("DomainFarmCropExchange", { ItemId, ItemCount: me.has(ItemId) });
    });
  }

  // Events and shops

  private events() {
    const { me } = this;
    me.during("castle of doors", () => {
      me.does("CujuMainInfo");
      const doors = Array.from({ length: 40 }, (_, index) => index);
      do {
        for (let index = 1; index <= 12; index++) me.does("CujuSecReward", { index });
      } while (doors.some((index) => me.does("CujuOpenGrid", { index })) || me.does("CujuInNextLevel"));
      me.does("CujuProgressAward");
    });
    me.during("treasure dig", () => {
      const levels = Array.from({ length: 40 }, (_, index) => index + 1);
      const takes = (name: "GetTreasureHuntRewards" | "GetTreasureHuntTotalRewards", claims: object) =>
        me.does(name, { ...claims, SelectItemIds: [0, 0, 0] });
      while (me.does("OpenTreasureHunt")) {
        for (let BlockId = 0; BlockId < 60; BlockId++) me.does("OpreationTreasureHunt", { BlockId });
        if (!levels.some((level) => takes("GetTreasureHuntRewards", { level }))) break;
      }
      for (const total of levels) takes("GetTreasureHuntTotalRewards", { total });
    });
    me.during("bingo", () => {
      for (const PlayCount of [10, 1]) me.repeats("ActBingoPlay", { PlayCount }, 500);
      for (let LineProgress = 1; LineProgress <= 12; LineProgress++)
        me.does("ActBingoGetProgressReward", { LineProgress, SelectItemId: 0 });
    });
    me.during("treasury", () => me.drawsAll("BaoKuDraw"));
    me.during("cake party", () => {
      me.does("BirthdayPartyFreeTake");
      for (const cream of [CAKE, CREAM])
        if (me.has(cream)) me.does("BirthdayPartyBuildCake", { Count: me.has(cream) });
      for (const type of [0, 1, 2]) me.repeats("BirthdayPartyLevelTake", { type, Selects: [0, 0, 0] });
    });
    me.during("crossover", () => {
      for (const Version of idsOf(loaded.LinkageCardVersionConfigData))
        me.repeats("LinkageCardDraw", { Version });
    });
  }

  /**
   * Everything but what costs gems: those go into summons. First what he can wear, the cheapest of it, then the dearest
   * of the rest. What is dear is worth some days of waiting.
   */
  private shop() {
    const { me } = this;
    const { ExchangeGoodsConfigData: goods } = tables;
    const offers = (loaded.ExchangeStoreConfigData ?? [])
      .filter(({ ID: ShopId }) => me.does("ShopMainInfo", { ShopId }))
      .flatMap(({ ID: ShopId, goodsID }) =>
        goodsID.map((GoodsId) => {
          const { itemId: currency = GEM, count: price = 0 } = goods.getCostItem(GoodsId) ?? {};
          const [{ itemId }] = goods.getExchangeItems(GoodsId);
          const isBeauty = isWearable(itemId);
          return { ShopId, GoodsId, currency, price, itemId, isBeauty };
        }),
      )
      .sort(
        (a, b) =>
          Number(b.isBeauty) - Number(a.isBeauty) || (a.isBeauty ? a.price - b.price : b.price - a.price),
      );
    const saved = new Set(KEPT);
    for (const { ShopId, GoodsId, currency, price, itemId, isBeauty } of offers) {
      if (saved.has(currency) || this.wears(itemId)) continue;
      me.during(`shop ${ShopId}`, () => {
        const bought = me.repeats("ShopExchange", { ShopId, GoodsId, ExcahngeCount: 1 }, 30);
        const stock = this.record.ShopMgr.get(ShopId)?.CircleStats.get(GoodsId)?.CircleBuyCount ?? 0;
        const limit = goods.getOne(GoodsId)?.limitCount ?? 0;
        const isLeft = bought < 30 && (limit < 0 || stock < limit);
        const days = isBeauty ? DAYS_FOR_BEAUTY : DAYS_OF_SAVING;
        if (isLeft && price < days * me.earnedPerDay(currency)) saved.add(currency);
      });
    }
  }
}
