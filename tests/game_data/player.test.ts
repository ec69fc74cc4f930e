import { beforeEach, describe, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GamePlayerProp } from "#scripts/entity/player_prop_records";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { addGloop } from "#server/game/bag";
import { COIN_ID, GEM_ID } from "#server/game/items";
import { settle } from "#server/game/settle";
import { socket } from "../protocol/scripted_socket";
import { createNewPlayer } from "../server/game/new_player";
import { logIn, reports, requestedWindows, runTimers, serverRecord, sync, tables } from "./signed_in";

const MOUNT_ID = tables.ItemConfigData?.find((row) => row.itemType === 19)?.ID;

const mirror = GameDataPlayer.getGamePlayer();
const takeRequests = () =>
  socket.takeRequests().map(({ info, fields }) => ({ name: info.className, ...fields }));
const getProp = (record: GamePlayer, name: string) => getPlayerProp(record, name) as GamePlayerProp;
const setValue = (name: string, value: number) => {
  getProp(serverRecord, name).Value = value;
};

function addStack(record: GamePlayer, itemId: number, count: number) {
  const item = Object.assign(new GameEntity.GameItem(), { ItemId: itemId, Count: count });
  record.BagManager.add(itemId, item);
}

function recordEvents(names: (keyof typeof GameEventType)[]) {
  const events: unknown[][] = [];
  const owner = {};
  for (const name of names) {
    Notifier.listen(GameEventType[name], (...args: unknown[]) => void events.push([name, ...args]), owner);
  }
  return () => {
    Notifier.ignoreScope(owner);
    return events;
  };
}

beforeEach(() => {
  Object.assign(GameDataPlayer, { addCoinCount: 0, useCoinCount: 0 });
});

describe("a login", () => {
  it("changes nothing when it is refused", () => {
    const events = recordEvents(["GAME_PLAYER_INIT"]);
    UserInfo.playerId = 5;
    socket.respond("Login", { Code: 7, GamePlayer: { 0: 9, 65: { 0: "Somebody" } } });
    expect(events()).toEqual([]);
    expect(mirror.PlayerUid).toBe(0);
    expect(UserInfo.playerId).toBe(5);
    expect(takeRequests()).toEqual([]);
  });

  it("identifies the player, then reports that the record has loaded, and sends the requests that were held", () => {
    UserInfo.playerId = 77;
    const check = [1, 220101012, 3, 0, 0, new Uint8Array()];
    ClientMessageHandle.sendTcp(ClientProtocols.FightDataCheck, check);
    takeRequests();

    serverRecord.PlayerUid = 77;
    serverRecord.ServerId = 3;
    Object.assign(serverRecord.StringPropMgr, { image_url: "face.png", gloop_image: "gloop.png" });
    let atInit: unknown;
    const onInit = () => {
      atInit = [UserInfo.roleId, mirror.ServerId, GameDataPlayer.getFP(), takeRequests()];
    };
    setValue("HpProp", 250);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, onInit, undefined, true);
    logIn();

    expect(atInit).toEqual([77, 3, 250, []]);
    expect(takeRequests().map(({ name }) => name)).toEqual(["FightDataCheck", "AfterLogin", "VipFlag"]);
    expect(UserInfo).toMatchObject({ serverId: 3, userName: "i18n_728", avatarUrl: "gloop.png" });
    expect(ServerTime.TimeZoneID).toBe(2);
  });

  it("removes what the server has dropped in the meantime, and keeps every object", () => {
    addStack(serverRecord, GEM_ID, 5);
    addStack(serverRecord, COIN_ID, 7);
    serverRecord.StringPropMgr.nick = "Moss";
    sync();
    const coins = mirror.BagManager.get(COIN_ID);
    Object.assign(mirror, { _cur_fight_id: 1, _fight_fields: { 1: { id: "field" } } });
    GameDataPlayer.addCoinCount = 4;

    const now = new GameEntity.GamePlayer();
    addStack(now, COIN_ID, 9);
    const events = recordEvents(["GAME_DATA_USER"]);
    logIn(now);
    GameDataPlayer.handleGameData();

    expect(mirror.MsgWriteAll()).toEqual(now.MsgWriteAll());
    expect(events()).toContainEqual(["GAME_DATA_USER", { itemId: 0, itemType: 0 }]);
    expect(mirror.BagManager.get(COIN_ID)).toBe(coins);
    expect(GameDataPlayer.getCurrFightField()).toEqual({ id: "field" });
    expect(GameDataPlayer.getCoinShowItemCount()).toBe(13);
  });
});

