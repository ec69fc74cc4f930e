import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGVGCity, GameGVGPlayer } from "#scripts/entity/guild_war_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { getWeekStart } from "#server/game/days";
import { getPlayerDirectory, isInhabitant } from "#server/game/inhabitants/player_directory";
import type { Players } from "#server/game/players";
import { selectParties } from "./participants";
import { getPhaseStart } from "./settings";
import { War } from "./war";
import { WarFights } from "./war_fights";
import { createResults, sendPrizes } from "./war_results";
import { WarRobots } from "./war_robots";
import { createMap, warRules } from "./war_setup";

/** Stored data of the guild war. Times are in milliseconds. */
interface GuildWarState {
  /** When players last signed up, by player ID. */
  signUps: Record<number, number>;
  /** Number of wars so far, including this one. */
  count: number;
  /** Times of this week's war, or of the last one. The truce lasts from `start` to `brawl`. */
  times?: { start: number; brawl: number; end: number };
  /** Snapshot of the map, with its time. Only stored during a war. */
  map?: { image: Uint8Array; at: number };
  /** Results of the last war. */
  results?: Uint8Array;
}

declare module "#server/game/shared_store" {
  interface SharedValues {
    guildWar: GuildWarState;
  }
}

const STEP_MS = 1000;
/** If the last step was this many milliseconds ago, the server was down, or its machine asleep. */
const MAX_STEP_MS = 30_000;

/** The guild war that all players of this server share. */
export class WarRoom {
  /** Called with the war and its results when it has ended. */
  onEnd: (war: War, results: Uint8Array) => void = () => {};
  readonly fights: WarFights;
  private readonly robots = new WarRobots(isInhabitant);
  private currentWar?: War;
  /** Time up to which the war has been simulated. */
  private simulatedUntil = 0;

  constructor(private readonly players: Players) {
    this.fights = new WarFights((id) => getPlayerDirectory(players).find(id), players.shared);
  }

  get results() {
    return this.storedState?.results;
  }

  getSignUpTime(playerId: number) {
    return this.storedState?.signUps[playerId] ?? 0;
  }

  hasSignedUp = (playerId: number) => this.getSignUpTime(playerId) >= 1000 * getWeekStart();

  signUp(playerId: number) {
    this.editState().signUps[playerId] = clock.now();
  }

  /**
   * Returns this week's war in its current state. Undefined until its guilds are known, if no guild takes
   * part, and after its end.
   */
  getCurrentWar(): War | undefined {
    // If the request that began the war has failed, the stored map was undone with it. Begin the war again.
    if (!this.currentWar || !this.storedState?.map) {
      this.currentWar = this.resume() ?? this.beginWar();
      // Store the map now, because a war that has begun but has no map counts as over.
      this.saveMap();
    }
    if (!this.currentWar) return undefined;
    this.step(this.currentWar);
    if (clock.now() <= this.times.end) return this.currentWar;
    this.end(this.currentWar);
    // Check again: if this wasn't called for a week, the next war may have begun.
    return this.getCurrentWar();
  }

  /** Stores the current map in the shared store. */
  saveMap() {
    if (this.currentWar)
      this.editState().map = {
        image: encodeSnapshot(this.currentWar.main.MsgWriteAll()),
        at: this.simulatedUntil,
      };
  }

  /** Undoes everything since the map was last stored. */
  rollBack() {
    this.currentWar = undefined;
  }

  /** For developers: makes the server forget this week's war. */
  resetWar() {
    Object.assign(this.editState(), { map: undefined, times: undefined });
    this.currentWar = undefined;
  }

  private get storedState() {
    return this.players.shared.read("guildWar");
  }

  private get times() {
    return this.storedState?.times ?? { start: 0, brawl: 0, end: 0 };
  }

  private editState() {
    return this.players.shared.edit("guildWar", () => ({ signUps: {}, count: 0 }));
  }

  /** Restores a war in progress from the stored map, after a restart of the server or a failed request. */
  private resume() {
    const map = this.storedState?.map;
    if (!map) return undefined;
    const main = new GameEntity.GVGMain();
    main.MsgReadFromBuffer(map.image, true);
    this.simulatedUntil = map.at;
    return this.createWar(main);
  }

  private beginWar() {
    const { Grouping, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
    const now = clock.now();
    const [groupingStart, start, brawl, end] = [Grouping, Safe, Scuffle, GVGEnd].map(
      (phase) => 1000 * getPhaseStart(phase),
    );
    if (now < groupingStart || now > end || this.times.end === end) return undefined;
    const signedUp = Object.keys(this.storedState?.signUps ?? {})
      .map(Number)
      .filter(this.hasSignedUp);
    const parties = selectParties(this.players, signedUp);
    if (parties.length === 0) return undefined;
    const state = this.editState();
    const fighters = new Set(parties.flatMap(({ members }) => members.map(({ id }) => id)));
    // Remove players without a guild. They can't take part with their next guild, and would otherwise be
    // invited to the war.
    for (const id of signedUp) if (!fighters.has(id)) delete state.signUps[id];
    state.count += 1;
    state.times = { start, brawl, end };
    this.simulatedUntil = start;
    this.fights.clear();
    return this.createWar(createMap(state.count, parties, now));
  }

  private createWar(main: War["main"]) {
    return new War(main, warRules, this.fights.fight, this.isProtected, this.times.start);
  }

  /** Inhabitants can never take a guild's home, and players can't during the truce. */
  private isProtected = ({ CityId, GuildId }: GameGVGCity, { PlayerId }: GameGVGPlayer) => {
    const isHome = this.currentWar?.main.GVGGuild.get(GuildId)?.HomeId === CityId;
    return isHome && (isInhabitant(PlayerId) || clock.now() < this.times.brawl);
  };

  private step(war: War) {
    const { start, brawl, end } = this.times;
    while (this.simulatedUntil + STEP_MS <= Math.min(clock.now(), end)) {
      this.simulatedUntil += STEP_MS;
      war.step(this.simulatedUntil);
      // Treat a downtime like a truce when it is simulated afterwards: players couldn't move their teams, and
      // hundreds of fights at the same time would block the server.
      const wasDown = clock.now() - this.simulatedUntil > MAX_STEP_MS;
      this.robots.act(war, this.simulatedUntil, wasDown || this.simulatedUntil < brawl);
      if ((this.simulatedUntil - start) % War.incomeIntervalMs === 0) war.payIncome(this.simulatedUntil);
    }
    // Also process what was due since the last full step, because players may act at any time.
    war.step(Math.min(clock.now(), end));
  }

  private end(war: War) {
    const results = createResults(war.main);
    const encodedResults = encodeSnapshot(results.MsgWriteAll());
    Object.assign(this.editState(), { results: encodedResults, map: undefined });
    this.currentWar = undefined;
    sendPrizes(this.players, results);
    this.onEnd(war, encodedResults);
  }
}

const warRooms = new WeakMap<Players, WarRoom>();

export function getWarRoom(players: Players): WarRoom {
  const warRoom = warRooms.get(players) ?? new WarRoom(players);
  warRooms.set(players, warRoom);
  return warRoom;
}
