import { clock } from "#engine/clock";
import { BOSS_TICKET } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { stackOf } from "#server/game/bag";
import { findGuild } from "#server/game/guild/guild_book";
import { COIN } from "#server/game/items";
import { propValue } from "#server/game/properties";
import { dungeons, tables } from "#server/game/tables";
import { Client, type Told } from "./client";
import type { Resident } from "./resident";

/** What the services call a won fight. */
const WON = 1;
/** Whoever has lost twice against a boss comes back when he is stronger. */
const TRIES = 2;

const road = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType);
const places = new Map(road.map(({ ID }, place) => [ID, place]));
const bosses = road.filter(({ BossFieldID }) => BossFieldID === -1).map(({ ID }) => places.get(ID) ?? 0);

/** Levels of the main line that have been won. */
export function levelsWon(progress: number) {
  const place = places.get(progress) ?? 0;
  const ahead = bosses.findIndex((boss) => boss >= place);
  return ahead < 0 ? bosses.length : ahead;
}

export const LEVELS = bosses.length;

/** What somebody fights for in a visit, until he has no ticket left or no chance. */
export class Fighter {
  readonly client: Client;
  /** By how many duels he has fought and won. */
  readonly duels = { fought: 0, won: 0 };

  constructor(
    private readonly me: Resident,
    private readonly wait: (milliseconds: number) => void,
  ) {
    this.client = new Client(me, wait);
  }

  private get record() {
    return this.me.record;
  }

  /** Along the main line for so many seconds. He calls a boss again as soon as he has grown. */
  walk(seconds: number) {
    const { client, me, record } = this;
    const end = clock.now() + 1000 * seconds;
    if (!client.enter("main_fight_multiple_roles", me.player.id)) return;
    for (let losses = 0; losses < TRIES && clock.now() < end; ) {
      if (record.CurProgressLoop && me.does("FightEnterBossFight")) client.goTo(record.CurProgress);
      const { stage } = client;
      client.fight();
      // Nobody passes the last one, however often he wins.
      if (record.CurProgress <= stage) losses++;
      client.goTo(record.CurProgress);
    }
    this.goRound(end);
    client.leave();
  }

  /** In front of a boss who is too strong, one lap is like the other: the first one is fought, the rest reckoned. */
  private goRound(end: number) {
    const { client, me, record } = this;
    const [first, begin] = [client.stage, clock.now()];
    if (begin >= end) return;
    const lap: Told[] = [];
    do {
      lap.push(client.fight());
      client.goTo(record.CurProgress);
    } while (client.stage !== first && clock.now() < end);
    const laps = Math.floor((end - clock.now()) / (clock.now() - begin));
    if (laps <= 0) return;
    me.did("kill_enemy_count", laps * lap.reduce((sum, { kills }) => sum + kills, 0));
    stackOf(record, COIN).Count += laps * lap.reduce((sum, { coins }) => sum + coins, 0);
    this.wait(end - clock.now());
  }

  /** Through a dungeon that the client fights, level after level; once one is too hard, the one below it again. */
  climb(id: number) {
    const { me, record } = this;
    const ticket = dungeons.getField(id, "Ticket") ?? 0;
    for (let step = 0; me.does("DungeonEnter", { Id: id }); ) {
      const Level = (record.DungeonMgr.Records.get(id) ?? 1) - step;
      if (Level < 1) return;
      if (step > 0 && propValue(record, "CopyQuickPassProp")) {
        me.does("DungeonSweep", { Id: id, Level, SweepCount: me.has(ticket) });
        return;
      }
      if (this.passes(id, Level)) {
        if (me.does("DungeonFinish", { Id: id, Level })) continue;
        throw new Error(
          `Day ${me.day}, dungeon ${id}, level ${Level}: the services do not believe the victory`,
        );
      }
      if (step > 0) return;
      step = 1;
    }
  }

  /** From stage to stage of a dungeon, as the services lead. */
  private passes(id: number, level: number) {
    const { client, me } = this;
    if (!client.enter("switch_fight", id, level, me.player.id)) return false;
    let isWon: boolean;
    for (;;) {
      isWon = client.fight().isWon;
      const next = me.player.notes.dungeonRun?.stage;
      if (!isWon || !next) break;
      client.goTo(next);
    }
    client.leave();
    return isWon;
  }

  /** The same on the mounts' way, where the services fight and a lost fight costs its ticket. */
  ride() {
    const { Records } = this.record.DungeonMgr;
    for (let step = 0; ; ) {
      const DungeonMountLevel = Math.max(1, (Records.get(AppConst.DungeonMountId) ?? 1) - step);
      const fight = this.me.ask("MountJourneyFightResult", { DungeonMountLevel });
      if (!fight) return;
      if (fight.FightResult !== WON) step = 1;
    }
  }

  /** Floor after floor, until one is too hard for today. */
  journey() {
    for (let lost = 0; lost < TRIES; ) {
      const fight = this.me.ask("WestJourneyFightResult");
      if (!fight) return;
      if (fight.FightResult !== WON) lost++;
    }
  }

  lamp() {
    const Id = AppConst.DungeonTypeLampId;
    for (;;) {
      const fight = this.me.ask("LampFightResult");
      if (!fight || !this.me.does("DungeonFinish", { Id, Level: fight.FightLevel })) return;
    }
  }

  /** Runs until a stretch is too hard. Here everybody is honest, so that the services have to believe each victory. */
  race() {
    const { client, me, record } = this;
    const best = record.GloopManager.values()
      .sort((a, b) => b.Star - a.Star || b.Level - a.Level)
      .map(({ ID }) => ID);
    const GloopIds = [3, 2, 1]
      .map((count) => best.slice(0, count))
      .find((ids) => me.does("EnterChampionMatch", { GloopIds: ids }));
    if (!GloopIds || !client.enter("champion_fight", me.player.id, GloopIds.join())) return;
    for (;;) {
      const { isWon, answer } = client.fight();
      if (isWon && !answer.Pass) throw new Error(`${client.where} the services do not believe the victory`);
      if (!isWon || !answer.NextId) break;
      client.goTo(answer.NextId);
    }
    client.leave();
  }

  guildBoss() {
    const { client, me, record } = this;
    while (me.has(BOSS_TICKET) > 0) {
      const TargetId = findGuild(me.player.players, record.GuildManager.GuildId)?.bossId ?? 0;
      const stage = tables.GuildBossConfigData.getField(TargetId, "SceneId") ?? 0;
      if (!me.does("FightGetInputData", { FightType: AppConst.GuildBossType, TargetId })) return;
      if (!client.enter("switch_fight", AppConst.GuildBossType, stage, me.player.id)) return;
      client.fight();
      client.leave();
    }
  }

  duel() {
    const { me, record, duels } = this;
    me.does("ArenaRankInfo");
    for (;;) {
      const offered = record.ArenaInfo.CurrChallengeList.keys().map(Number);
      const TargetPlayerId = offered[duels.fought % offered.length];
      const fight = TargetPlayerId && me.ask("ArenaChallenge", { TargetPlayerId });
      if (!fight) return;
      duels.fought++;
      duels.won += Number(fight.FightResult === WON);
    }
  }
}