it("reports the changes of a delta to the screens, each of them once", () => {
  const events = recordEvents([
    "GAME_DATA_USER",
    "GAME_DATA_CYCLE",
    "GAME_DATA_PERSIST",
    "FLY_BOX_STATE",
    "BLESSING_BUFF_STATE",
    "UPDATE_MAX_PROGRESS",
    "UPDATE_USER_HEAD",
    "GAME_DATA_PROP",
    "GAME_DATA_DATA",
  ]);
  addStack(serverRecord, GEM_ID, 5);
  serverRecord.CycleManager.add("1_1000", Object.assign(new GameEntity.CycleItem(), { CurrValue: 2 }));
  serverRecord.PersistDataManager.add(3001, Object.assign(new GameEntity.PersistItem(), { CurrValue: 1 }));
  serverRecord.BlessMgr.CurrBless.add(1, new GameEntity.GameBlessItem());
  serverRecord.BlessMgr.CurrBless.get(1)?.MsgReadFromBuffer({ 0: 1, 1: 2, 2: 3 });
  serverRecord.MaxProgress = 220101012;
  serverRecord.StringPropMgr.nick = "Fern";
  // No screen shows the second property, so only the first one is reported.
  setValue("AttackProp", 12);
  setValue("PickGetProp", 12);
  sync();

  expect(events()).toEqual([
    ["GAME_DATA_PROP"],
    ["GAME_DATA_USER", { itemId: GEM_ID, itemType: 1 }],
    ["UPDATE_MAX_PROGRESS"],
    ["BLESSING_BUFF_STATE"],
    ["UPDATE_USER_HEAD"],
    ["GAME_DATA_CYCLE", { key: "1_1000", new_value: mirror.CycleManager.get("1_1000") }],
    ["GAME_DATA_PERSIST", { key: "3001", new_value: mirror.PersistDataManager.get(3001) }],
    ["GAME_DATA_DATA"],
  ]);
  expect(UserInfo.userName).toBe("Fern");
});

