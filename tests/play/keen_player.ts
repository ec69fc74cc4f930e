import { GameEntity } from "#scripts/entity/game_entity";
import { SlotType } from "#scripts/entity/server_constants";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { PLOT_IDS } from "#scripts/game_data/rules/farm_rules";
import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { AppConst } from "#scripts/protocol/app_const";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { pack } from "#scripts/protocol/message_pack";
import { countItem } from "#server/game/bag";
import { findGuild, getGuilds } from "#server/game/guild/guild_store";
import type { Player } from "#server/game/player";
import type { Quest } from "#server/game/quest_progress";
import { gloopBook, stages, tables } from "#server/game/tables";
import { repeatWhile } from "#server/repeat_while";
import { sendRequest } from "../server/game/new_player";
import { GUILD_BOSS_TICKET_ID } from "../support/items";

const { DungeonTypeBossRushId, DungeonTypeCoinId, DungeonTypeRemainsId, DungeonTypeLampId } = AppConst;
const { DungeonMountId, WestJourneyId, WorldBossId } = AppConst;
/** Level of the main line at which the player can beat a dungeon's first level. */
const MAIN_LEVEL_FOR_DUNGEONS = 16;
/** Levels of the main line that the player needs for each further level of a dungeon. */
const LEVELS_PER_DUNGEON_LEVEL = 8;
const BLESSING_ADS = [151, 152, 153];
const PACTS = [1, 2, 3];
/** Number of kills to report for a fight. No stage has more monsters. */
const KILL_COUNT = 20;
/** Duration of each reported fight in milliseconds. */
const FIGHT_MS = 10_000;

/** Takes one action. Returns false if no more are possible for now. */
type Step = () => boolean;

/** Plays everything on the server except the main line's fights. */
export class KeenPlayer {
  private fightCount = 0;
  private plantedCount = 0;

  /** Fights by dungeon ID. */
  private readonly dungeons: Record<string, Step> = {
    [DungeonTypeBossRushId]: () => this.runDungeon(DungeonTypeBossRushId),
    [DungeonTypeCoinId]: () => this.runDungeon(DungeonTypeCoinId),
    [DungeonTypeRemainsId]: () => this.runDungeon(DungeonTypeRemainsId),
    [DungeonTypeLampId]: () => this.fightLamp(),
    [WorldBossId]: () => this.succeeds("WorldBossFightResult"),
    [WestJourneyId]: () => this.fightJourney(),
    [DungeonMountId]: () => this.fightMountTrial(),
  };

  /** Steps by the item that they use up. Some win the item first. */
  private readonly stepsByItem: Record<string, Step> = {
    11011003: () => PACTS.some((ID) => this.succeeds("Quen_Ching", { ID })) || this.fightLamp(),
    11013001: () => this.raiseRelic() || this.runDungeon(DungeonTypeRemainsId),
    11014002: () => this.succeeds("WingDraw", { DrawCount: 1 }),
    11016001: () => this.feedMount(),
    11022001: () => this.buyTalent() || this.raiseHero(),
    11210001: () => this.plant(11210001),
  };

  private readonly stepsByQuestType: Record<string, Step> = {
    earn_placement_rewards: () => this.claimIdleRewards(),
    receive_blessings: () => BLESSING_ADS.some((ADSType) => this.succeeds("ADSGetReward", { ADSType })),
    role_draw_all: () => this.drawHero(),
    own_gloops: () => this.drawHero(),
    strengthen_blop_level: () => this.raiseHero(),
    gloop_levels: () => this.raiseHero(1),
    destroy_mine_lattice: () => this.digMine(),
    mine_depth: () => this.digMine(),
    complete_research: () => this.startResearch(),
    artifact_draw: () => this.succeeds("ArtifactDraw", { DrawType: 1, DrawCount: 1 }),
    arena_challenge: () => this.fightArenaOpponent(),
    join_guild: () => this.joinGuild(),
    guild_boss_battle: () => this.fightGuildBoss(),
  };

  constructor(
    private readonly player: Player,
    private readonly wait: (milliseconds: number) => void,
    private readonly getLevel: () => number,
  ) {}

