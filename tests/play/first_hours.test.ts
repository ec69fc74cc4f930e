import { EventEmitter } from "node:events";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { ClientBase, type FightingPlayer } from "#scripts/battle/client/client_base";
import { GameClient } from "#scripts/battle/client/game_client";
import { HeadlessHost } from "#scripts/debug/headless_host";
import type { GameObjectMap } from "#scripts/entity/game_map";
import { playerProp } from "#scripts/entity/player_props";
import type { GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { BaseLog } from "#scripts/protocol/base_log";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { Accounts } from "#server/accounts";
import { seedChance } from "#server/game/chance";
import { GameService } from "#server/game/game_service";
import { Players } from "#server/game/players";
import { loadTablesFromFolder } from "#server/load_tables";
import { temporaryFolder } from "../support/temporary_folder";

const CLIENT = 1;
const USER = 1001;
/** Milliseconds. */
const FRAME = 50;
const DAY = 86_400_000;

const [GEM, COIN, CRYSTAL] = [11011001, 11011002, 11012001];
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

/** A newcomer who sits at the services' other end. */
function enter() {
  const folder = temporaryFolder();
  const accounts = new Accounts(join(folder, "accounts.json"));
  const service = new GameService(accounts, new Players(join(folder, "players.msgpack")));
  const server = Object.assign(new EventEmitter(), {
    send: (bytes: Uint8Array) => GameClient.handleMessage(CLIENT, bytes),
  });
  service.connect(server as never);
  ClientBase._auto_bot = true;
  HeadlessHost.boot(loadTablesFromFolder());
  const { authorCode } = accounts.login(USER, "secret") as { authorCode: string };
  const socket = { send: (bytes: Uint8Array) => void server.emit("message", Buffer.from(bytes), true) };
  HeadlessHost.addClient(CLIENT, socket, USER, authorCode);

  let player: SimplePlayer | undefined;
  ClientBase.doAIHandle = (record) => {
    player = new SimplePlayer(record);
  };
  GameClient.doConsoleCommand(["login"]);
  return { service, player: player as unknown as SimplePlayer };
}

it("a player who never pays comes as far as the stages expect of him", { timeout: 60_000 }, () => {
  BaseLog.enableLog(false);
  seedChance(7);
  const { service, player } = enter();
  GameClient.doConsoleCommand(["main_fight_multiple_roles"]);

  let now = 0;
  const playHalfAnHour = () => {
    for (let second = 0; second < 1800; second += 10) {
      for (let passed = 0; passed < 10_000; passed += FRAME) {
        now += FRAME;
        time.advance(FRAME);
        GameClient.updateScript(now, FRAME);
      }
      if (second % 60 === 0) for (const placement of ADS) send("ADSGetReward", placement, 0);
      player.spend();
    }
    return player.level;
  };
  const firstDay = playHalfAnHour();
  time.advance(DAY - 1_800_000);
  service.lookRound();
  send("Get_Hook_Reward");
  const secondDay = playHalfAnHour();

  expect(Math.abs(firstDay - 22)).toBeLessThan(5);
  expect(Math.abs(secondDay - 54)).toBeLessThan(8);
  service.close();
});