describe("fighting power", () => {
  it("counts every property, and each gloop of the main line-up", () => {
    const names =
      "Attack AttackSpeed Crit AntiCrit CritDmg DoubleShots TripleShots BossDmg PartnerAtkSpeed PartnerDmg " +
      "SkillDmg BaseAttack NormalDmg AdvancedBaseAttack BagSkillDmg PartnerNormalDmg GloopSkillCD " +
      "GloopSkillDmgIn GloopSkillDmgDe Miss HitRate Parry Accuracy LuckyCrit AntiLuckyCrit AbsorbHp " +
      "AntiAbsorbHp FinalIncreasedDmg FinalDecreasedDmg IncreasedDmgPVP DecreasedDmgPVP AntiStun AntiFly " +
      "AntiFrozen AntiBlinding AntiSilence AntiAllStateType StunDurantion FlyDuration FrozenDuration " +
      "BlindingDuration SilenceDuration AllStateTypeDuration SkillCD Hp";
    for (const [index, name] of names.split(" ").entries()) {
      setValue(`${name}Prop`, 1 + index / 100);
      sync();
      expect(GameDataPlayer.getFP(), name).toBe(getFightingPower(serverRecord));
    }
    expect(getFightingPower(serverRecord)).toBeCloseTo(10_882_122.4943, 3);

    const power = getFightingPower(serverRecord);
    const lineup = new GameEntity.LineupManager();
    serverRecord.LineupMgr.add(1, lineup);
    expect(getFightingPower(serverRecord)).toBe(power);
    for (const slot of [0, 1, 2]) lineup.GloopIds.add(slot, 19010001 + slot);
    expect(getFightingPower(serverRecord)).toBeCloseTo(3 * power, 3);

    setValue("SkillCDProp", 1);
    const unhurried = getFightingPower(serverRecord);
    setValue("SkillCDProp", 0);
    expect(getFightingPower(serverRecord)).toBe(unhurried);
  });

  it.each([
    [2000, 2900, "fp_change_window"],
    [2000, 3400, "fp_big_change_window"],
    [500, 900, "fp_change_window"],
    [2e9, 2.9e9, "fp_big_change_window"],
    [3000, 2000, "fp_change_window"],
    [10_000, 10_005, undefined],
    [100, 0, undefined],
    [0, 0, undefined],
  ])("that changes from %d to %d opens %s", (before, after, name) => {
    setValue("HpProp", before);
    logIn();
    GameDataPlayer.handleGameData();
    runTimers(1);
    requestedWindows.length = 0;
    setValue("HpProp", after);
    // An unrelated change, which doesn't affect the power.
    setValue("MoveSpeedProp", after + 1);
    sync();
    expect(requestedWindows).toEqual([]);
    runTimers(0.1);
    expect(requestedWindows).toEqual(name ? [[name, { newFP: after, changeFP: after - before }]] : []);
  });

  it("is announced at intervals", () => {
    const changeTo = (value: number) => {
      setValue("HpProp", value);
      sync();
    };
    changeTo(100);
    changeTo(200);
    runTimers(0.15);
    changeTo(300);
    runTimers(0.1);
    expect(requestedWindows.map(([, param]) => param)).toEqual([{ newFP: 100, changeFP: 100 }]);
    changeTo(400);
    runTimers(0.1);
    expect(requestedWindows[1][1]).toEqual({ newFP: 400, changeFP: 100 });
    expect(GameDataPlayer.getFP()).toBe(400);

    // After repeated draws from the reward window, only the total change is announced, unless it is 0.
    for (const powers of [
      [500, 650],
      [800, 650],
    ]) {
      holdPopups("result", Number.POSITIVE_INFINITY);
      for (const power of powers) {
        runTimers(0.3);
        changeTo(power);
      }
      runTimers(0.3);
      holdPopups("result", 0);
      for (let check = 0; check < 10; check++) runTimers(0.1);
    }
    expect(requestedWindows.slice(2).map(([, param]) => param)).toEqual([{ newFP: 650, changeFP: 250 }]);
  });
});