  /** Works on a quest until it is done or nothing more is possible today. */
  workOnQuest(quest: Quest) {
    const { ID, typeId, argument_1, count } = quest;
    const steps = this.getSteps(typeId, argument_1);
    const isDone = () => (this.record.GameSimpleTaskManager.get(ID)?.count ?? count) >= count;
    repeatWhile(() => !isDone() && steps.some((step) => step()));
  }

  /** Claims all rewards except those of the main quest, and opens all boxes. */
  claimRewards() {
    const tasks = this.record.GameSimpleTaskManager.values();
    const side = tasks.filter(({ ID }) => !tables.TaskConfigData.isMainTask(ID)).map(({ ID }) => ID);
    this.succeeds("TasksGetReward", { TaskIds: side.join() });
    this.succeeds("Get_Mail_Rewards", { MailId: 0 });
    for (const { ID: boxId, type, rewards } of Object.values(tables.BoxConfigData.getAll())) {
      if (type !== "optional" || countItem(this.record, boxId) === 0) continue;
      for (const reward of rewards) {
        const itemId = tables.BoxRewardConfigData.getField(reward, "itemId");
        this.succeeds("OpenItemBox", { boxId, count: 1, itemId });
      }
    }
  }

  useRemainingAttempts() {
    const all = [this.dungeons, this.stepsByItem, this.stepsByQuestType].flatMap((steps) =>
      Object.values(steps),
    );
    for (const step of all) repeatWhile(step);
  }

  private getSteps(typeId: string, argument: string) {
    if (typeId === "challenge_copy_chapter_count" || typeId === "dungeon_level")
      return argument ? [this.dungeons[argument]] : Object.values(this.dungeons);
    const step =
      typeId === "use_designated_itemId" ? this.stepsByItem[argument] : this.stepsByQuestType[typeId];
    return step ? [step] : [];
  }

  private get record() {
    return this.player.record;
  }

  private succeeds(name: MessageName, fields: object = {}) {
    return sendRequest(this.player, name, fields).Code === 0;
  }

  // Fights

  /** Reports a victory in a fight that the client would have simulated. */
  reportVictory(stage: number, level = 0) {
    this.wait(FIGHT_MS);
    const begin = Object.assign(new GameEntity.FieldBeginInfo(), {
      FightLevel: level,
      RandomSeed: ++this.fightCount,
    });
    const report = pack({ 0: encodeSnapshot(begin.MsgWriteAll()) });
    const values = [AppConst.EndReason.Win, stage, KILL_COUNT, 0, 0, report];
    return sendRequest(this.player, "FightDataCheck", {}, values).Code === 0;
  }

  private runDungeon(id: number) {
    const strength = Math.floor((this.getLevel() - MAIN_LEVEL_FOR_DUNGEONS) / LEVELS_PER_DUNGEON_LEVEL) + 1;
    const Level = Math.min(this.record.DungeonMgr.Records.get(id) ?? 1, strength);
    let stage = Object.values(stages.getAll()).find(
      ({ Type, ParentID }) => Type === AppConst.DungeonTypes[id] && !ParentID,
    );
    for (; stage; stage = stages.getOne(stage.NextID)) if (!this.reportVictory(stage.ID, Level)) return false;
    return this.succeeds("DungeonFinish", { Id: id, Level });
  }

  private fightLamp() {
    const { Code, FightLevel } = sendRequest(this.player, "LampFightResult");
    return Code === 0 && this.succeeds("DungeonFinish", { Id: DungeonTypeLampId, Level: FightLevel });
  }

  private setLineup(Type: number) {
    const best = this.record.GloopManager.values().sort((a, b) => b.Level - a.Level);
    this.succeeds("SetBattleLineup", {
      Type,
      BlopIds: best
        .slice(0, 3)
        .map(({ ID }) => ID)
        .join(),
    });
  }

  private fightJourney() {
    this.setLineup(WestJourneyId);
    return this.succeeds("WestJourneyFightResult");
  }

  private fightMountTrial() {
    this.setLineup(DungeonMountId);
    return this.succeeds("MountJourneyFightResult", {
      DungeonMountLevel: this.record.DungeonMgr.Records.get(DungeonMountId) ?? 1,
    });
  }

