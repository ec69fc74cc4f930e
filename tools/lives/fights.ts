import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { AppConst } from "#scripts/protocol/app_const";
import { pack } from "#scripts/protocol/message_pack";
import { fightStage } from "#server/game/fights/arranged_fights";
import { findGuild } from "#server/game/guild/guild_book";
import { dungeons, stages, tables } from "#server/game/tables";
import type { Resident } from "./resident";

/** Milliseconds: nobody is faster, and the services know it. */
const FIGHT = 1000;
/** The stages of a level before its boss, with the way between them, in seconds. */
const WAY_TO_BOSS = 20;
/** What the services call a won fight. */
const WON = 1;
const GUILD_BOSS_TICKET = 11022005;
/** Whoever has lost twice against a boss comes back when he is stronger. */
const TRIES = 2;

const bosses = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).filter(
  ({ BossFieldID }) => BossFieldID === -1,
);
const places = new Map(
  tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).map(({ ID }, index) => [ID, index]),
);
const bossPlaces = bosses.map(({ ID }) => places.get(ID) ?? 0);

/** Levels of the main line that have been won. */
export function levelsWon(progress: number) {
  const place = places.get(progress) ?? 0;
  const ahead = bossPlaces.findIndex((boss) => boss >= place);
  return ahead < 0 ? bosses.length : ahead;
}

export class Fighter {
  private reports = 0;

  constructor(
    private readonly resident: Resident,
    private readonly wait: (milliseconds: number) => void,
  ) {}

  /** Walks the main line for so many seconds, from boss to boss, as far as his strength carries him. */
  walk(seconds: number) {
    const { record } = this.resident;
    const first = levelsWon(record.MaxProgress);
    let [won, lost, left] = [first, bosses.length, seconds];
    // Far ahead of the curve he need not fight each boss to know that he falls.
    for (let stride = 1; won < lost && left > 0; ) {
      const next = Math.min(won + stride, lost) - 1;
      const duration = this.beats(bosses[next].ID);
      if (duration === undefined) {
        lost = next;
        stride = Math.max(1, Math.floor(stride / 2));
        left -= 30;
        continue;
      }
      left -= (next + 1 - won) * (duration + WAY_TO_BOSS);
      won = next + 1;
      if (lost === bosses.length) stride *= 2;
      else stride = Math.max(1, Math.floor((lost - won) / 2));
      stride = Math.min(stride, Math.max(1, Math.floor(left / (duration + WAY_TO_BOSS))));
    }
    const stage = bosses[won - 1]?.NextID ?? 0;
    const progress = won === first ? record.MaxProgress : stages.getOne(stage) ? stage : bosses[won - 1].ID;
    Object.assign(record, { CurProgress: progress, MaxProgress: progress });
    this.resident.did("challenge_any_chapter_count", Math.max(won - first, Math.floor(seconds / 60)));
    this.resident.did("kill_enemy_count", seconds);
    const coins = stages.getField(progress, "Reward") ?? 0;
    return { levels: won - first, coins: (coins * seconds) / 10 };
  }

  /** The seconds in which a boss falls. */
  private beats(stageId: number) {
    for (let tries = 0; tries < TRIES; tries++) {
      const { isWon, duration } = fightStage(AppConst.MainFieldType, stageId, this.resident.record);
      if (isWon) return duration / 1000;
    }
    return undefined;
  }

  /** Tells of a fight as a client does that ran it itself. */
  tell(stage: number, level: number, damage = 0) {
    this.wait(FIGHT);
    const begin = Object.assign(new GameEntity.FieldBeginInfo(), {
      FightLevel: level,
      RandomSeed: ++this.reports,
    });
    const report = pack({ 0: encodeImage(begin.MsgWriteAll()) });
    const values = [AppConst.EndReason.Win, stage, 1, 0, damage, report];
    return this.resident.ask("FightDataCheck", {}, values) !== undefined;
  }