describe("a property", () => {
  it("has the same value in the client as on the server", () => {
    const player = createNewPlayer();
    const names = (tables.GoldConsumeConfigData ?? []).map(({ PropName }) => PropName);
    for (const [index, name] of names.entries()) getProp(player.record, name).Level = 10 * index + 1;
    addGloop(player.record, 19010002);
    settle(player);
    logIn(player.record);
    const values = names.map((name) => GameDataPlayer.calLocalPropValue(name, getProp(mirror, name).Level));
    expect(values).toEqual(names.map((name) => getProp(mirror, name).Value));
  });

  it.each([
    ["AttackProp", (base: number) => base * 1.5 * 1.1 + 7],
    ["RecoverProp", (base: number) => base * 2 * 1.2 + 7],
    ["CritProp", (base: number) => base + 0.5 + 0.1 + 7],
  ])("%s is raised by its bonuses", (name, raise) => {
    const setBonuses = (of: string, Delta: number, areas: Record<number, number>) => {
      getProp(serverRecord, of).Delta = Delta;
      getProp(serverRecord, of).MultiArea.MsgReadFromBuffer(areas);
    };
    setBonuses("AttackProp", 7, { 1: 0.5, 18: 0.1 });
    setBonuses("CritProp", 7, { 1: 0.5, 18: 0.1 });
    // Recovery has its own fixed bonus, but uses the percentage bonuses of health.
    setBonuses("RecoverProp", 7, { 1: 9 });
    setBonuses("HpProp", 1, { 1: 1, 18: 0.2 });
    sync();
    const base = ConfigLoad.MainPlayerData.getPropValue(name, 9);
    expect(GameDataPlayer.calLocalPropValue(name, 9)).toBeCloseTo(raise(base), 9);
  });

  it("of critical damage grows with its extension, and never shrinks", () => {
    const getCritDamage = (extension: number) => {
      setValue("CritExtProp", extension);
      sync();
      return GameDataPlayer.calLocalPropValue("CritDmgProp", 10);
    };
    const bare = getCritDamage(0);
    expect(getCritDamage(0.5)).toEqual(bare);
    expect(getCritDamage(1.5)).toEqual(1.5 * bare);
  });

  it("that doesn't exist has the value 0", () => {
    const error = vi.spyOn(console, "error").mockReturnValue();
    expect(GameDataPlayer.getGamePlayerPropValue("constructor")).toBe(0);
    expect(error.mock.calls[0].join(" ")).toContain("不存在此属性！ constructor");
    error.mockRestore();
  });

  it("rises immediately while the game starts, and later only when the server says so", () => {
    GameDataPlayer.setGamePlayerProp("AttackProp", 5);
    const { Level, Value } = mirror.AttackProp;
    expect(Level).toBe(5);
    expect(Value).toEqual(GameDataPlayer.calLocalPropValue("AttackProp", 5));
    UserInfo.gameEnter = true;
    GameDataPlayer.setGamePlayerProp("AttackProp", 6);
    expect(mirror.AttackProp.Level).toBe(5);
    UserInfo.gameEnter = undefined;
  });
});

describe("coins", () => {
  it("won and spent since the last update count, and are reported with an upgrade", () => {
    addStack(serverRecord, COIN_ID, 100);
    sync();
    GameDataPlayer.addCoinCount += 30;
    GameDataPlayer.useCoinCount -= 20;
    expect(GameDataPlayer.getCoinShowItemCount()).toBe(110);
    expect(GameDataPlayer.getItemCount(COIN_ID)).toBe(100);
    const price = GameDataPlayer.getPropCost("AttackProp", 3);
    expect(GameDataPlayer.getEnoughExpend("AttackProp", 3)).toBe(110 - price);

    GameDataPlayer.upgradeOneProp("AttackProp", 2);
    expect(takeRequests()).toMatchObject([
      { name: "PropUpgrade", PropName: "AttackProp", Count: 2, CoinTotal: 30 },
    ]);
    socket.respond("PropUpgrade", { Code: 0 });
    const { addCoinCount, useCoinCount } = GameDataPlayer;
    expect(GameDataPlayer.getItemCount(COIN_ID)).toBe(110);
    expect(addCoinCount).toBe(0);
    expect(useCoinCount).toBe(0);
  });

  it("won are kept, and none are spent, while an upgrade can't be sent", async () => {
    GameDataPlayer.addCoinCount = 30;
    GameDataPlayer.useCoinCount = -20;
    socket.disconnect();
    expect(await GameDataPlayer.upgradeOneProp("AttackProp", 2)).toMatchObject({ Code: expect.any(Number) });
    const { addCoinCount, useCoinCount } = GameDataPlayer;
    expect(addCoinCount).toBe(30);
    expect(useCoinCount).toBe(0);
    expect(takeRequests()).toEqual([]);
    socket.open();
  });

  it("won are added to the bag when the fight reports them", () => {
    const events = recordEvents(["GAME_DATA_USER"]);
    GameDataPlayer.addCoinCount = 30;
    // The item is new in the bag, but isn't announced.
    expect(mirror.robTheCoin?.()).toBe(30);
    expect(GameDataPlayer.getItemCount(COIN_ID)).toBe(30);
    expect(events()).toEqual([]);
    GameDataPlayer.addCoinCount = 5;
    const getLaterEvents = recordEvents(["GAME_DATA_USER"]);
    expect(mirror.robTheCoin?.()).toBe(5);
    expect(mirror.robTheCoin?.()).toBe(0);
    expect(GameDataPlayer.getItemCount(COIN_ID)).toBe(35);
    expect(getLaterEvents()).toEqual([["GAME_DATA_USER", { itemId: COIN_ID, itemType: expect.any(Number) }]]);
  });
});

