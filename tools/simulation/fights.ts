import { clock } from "#engine/clock";
import { BOSS_TICKET_ID } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { getOrCreateStack } from "#server/game/bag";
import { findGuild } from "#server/game/guild/guild_store";
import { COIN_ID } from "#server/game/items";
import { getPropValue } from "#server/game/properties";
import { dungeons, tables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";
import { FightClient, type ReportedFight } from "./client";

/** The server's code for a won fight. */
const WON_RESULT = 1;
/** Number of defeats after which a player waits until they are stronger. */
const MAX_DEFEATS = 2;

const mainLineStages = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType);
const stageIndexes = new Map(mainLineStages.map(({ ID }, stageIndex) => [ID, stageIndex]));
const bosses = mainLineStages
  .filter(({ BossFieldID }) => BossFieldID === -1)
  .map(({ ID }) => stageIndexes.get(ID) ?? 0);

/** Returns the number of main-line levels that have been won. */
export function countWonLevels(progress: number) {
  const stageIndex = stageIndexes.get(progress) ?? 0;
  const nextBoss = bosses.findIndex((boss) => boss >= stageIndex);
  return nextBoss < 0 ? bosses.length : nextBoss;
}

export const LEVEL_COUNT = bosses.length;

/** Fights everything in a visit, until the player has no tickets or no chance left. */
export class Fighter {
  readonly client: FightClient;
  /** Number of arena duels since the start of the simulation. */
  readonly duels = { fought: 0, won: 0 };

  constructor(
    private readonly me: AutoPlayer,
    private readonly wait: (milliseconds: number) => void,
  ) {
    this.client = new FightClient(me, wait);
  }

  private get record() {
    return this.me.record;
  }

  /**
   * Fights on the main line for this many seconds. Tries the boss again first, since the player has grown.
   */
  playMainLine(seconds: number) {
    const { client, me, record } = this;
    const end = clock.now() + 1000 * seconds;
    if (!client.enter("main_fight_multiple_roles", me.player.id)) return;
    for (let losses = 0; losses < MAX_DEFEATS && clock.now() < end; ) {
      if (record.CurProgressLoop && me.tryRequest("FightEnterBossFight")) client.goTo(record.CurProgress);
      const { stage } = client;
      client.fight();
      // Check the progress instead of the result, because even a victory doesn't get the player past the last
      // boss.
      if (record.CurProgress <= stage) losses++;
      client.goTo(record.CurProgress);
    }
    this.repeatLevel(end);
    client.leave();
  }

  /**
   * Repeats the stages before a boss that is too strong. All laps are alike, so the first one is fought and
   * the rest calculated.
   */
  private repeatLevel(end: number) {
    const { client, me, record } = this;
    const first = client.stage;
    const begin = clock.now();
    if (begin >= end) return;
    const lap: ReportedFight[] = [];
    do {
      lap.push(client.fight());
      client.goTo(record.CurProgress);
    } while (client.stage !== first && clock.now() < end);
    const laps = Math.floor((end - clock.now()) / (clock.now() - begin));
    if (laps <= 0) return;
    me.reportEvent("kill_enemy_count", laps * lap.reduce((sum, { kills }) => sum + kills, 0));
    getOrCreateStack(record, COIN_ID).Count += laps * lap.reduce((sum, { coins }) => sum + coins, 0);
    this.wait(end - clock.now());
  }

  /** Climbs a dungeon that the client simulates. If a level is too hard, the player repeats the one below. */
  fightDungeon(id: number) {
    const { me, record } = this;
    const ticket = dungeons.getField(id, "Ticket") ?? 0;
    for (let step = 0; me.tryRequest("DungeonEnter", { Id: id }); ) {
      const Level = (record.DungeonMgr.Records.get(id) ?? 1) - step;
      if (Level < 1) return;
      if (step > 0 && getPropValue(record, "CopyQuickPassProp")) {
        me.tryRequest("DungeonSweep", { Id: id, Level, SweepCount: me.getItemCount(ticket) });
        return;
      }
      if (this.fightLevel(id, Level)) {
        if (me.tryRequest("DungeonFinish", { Id: id, Level })) continue;
        throw new Error(`Day ${me.day}, dungeon ${id}, level ${Level}: the server rejected the victory`);
      }
      if (step > 0) return;
      step = 1;
    }
  }