  /** From level to level of a dungeon; once one is too hard, the one below it again. */
  climb(id: number) {
    const { Records } = this.resident.record.DungeonMgr;
    const ticket = dungeons.getField(id, "Ticket") ?? 0;
    let step = 0;
    while (this.resident.has(ticket) > 0) {
      const level = (Records.get(id) ?? 1) - step;
      const path = level > 0 ? this.pathThrough(id, level) : undefined;
      const isWon =
        path?.every((stage) => this.tell(stage, level)) &&
        this.resident.does("DungeonFinish", { Id: id, Level: level });
      if (isWon) continue;
      if (step > 0) return;
      step = 1;
    }
  }

  /** The stages of a dungeon, if he wins them all. */
  private pathThrough(id: number, level: number) {
    const first = tables.FieldStateData.findConfigsByType(AppConst.DungeonTypes[id] ?? 0).find(
      ({ ParentID }) => !ParentID,
    );
    const path: number[] = [];
    for (let stage = first?.ID ?? 0; stage > 0; stage = stages.getField(stage, "NextID") ?? 0) {
      if (!fightStage(id, stage, this.resident.record, { level }).isWon) return undefined;
      path.push(stage);
    }
    return path;
  }

  /** The same on the mounts' way, where the services fight and a lost fight costs its ticket. */
  ride() {
    const { Records } = this.resident.record.DungeonMgr;
    for (let step = 0; ; ) {
      const DungeonMountLevel = Math.max(1, (Records.get(AppConst.DungeonMountId) ?? 1) - step);
      const fight = this.resident.ask("MountJourneyFightResult", { DungeonMountLevel });
      if (!fight) return;
      if (fight.FightResult !== WON) step = 1;
    }
  }

  /** Floor after floor, until one is too hard for today. */
  journey() {
    for (let lost = 0; lost < TRIES; ) {
      const fight = this.resident.ask("WestJourneyFightResult");
      if (!fight) return;
      if (fight.FightResult !== WON) lost++;
    }
  }

  lamp() {
    const answer = this.resident.ask("LampFightResult");
    const Id = AppConst.DungeonTypeLampId;
    return answer !== undefined && this.resident.does("DungeonFinish", { Id, Level: answer.FightLevel });
  }

  /** Runs until a stretch is too hard. */
  race() {
    const { record } = this.resident;
    const GloopIds = record.GloopManager.values()
      .sort((a, b) => b.Level - a.Level)
      .slice(0, 3)
      .map(({ ID }) => ID);
    if (!this.resident.does("EnterChampionMatch", { GloopIds })) return;
    const { runs } = this.resident.player.notes;
    while (runs?.race?.stage) {
      const { stage } = runs.race;
      this.wait(FIGHT);
      const end = this.passes(stage) ? AppConst.EndReason.Win : AppConst.EndReason.Lose;
      if (!this.resident.ask("CheckChampionFightResult", {}, [end, stage, 5, 0, 0, 0])) return;
    }
  }

  /** Races have no time limit: whoever neither falls nor gets through in minutes has not got through. */
  private passes(stage: number) {
    try {
      return fightStage(AppConst.TournamentType, stage, this.resident.record).isWon;
    } catch {
      return false;
    }
  }

  guildBoss() {
    const { player, record } = this.resident;
    while (this.resident.has(GUILD_BOSS_TICKET) > 0) {
      const guild = findGuild(player.players, record.GuildManager.GuildId);
      const stage = tables.GuildBossConfigData.getField(guild?.bossId ?? 0, "SceneId");
      if (!stage) return;
      const { FightDamage } = fightStage(AppConst.GuildBossType, stage, record);
      const before = this.resident.has(GUILD_BOSS_TICKET);
      if (!this.tell(stage, 0, FightDamage) || this.resident.has(GUILD_BOSS_TICKET) === before) return;
    }
  }
}