it("counts the copies of a mount, which aren't in the bag", () => {
  const mount = MOUNT_ID as number;
  addStack(serverRecord, mount, 1);
  serverRecord.MountMgr.MountSkins.add(
    mount,
    Object.assign(new GameEntity.GameGoods(), { ID: mount, Count: 3 }),
  );
  sync();
  expect(GameDataPlayer.getItemCount(mount)).toBe(3);
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(0);
});

it.each([
  [[], 2, 0, 1, true],
  [[], 2, 0, 2, false],
  [[220102012], 2, 0, 1, false],
  [[220101012], 0, 0, 1.9, true],
  [undefined, 5, 0, 4, true],
  [[], 2, 1, 99, true],
])(
  "reports a new stage: allowed %j, limit %d, unknown age %d, %d days old: %s",
  (list, limit, ageless, days, isSent) => {
    Object.assign(SystemInfo, { gaMaxProgressList: list, gaLimitDay: limit });
    serverRecord.timeManger.CreateTime = ageless ? 0 : ServerTime.getServerTime() - days * 86400;
    serverRecord.MaxProgress = 220101012;
    sync();
    const createdDays = ageless ? 0 : Math.floor(days);
    expect(reports.mock.calls).toEqual(
      isSent ? [["c_scene_fight", { maxProgress: 220101012, createdDays }]] : [],
    );
  },
);

describe("the profile from a social network", () => {
  const profile = { nickName: "Ada", avatarUrl: "ada.png" };
  const tooLong = { ...profile, nickName: "Ada Lovelace" };
  const profileTexts = { nick: "Ada", image_url: "ada.png" };
  const avatar = { image_url: "ada.png" };
  const TIP_TEXT = "i18n_731";

  it.each([
    ["ON_SNS_USER_INFO", {}, profile, profileTexts],
    ["ON_SNS_USER_INFO", {}, tooLong, undefined],
    ["ON_SNS_USER_INFO", { nick: "Moss" }, profile, undefined],
    ["ON_UPLOAD_SNS_USER_INFO", {}, profile, profileTexts],
    ["ON_UPLOAD_SNS_USER_INFO", {}, tooLong, TIP_TEXT],
    ["ON_UPLOAD_SNS_USER_INFO", { image_url: "me.png" }, tooLong, TIP_TEXT],
    ["ON_UPLOAD_SNS_USER_INFO", { image_url: "me.png" }, profile, avatar],
    ["ON_UPLOAD_SNS_USER_INFO", { nick: "Moss" }, tooLong, avatar],
  ] as const)("%s for a player with %j results in %j", (event, known, info, result) => {
    const tip = vi.spyOn(GF, "showTip").mockReturnValue();
    Object.assign(serverRecord.StringPropMgr, known);
    sync();
    Notifier.trigger(GameEventType[event], info);
    const PropLists = takeRequests().map((request) => (request as { PropList?: object }).PropList);
    expect([...tip.mock.calls.flat(), ...PropLists]).toEqual(result ? [result] : []);
    tip.mockRestore();
  });
});