  private fightArenaOpponent() {
    this.succeeds("ArenaRankInfo");
    const [TargetPlayerId] = this.record.ArenaInfo.CurrChallengeList.keys().map(Number);
    return this.succeeds("ArenaChallenge", { TargetPlayerId });
  }

  private joinGuild() {
    const open = getGuilds(this.player.players).filter(({ joinType }) => joinType === GuildJoinType.Free);
    return open.some(({ id }) => this.succeeds("GuildJoin", { GuildId: id }));
  }

  private fightGuildBoss() {
    const guild = findGuild(this.player.players, this.record.GuildManager.GuildId);
    const stage = tables.GuildBossConfigData.getField(guild?.bossId ?? 0, "SceneId");
    const countTickets = () => countItem(this.record, GUILD_BOSS_TICKET_ID);
    const before = countTickets();
    return stage !== undefined && this.reportVictory(stage) && countTickets() < before;
  }

  // Growth

  private claimIdleRewards() {
    const { HookRewardManger: clock } = this.record;
    const before = clock.GoldGetRewardTime;
    return this.succeeds("Get_Hook_Reward") && clock.GoldGetRewardTime > before;
  }

  private digMine() {
    const { Items } = this.record.MineManager;
    if (Items.size === 0) this.succeeds("MineOpen");
    const [next] = Items.values()
      .filter(({ Bright, SlotType: slot }) => Bright && slot !== SlotType.Blank)
      .sort((a, b) => b.OreType - a.OreType || b.Y - a.Y);
    return (
      next !== undefined && this.succeeds("MineDig", { Deep: next.Y, X: next.X, ItemType: MineTool.Pickaxe })
    );
  }

  private startResearch() {
    this.succeeds("ResearchCenterOpen");
    const { UnlockedNodes } = this.record.ResearchManager;
    return Object.values(tables.ResearchData.getAll()).some(({ ID }) =>
      this.succeeds("ResearchNodeEnhance", { NodeId: ID, Stage: (UnlockedNodes.get(ID)?.Stage ?? 0) + 1 }),
    );
  }

  private drawHero() {
    const isDrawn = [10, 1].some((DrawCount) => this.succeeds("RoleDraw", { DrawCount }));
    for (const { ID } of Object.values(gloopBook.getAll())) this.succeeds("GloopActivate", { GloopId: ID });
    return isDrawn;
  }

  /** Upgrades the strongest gloop possible, or the weakest one if `order` is 1. */
  private raiseHero(order = -1) {
    const heroes = this.record.GloopManager.values().sort((a, b) => order * (a.Level - b.Level));
    return heroes.some(
      ({ ID }) =>
        this.succeeds("GloopPromote", { GloopId: ID }) ||
        this.succeeds("GloopUpgrade", { GloopId: ID, Count: 10 }),
    );
  }

  private raiseRelic() {
    if (this.succeeds("RemainsFindNew")) return true;
    return this.record.RemainsManager.Remains.values().some(({ ID }) =>
      this.succeeds("RemainsUpgrade", { ItemId: ID, Count: 1 }),
    );
  }

  private buyTalent() {
    const nodeStages = this.record.MasteryManager.NodeStageMap;
    return Object.values(tables.ProficiencyConfigData.getAll()).some(({ ID }) =>
      this.succeeds("MasteryEnhance", { NodeId: ID, Stage: Number(nodeStages.get(ID) ?? 0) + 1 }),
    );
  }

  private feedMount() {
    const tiers = Object.values(tables.BaseMountConfigData.getAll());
    const mount = tiers.find(({ Rank }) => Rank === this.record.MountMgr.MountTier)?.BaseMountItemId;
    return this.succeeds("Mount_Upgrade", { MountId: mount ?? 0 });
  }

  /** Harvests ripe crops, and then plants the seed in a free plot. */
  private plant(CropSeedId: number) {
    for (let CropUid = 1; CropUid <= this.plantedCount; CropUid++)
      this.succeeds("DomainFarmCropTake", { CropUid, TarPlayerId: this.player.id });
    const isPlanted = PLOT_IDS.some((PlotId) => this.succeeds("DomainFarmCropPlant", { CropSeedId, PlotId }));
    if (isPlanted) this.plantedCount++;
    return isPlanted;
  }
}