  /** Fights the stages of a dungeon's level, in the order that the server sends. */
  private fightLevel(id: number, level: number) {
    const { client, me } = this;
    if (!client.enter("switch_fight", id, level, me.player.id)) return false;
    let isWon: boolean;
    for (;;) {
      isWon = client.fight().isWon;
      const next = me.player.serverState.dungeonRun?.stage;
      if (!isWon || !next) break;
      client.goTo(next);
    }
    client.leave();
    return isWon;
  }

  /**
   * Climbs the mount trial like `fightDungeon`, but the server simulates the fights, and a lost one costs its
   * ticket.
   */
  fightMountTrials() {
    const { Records } = this.record.DungeonMgr;
    for (let step = 0; ; ) {
      const DungeonMountLevel = Math.max(1, (Records.get(AppConst.DungeonMountId) ?? 1) - step);
      const fight = this.me.request("MountJourneyFightResult", { DungeonMountLevel });
      if (!fight) return;
      if (fight.FightResult !== WON_RESULT) step = 1;
    }
  }

  /** Advances floor by floor, until the player has lost too often or has no tickets left. */
  fightJourney() {
    for (let lost = 0; lost < MAX_DEFEATS; ) {
      const fight = this.me.request("WestJourneyFightResult");
      if (!fight) return;
      if (fight.FightResult !== WON_RESULT) lost++;
    }
  }

  fightLamp() {
    const Id = AppConst.DungeonTypeLampId;
    for (;;) {
      const fight = this.me.request("LampFightResult");
      if (!fight || !this.me.tryRequest("DungeonFinish", { Id, Level: fight.FightLevel })) return;
    }
  }

  /**
   * Runs the race until a stage is too hard, or until the last one. This client doesn't cheat, so the server
   * must accept every victory.
   */
  runRaces() {
    const { client, me, record } = this;
    const bestIds = record.GloopManager.values()
      .sort((a, b) => b.Star - a.Star || b.Level - a.Level)
      .map(({ ID }) => ID);
    const GloopIds = [3, 2, 1]
      .map((count) => bestIds.slice(0, count))
      .find((ids) => me.tryRequest("EnterChampionMatch", { GloopIds: ids }));
    if (!GloopIds || !client.enter("champion_fight", me.player.id, GloopIds.join())) return;
    for (;;) {
      const { isWon, response } = client.fight();
      if (isWon && !response.Pass) throw new Error(`${client.errorPrefix} the server rejected the victory`);
      if (!isWon || !response.NextId) break;
      client.goTo(response.NextId);
    }
    client.leave();
  }

  fightGuildBoss() {
    const { client, me, record } = this;
    while (me.getItemCount(BOSS_TICKET_ID) > 0) {
      const TargetId = findGuild(me.player.players, record.GuildManager.GuildId)?.bossId ?? 0;
      const stage = tables.GuildBossConfigData.getField(TargetId, "SceneId") ?? 0;
      if (!me.tryRequest("FightGetInputData", { FightType: AppConst.GuildBossType, TargetId })) return;
      if (!client.enter("switch_fight", AppConst.GuildBossType, stage, me.player.id)) return;
      client.fight();
      client.leave();
    }
  }

  fightArena() {
    const { me, record, duels } = this;
    me.tryRequest("ArenaRankInfo");
    for (;;) {
      const offered = record.ArenaInfo.CurrChallengeList.keys().map(Number);
      const TargetPlayerId = offered[duels.fought % offered.length];
      const fight = TargetPlayerId && me.request("ArenaChallenge", { TargetPlayerId });
      if (!fight) return;
      duels.fought++;
      duels.won += Number(fight.FightResult === WON_RESULT);
    }
  }
}
