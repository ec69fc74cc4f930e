import { randomUUID } from "node:crypto";
import { deflateSync } from "node:zlib";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGPlayer } from "#scripts/entity/guild_war_records";
import type { GvGReport } from "#scripts/entity/guild_war_result_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { AppConst } from "#scripts/protocol/app_const";
import { pack } from "#scripts/protocol/message_pack";
import { type Duel, fightDuel } from "#server/game/fights/arranged_fights";
import { setLineup } from "#server/game/fights/lineups";
import { isInhabitant, type Person } from "#server/game/inhabitants/player_directory";
import type { SharedStore } from "#server/game/shared_store";
import type { FightResolver } from "./war";

/** Maximum number of stored fights. */
const MAX_FIGHTS = 60;
/** Maximum health that the winner of a fight between inhabitants loses, in percent. */
const MAX_WINNER_DAMAGE = 60;

interface WatchableFight {
  time: number;
  /** The fight's entry in the list of replays, encoded. */
  entry: Uint8Array;
  /** The replay file that clients download. */
  file: string;
}

declare module "#server/game/shared_store" {
  interface SharedCollections {
    /** Fights of the latest war, by the names of their replay files. */
    warFights: WatchableFight;
  }
}

/** Decides the fights of a war, and stores replays of those with players. */
export class WarFights {
  constructor(
    private readonly findPerson: (id: number) => Person | undefined,
    private readonly sharedStore: SharedStore,
  ) {}

  fight: FightResolver = (attacker, defender, now) => {
    const attackingPerson = this.findPerson(attacker.PlayerId);
    const defendingPerson = this.findPerson(defender.PlayerId);
    if (!attackingPerson || !defendingPerson) return Boolean(attackingPerson);
    if (isInhabitant(attackingPerson.id) && isInhabitant(defendingPerson.id))
      return decideByChance(attacker, defender);
    for (const army of [attacker, defender]) reviveOne(army);
    const duel = fightDuel(
      AppConst.GuildGVGType,
      createWarrior(attackingPerson, attacker),
      createWarrior(defendingPerson, defender),
    );
    const before = [attacker, defender].map(createReportGloops);
    for (const [side, army] of [attacker, defender].entries())
      setHealth(army, duel.remainingHealth[side] ?? []);
    this.storeFight(duel, [attacker, defender], before, now);
    return duel.isWon;
  };

  /** Returns the list of all replays. `address` is where clients find the files. */
  createReport(address: string): GvGReport {
    const list = new GameEntity.GvGReport();
    for (const [index, [key, { entry }]] of this.storedFights.getAll().entries()) {
      const fight = new GameEntity.GVGReportUnit();
      fight.MsgReadFromBuffer(entry, true);
      fight.URL = address + key;
      list.GameGVGReport.add(index, fight);
    }
    return list;
  }

  clear() {
    for (const [key] of this.storedFights.getAll()) this.storedFights.remove(key);
  }

  getFile(key: string) {
    return this.storedFights.read(key)?.file;
  }

  private get storedFights() {
    return this.sharedStore.getCollection("warFights");
  }

  private storeFight(
    duel: Duel,
    [attacker, defender]: readonly GameGVGPlayer[],
    [ownGloops, otherGloops]: readonly ReturnType<typeof createReportGloops>[],
    now: number,
  ) {
    const { FightResult, PlayerInfo, TargetInfo, FightInfo, Statistisc } = duel;
    const replay = pack([FightResult, PlayerInfo, TargetInfo, "", FightInfo]);
    const file = deflateSync(replay).toString("base64");
    const entry = new GameEntity.GVGReportUnit();
    Object.assign(entry, {
      AttackID: attacker.PlayerId,
      DefendID: defender.PlayerId,
      AttackEnergy: attacker.EnergyNum,
      DefendEnergy: defender.EnergyNum,
      Result: FightResult,
      CityID: defender.StayCityId,
      Time: now,
      Statistics: pack(Statistisc),
    });
    for (const [index, gloop] of ownGloops.entries()) entry.AttackReportGloop.add(index, gloop);
    for (const [index, gloop] of otherGloops.entries()) entry.DefendReportGloop.add(index, gloop);
    this.storedFights.put(randomUUID(), { time: now, entry: encodeSnapshot(entry.MsgWriteAll()), file });
    const latest = this.storedFights.getAll().sort(([, a], [, b]) => b.time - a.time);
    for (const [key] of latest.slice(MAX_FIGHTS)) this.storedFights.remove(key);
  }
}

const createReportGloops = ({ Lineup }: GameGVGPlayer) =>
  Lineup.values().map(({ ID, Level, HP }) =>
    Object.assign(new GameEntity.GVGReportGloop(), { ID, Level, State: Number(HP > 0) }),
  );

/** Returns a copy of the person's record, with the army's current energy and health. */
function createWarrior({ record }: Person, { EnergyNum, Lineup }: GameGVGPlayer) {
  const warrior = new GameEntity.GamePlayer();
  warrior.MsgReadFromBuffer(record.MsgWriteAll(), true);
  warrior.GVGMgr.Energy = EnergyNum;
  const lineup = [0, 0, 0, 0, 0, 0];
  const nextSlots = { front: 0, behind: 3 };
  for (const [index, { ID, HP, PosType }] of Lineup.values().entries()) {
    lineup[PosType ? nextSlots.behind++ : nextSlots.front++] = ID;
    Object.assign(warrior.GVGMgr.GVGBattleArray.getOrCreate(index), { ID, Hp: HP });
  }
  setLineup(warrior, AppConst.GuildGVGType, lineup);
  return warrior;
}

/**
 * Gives a gloop a little health if a team has none left. Even the winner of a fight can end up like that, if
 * both teams fall at the same moment.
 */
function reviveOne({ Lineup }: GameGVGPlayer) {
  const gloops = Lineup.values();
  if (gloops.length > 0 && gloops.every(({ HP }) => HP <= 0)) gloops[0].HP = 1;
}

/** Sets the health that the gloops have left, rounded up so that survivors stay alive. */
function setHealth(
  { Lineup }: GameGVGPlayer,
  remainingHealth: readonly (readonly [gloopId: number, percent: number])[],
) {
  for (const [gloopId, percent] of remainingHealth) {
    const gloop = Lineup.values().find(({ ID }) => ID === gloopId);
    if (gloop) gloop.HP = Math.ceil(Math.max(0, percent));
  }
}

/**
 * Decides a fight between inhabitants by chance, because no player watches it. The stronger one wins more
 * often.
 */
function decideByChance(attacker: GameGVGPlayer, defender: GameGVGPlayer) {
  const getStrength = (army: GameGVGPlayer) => Math.sqrt(army.PlayerFp) * army.EnergyNum;
  const winProbability = getStrength(attacker) / (getStrength(attacker) + getStrength(defender));
  const isWon = Math.random() < winProbability;
  const winner = isWon ? attacker : defender;
  for (const gloop of winner.Lineup.values())
    gloop.HP = Math.max(1, Math.round(gloop.HP - Math.random() * MAX_WINNER_DAMAGE));
  return isWon;
}
