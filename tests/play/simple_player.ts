import { EventEmitter } from "node:events";
import { join } from "node:path";
import { afterAll } from "vitest";
import { fakeClock } from "#engine/clock";
import { ClientBase, type FightingPlayer } from "#scripts/battle/client/client_base";
import { GameClient } from "#scripts/battle/client/game_client";
import { HeadlessHost } from "#scripts/debug/headless_host";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import type { GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { dungeonLocks } from "#scripts/game_data/rules/dungeon_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { Accounts } from "#server/accounts";
import { adsLeft } from "#server/game/ads";
import { countOf } from "#server/game/bag";
import { TICKET_ADS } from "#server/game/dungeon_tickets";
import { ticketOf } from "#server/game/dungeons";
import { GameService } from "#server/game/game_service";
import type { Player } from "#server/game/player";
import { Players } from "#server/game/players";
import { isUnlocked } from "#server/game/unlocks";
import { loadTablesFromFolder } from "#server/load_tables";
import { temporaryFolder } from "../support/temporary_folder";
import { KeenPlayer } from "./keen_player";

const CLIENT = 1;
const USER = 1001;
/** Milliseconds. */
const FRAME = 50;
const HALF_AN_HOUR = 1_800_000;
const DAY = 86_400_000;
/** Milliseconds: longer than any fight in a dungeon. */
const PATIENCE = 400_000;
const LONGEST_RACE = 1_200_000;

const [GEM, COIN, CRYSTAL, HERO_TICKET] = [11011001, 11011002, 11012001, 11014001];
const PROPERTIES = ["AttackProp", "HpProp", "RecoverProp", "AttackSpeedProp", "CritProp", "CritDmgProp"];
/** Summons by pool: their ticket, and the quest that opens them. */
const SUMMONS = { 1: [11024102, 51010011], 2: [11024103, 51010023], 3: [11024101, 51010032] } as const;
const POOLS = [1, 2, 3] as const;
/** Ads for blessings, summons and the idle box. */
const ADS = [151, 152, 153, 15, 16, 17, 11];

const time = fakeClock();
afterAll(time.restore);

const send = (name: MessageName, ...values: unknown[]) =>
  GameClient.sendData(CLIENT, ClientProtocols[name].protoId, values);

const best = (goods: GameObjectMap<GameGoods>, among?: readonly number[]) =>
  goods
    .keys()
    .map(Number)
    .filter((id) => !among || among.includes(id))
    .sort((a, b) => b - a);

/** Takes whatever is free, spends all he has on what is cheapest, and fights on. */
class SimplePlayer {
  private drawn = 0;

  constructor(readonly record: FightingPlayer) {}

  /** Of a hundred in each difficulty. */
  get level() {
    const [difficulty, chapter, level] = [100_000, 1000, 10].map(
      (size) => Math.floor(this.record.MaxProgress / size) % 100,
    );
    return 100 * (difficulty - 1) + 10 * (chapter - 1) + level;
  }

  spend() {
    this.collect();
    this.summon();
    this.callHeroes();
    if (this.has(CRYSTAL)) send("GloopUpgrade", this.record.GloopManager.keys()[0], this.has(CRYSTAL));
    this.strengthen();
    if (this.record.CurProgressLoop) GameClient.doConsoleCommand(["boss_fight"]);
  }

  private has(item: number) {
    return this.record.BagManager.get(item)?.Count ?? 0;
  }

  private collect() {
    if (this.record.MailMgr.Mails.values().some((mail) => !mail.IsSee)) send("Get_Mail_Rewards", 0);
    const { TaskConfigData } = ConfigLoad;
    const done = this.record.GameSimpleTaskManager.values().filter(
      ({ ID, count, getReward }) => !getReward && count >= (TaskConfigData.getField(ID, "count") ?? 0),
    );
    if (done.length > 0) send("TasksGetReward", done.map(({ ID }) => ID).join());
  }

  private summon() {
    const quests = this.record.GameSimpleTaskManager.keys().map(Number);
    const main = quests.find((id) => ConfigLoad.TaskConfigData.isTaskType(id, AppConst.TaskType.Main)) ?? 0;
    for (const pool of POOLS) {
      const [ticket, quest] = SUMMONS[pool];
      const draws = main > quest ? Math.floor(this.has(ticket) / 10 + this.has(GEM) / 500) : 0;
      for (let i = 0; i < draws; i++) send("Draw_Card", pool, "min_draw");
    }
    const drawn = this.record.DrawManager.values().reduce((sum, card) => sum + card.drawCardCount, 0);
    if (drawn > this.drawn) this.wear();
    this.drawn = drawn;
  }

  private callHeroes() {
    if (this.has(HERO_TICKET) >= 10) send("RoleDraw", 10);
  }

  private wear() {
    const { EquipManager, SkillManager, PartnerManager } = this.record;
    const { ItemConfigData } = ConfigLoad;
    for (const [i, pieces] of [ItemConfigData.getAllWeapon(), ItemConfigData.getAllArmor()].entries()) {
      const [piece] = best(EquipManager.Equips, pieces);
      if (!piece) continue;
      send("EquipUpgrade", 0, i + 1);
      send("EquipWear", piece, i + 1);
    }
    send("SkillUpgrade", 0);
    send("SkillWearMulti", best(SkillManager.Skills));
    send("PartnerUpgrade", 0);
    send("PartnerWearMulti", best(PartnerManager.Partners));
  }

  private strengthen() {
    const { MainPlayerData } = ConfigLoad;
    let coins: number;
    do {
      coins = this.has(COIN);
      const offers = PROPERTIES.map((name) => {
        const level = playerProp(this.record, name)?.Level ?? 0;
        return { name, price: MainPlayerData.getPropExpend(name, level) };
      });
      const [{ name, price }] = offers.sort((a, b) => a.price - b.price);
      if (price <= coins) send("PropUpgrade", USER, name, 5, 0);
    } while (this.has(COIN) < coins);
  }
}

/** How the services call a lost stage. */
const LOST = 1;
/** Of half an hour, after which he looks into the dungeons again. */
const PERIODS = 6;

/** What a day has brought in a dungeon. */
export interface DungeonDay {
  /** The highest level that was won, if any. */
  level: number;
  /** Seconds that each new level took. */
  fights: number[];
}

/** A newcomer who sits at the services' other end, and the time in which he plays. */
export class PlayedDays {
  readonly player: SimplePlayer;
  readonly record: GamePlayer;
  private readonly service: GameService;
  private readonly notes: Player["notes"];
  private readonly keen: KeenPlayer;
  private now = 0;

  constructor() {
    const folder = temporaryFolder();
    const accounts = new Accounts(join(folder, "accounts.json"));
    const players = new Players(join(folder, "players.msgpack"));
    this.service = new GameService(accounts, players);
    const server = Object.assign(new EventEmitter(), {
      send: (bytes: Uint8Array) => GameClient.handleMessage(CLIENT, bytes),
    });
    this.service.connect(server as never);
    ClientBase._auto_bot = true;
    HeadlessHost.boot(loadTablesFromFolder());
    const { authorCode } = accounts.login(USER, "secret") as { authorCode: string };
    const socket = { send: (bytes: Uint8Array) => void server.emit("message", Buffer.from(bytes), true) };
    HeadlessHost.addClient(CLIENT, socket, USER, authorCode);
    let mirror: FightingPlayer | undefined;
    ClientBase.doAIHandle = (record) => {
      mirror = record;
    };
    GameClient.doConsoleCommand(["login"]);
    this.player = new SimplePlayer(mirror as FightingPlayer);
    const player = players.get(USER) as Player;
    this.record = player.record;
    this.notes = player.notes;
    this.keen = new KeenPlayer(player, time.advance, () => this.player.level);
  }

  /** Half an hour on the main line, with a look into these dungeons now and then; afterwards whatever else there is. */
  play(dungeons: readonly number[]) {
    const days = dungeons.map((): DungeonDay => ({ level: 0, fights: [] }));
    for (let period = 0; period < PERIODS; period++) {
      for (const [place, id] of dungeons.entries()) this.climb(id, days[place]);
      this.playMainLine(HALF_AN_HOUR / PERIODS);
    }
    this.keen.playOn();
    this.service.deliver();
    return days;
  }

  /** Levels of dungeons that nobody fights here. */
  reached(dungeons: readonly number[]) {
    const { Records } = this.record.DungeonMgr;
    return dungeons.map((id) =>
      isUnlocked(this.record, dungeonLocks[id] ?? "") ? (Records.get(id) ?? 0) : 0,
    );
  }

  /** How far his gloops have run today, if there is a race. */
  race() {
    const { record, notes } = this;
    const runners = record.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.values().filter(Boolean) ?? [];
    const line = runners.slice(0, 3);
    send("EnterChampionMatch", line);
    const race = notes.runs?.race;
    if (!race?.stage) return 0;
    GameClient.doConsoleCommand(["champion_fight", CLIENT, line.join()]);
    for (let passed = 0, { stage } = race; passed < LONGEST_RACE && race.stage; passed += FRAME) {
      this.pass();
      if (race.stage && race.stage !== stage)
        GameClient.doConsoleCommand(["champion_next_fight", race.stage]);
      ({ stage } = race);
    }
    race.stage = 0;
    return record.ChampionMgr.Score;
  }

  sleep() {
    time.advance(DAY - HALF_AN_HOUR);
    this.service.lookRound();
    send("Get_Hook_Reward");
  }

  close() {
    this.service.close();
  }

  private playMainLine(duration: number) {
    GameClient.doConsoleCommand(["main_fight_multiple_roles"]);
    for (let passed = 0; passed < duration; passed += 10_000) {
      for (let frame = 0; frame < 10_000; frame += FRAME) this.pass();
      if (passed % 60_000 === 0) for (const placement of ADS) send("ADSGetReward", placement, 0);
      this.player.spend();
    }
  }

  /** From level to level, until one is too hard or the tickets are gone. */
  private climb(id: number, day: DungeonDay) {
    const { record } = this;
    if (!isUnlocked(record, dungeonLocks[id] ?? "")) return;
    for (const { itemId, placement } of TICKET_ADS)
      if (itemId === ticketOf(id)) while (adsLeft(record, placement) > 0) send("ADSGetReward", placement, 0);
    while (countOf(record, ticketOf(id)) > 0) {
      const level = record.DungeonMgr.Records.get(id) ?? 1;
      const seconds = this.fight(id, level);
      if (!seconds) return;
      day.level = level;
      day.fights.push(seconds);
    }
  }

  /** The seconds that a victory has taken, or nothing. */
  private fight(id: number, level: number) {
    const { notes } = this;
    GameClient.doConsoleCommand(["switch_fight", id, level]);
    for (let passed = 0; passed < PATIENCE; passed += FRAME) {
      const before = notes.dungeonRun;
      this.pass();
      const run = notes.dungeonRun;
      if (!run || run === before) continue;
      if (run.end === LOST) return undefined;
      if (run.stage) GameClient.doConsoleCommand(["dungeon_next_fight", id, run.stage]);
      else {
        send("DungeonFinish", id, level);
        return passed / 1000;
      }
    }
    return undefined;
  }

  private pass() {
    this.now += FRAME;
    time.advance(FRAME);
    GameClient.updateScript(this.now, FRAME);
  }
}
