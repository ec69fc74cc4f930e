import { EventEmitter } from "node:events";
import { afterAll } from "vitest";
import { installFakeClock } from "#engine/clock";
import { ClientBase, type FightingPlayer } from "#scripts/battle/client/client_base";
import { GameClient } from "#scripts/battle/client/game_client";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { HeadlessHost } from "#scripts/debug/headless_host";
import type { GamePlayer } from "#scripts/entity/game_player";
import { unlockKeyByDungeonId } from "#scripts/game_data/rules/dungeon_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { Accounts } from "#server/accounts";
import { countItem } from "#server/game/bag";
import { TICKET_ADS } from "#server/game/fights/dungeon_tickets";
import { getTicketId } from "#server/game/fights/dungeons";
import { GameService } from "#server/game/game_service";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { countAdsLeft } from "#server/game/shop/ads";
import { isUnlocked } from "#server/game/unlocks";
import { loadTablesFromFolder } from "#server/load_tables";
import { Store } from "#server/store";
import { KeenPlayer } from "./keen_player";
import { CLIENT_ID, SimplePlayer, send, USER_ID } from "./simple_player";

const FRAME_MS = 50;
const HALF_HOUR_MS = 1_800_000;
/** Maximum wait for a fight in milliseconds, longer than any dungeon fight. */
const TIMEOUT_MS = 400_000;
const MAX_RACE_MS = 1_200_000;
/** Ad placements for blessings, summons and AFK rewards. */
const AD_PLACEMENTS = [151, 152, 153, 15, 16, 17, 11];
/** The server's value for a lost stage. */
const LOST_RESULT = 1;
/**
 * Number of parts of the half hour that the player spends on the main line each day. The player visits the
 * dungeons before each part.
 */
const PERIOD_COUNT = 6;

const time = installFakeClock();
afterAll(time.restore);

/** A day's results in a dungeon. */
interface DungeonDay {
  /** Highest level that was won, or 0. */
  level: number;
  /** Duration of the fight for each new level, in seconds. */
  fights: number[];
}

/** A new player who is connected to the server, with a clock of their own. */
export class PlayedDays {
  readonly player: SimplePlayer;
  readonly record: GamePlayer;
  private readonly service: GameService;
  private readonly serverState: Player["serverState"];
  private readonly keen: KeenPlayer;
  private now = 0;

  constructor() {
    const store = new Store();
    const accounts = new Accounts(store);
    const players = new Players(store);
    this.service = new GameService(accounts, players);
    const server = Object.assign(new EventEmitter(), {
      send: (bytes: Uint8Array) => GameClient.handleMessage(CLIENT_ID, bytes),
    });
    this.service.connect(server as never);
    ClientBase._auto_bot = true;
    HeadlessHost.boot(loadTablesFromFolder());
    const { authorCode } = accounts.login(USER_ID, "secret") as { authorCode: string };
    const socket = { send: (bytes: Uint8Array) => void server.emit("message", Buffer.from(bytes), true) };
    HeadlessHost.addClient(CLIENT_ID, socket, USER_ID, authorCode);
    let mirror: FightingPlayer | undefined;
    ClientBase.doAIHandle = (record) => {
      mirror = record;
    };
    GameClient.doConsoleCommand(["login"]);
    this.player = new SimplePlayer(mirror as FightingPlayer);
    const player = players.get(USER_ID) as Player;
    this.record = player.record;
    this.serverState = player.serverState;
    this.keen = new KeenPlayer(player, time.advance, () => this.player.level);
  }

  /** Plays half an hour on the main line, with regular visits to these dungeons, and then everything else. */
  play(dungeons: readonly number[]) {
    const days = dungeons.map((): DungeonDay => ({ level: 0, fights: [] }));
    for (let period = 0; period < PERIOD_COUNT; period++) {
      for (const [index, id] of dungeons.entries()) this.fightDungeon(id, days[index]);
      this.playMainLine(HALF_HOUR_MS / PERIOD_COUNT);
    }
    this.keen.useRemainingAttempts();
    this.service.deliver();
    return days;
  }

  /** Returns the reached levels of dungeons that aren't fought here. */
  getReachedLevels(dungeons: readonly number[]) {
    const { Records } = this.record.DungeonMgr;
    return dungeons.map((id) =>
      isUnlocked(this.record, unlockKeyByDungeonId[id] ?? "") ? (Records.get(id) ?? 0) : 0,
    );
  }

  /** Runs today's race. Returns the distance, or 0 if there is no race. */
  runRace() {
    const { record, serverState } = this;
    const runners = record.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.values().filter(Boolean) ?? [];
    const firstRunners = runners.slice(0, 3);
    send("EnterChampionMatch", firstRunners);
    const race = serverState.runs?.race;
    if (!race?.stage) return 0;
    GameClient.doConsoleCommand(["champion_fight", CLIENT_ID, firstRunners.join()]);
    for (let passedMs = 0, { stage } = race; passedMs < MAX_RACE_MS && race.stage; passedMs += FRAME_MS) {
      this.runFrame();
      if (race.stage && race.stage !== stage)
        GameClient.doConsoleCommand(["champion_next_fight", race.stage]);
      ({ stage } = race);
    }
    race.stage = 0;
    return record.ChampionMgr.Score;
  }

  skipToNextDay() {
    time.advance(TIME_ONE_DAY_MSEC - HALF_HOUR_MS);
    this.service.settleOnlinePlayers();
    send("Get_Hook_Reward");
  }

  close() {
    this.service.close();
  }

  private playMainLine(duration: number) {
    GameClient.doConsoleCommand(["main_fight_multiple_roles"]);
    for (let passedMs = 0; passedMs < duration; passedMs += 10_000) {
      for (let frame = 0; frame < 10_000; frame += FRAME_MS) this.runFrame();
      if (passedMs % 60_000 === 0) for (const placement of AD_PLACEMENTS) send("ADSGetReward", placement, 0);
      this.player.spend();
    }
  }

  /** Fights level by level, until one is too hard or the tickets are used up. */
  private fightDungeon(id: number, day: DungeonDay) {
    const { record } = this;
    if (!isUnlocked(record, unlockKeyByDungeonId[id] ?? "")) return;
    for (const { itemId, placement } of TICKET_ADS)
      if (itemId === getTicketId(id))
        while (countAdsLeft(record, placement) > 0) send("ADSGetReward", placement, 0);
    while (countItem(record, getTicketId(id)) > 0) {
      const level = record.DungeonMgr.Records.get(id) ?? 1;
      const seconds = this.fight(id, level);
      if (!seconds) return;
      day.level = level;
      day.fights.push(seconds);
    }
  }

  /** Returns the seconds until the victory, or undefined if there was none. */
  private fight(id: number, level: number) {
    const { serverState } = this;
    GameClient.doConsoleCommand(["switch_fight", id, level]);
    for (let passedMs = 0; passedMs < TIMEOUT_MS; passedMs += FRAME_MS) {
      const before = serverState.dungeonRun;
      this.runFrame();
      const run = serverState.dungeonRun;
      if (!run || run === before) continue;
      if (run.end === LOST_RESULT) return undefined;
      if (run.stage) GameClient.doConsoleCommand(["dungeon_next_fight", id, run.stage]);
      else {
        send("DungeonFinish", id, level);
        return passedMs / 1000;
      }
    }
    return undefined;
  }

  private runFrame() {
    this.now += FRAME_MS;
    time.advance(FRAME_MS);
    GameClient.updateScript(this.now, FRAME_MS);
  }
}
