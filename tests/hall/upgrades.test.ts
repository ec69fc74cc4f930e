import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { getPlayerProp } from "#scripts/entity/player_props";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { COIN_ID } from "#server/game/items";
import { Code } from "#server/game/request_error";
import { sockets } from "../client_core/scripted_connections";
import { getTextAt } from "../support/screen_contents";
import { type OpenHall, openHall, recordEvents } from "./open_hall";

const UPGRADES_PATH = "main.hall_main_view.bottom.upgrade";
const LIST = `${UPGRADES_PATH}.view.content`;
const KILL_QUEST_ID = 51010001;
const [ATTACK, HEALTH, , , CRIT, , DOUBLE] = Array(8).keys();

let hall: OpenHall;
const getRow = (at: number) => hall.find(LIST).children[at];
const getRowTexts = (at: number) =>
  ["lv", "allNode.all", "btn.layout.expend"].map((path) => getTextAt(getRow(at), path));
const countCoins = () => GameDataPlayer.getCoinShowItemCount();

async function open(coinCount: number) {
  hall = await openHall({ coins: coinCount });
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
}

/** Holds a button for this many seconds. Returns the requests that were sent on release. */
async function holdButton(at: number, seconds: number) {
  const { x, y, width, height } = (getRow(at).find("btn") as Node).worldBox;
  touches.start(1, x + width / 2, y + height / 2);
  await hall.play(seconds);
  expect(hall.takeRequests("PropUpgrade")).toEqual([]);
  touches.end(1, x + width / 2, y + height / 2);
  return hall.takeRequests("PropUpgrade");
}

/** Sets a level on the server. `coinsLeft` is the number of remaining coins, which arrives before the response. */
async function setLevel(name: string, level: number, coinsLeft?: number) {
  const prop = getPlayerProp(hall.record, name);
  if (coinsLeft !== undefined) Object.assign(hall.record.BagManager.get(COIN_ID) ?? {}, { Count: coinsLeft });
  Object.assign(prop as object, { Level: level, Value: ConfigLoad.MainPlayerData.getPropValue(name, level) });
  await hall.sync();
}

beforeEach(() => void vi.spyOn(GF, "showTip").mockReturnValue());
const getTips = () => vi.mocked(GF.showTip).mock.calls.flat();

it("buys one level per tap, immediately on the screen and then on the server", async () => {
  await open(100);
  const effects = recordEvents(GameEventType.FIGHT_UI_EVENT);
  expect(getRowTexts(ATTACK)).toEqual(["Lv.1", "10", "3"]);
  expect(getRowTexts(CRIT)).toEqual(["Lv.1", "0%", "10"]);
  GameDataPlayer.addCoinCount = 7;
  const sent = await holdButton(ATTACK, 0.1);
  expect(sent).toMatchObject([{ PropName: "AttackProp", Count: 1, CoinTotal: 7 }]);
  expect(getRowTexts(ATTACK)).toEqual(["Lv.2", "14", "8"]);
  expect(countCoins()).toBe(104);
  expect(effects).toEqual([[{ evt: "upgrade" }]]);
  await hall.server.respond("PropUpgrade", { Code: 0 });
  await setLevel("AttackProp", 2);
  expect(getRowTexts(ATTACK)).toEqual(["Lv.2", "14", "8"]);
});

it("collects quick taps until the last response has arrived, and then requests them together", async () => {
  await open(1000);
  expect(await holdButton(ATTACK, 0.1)).toMatchObject([{ Count: 1 }]);
  for (let tap = 0; tap < 2; tap++) expect(await holdButton(ATTACK, 0.1)).toEqual([]);
  const coinsLeft = countCoins();
  await setLevel("AttackProp", 2, 1000 - GameDataPlayer.getPropCost("AttackProp", 1));
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.4");
  await hall.server.respond("PropUpgrade", { Code: 0 });
  expect([hall.takeRequests("PropUpgrade"), countCoins()]).toMatchObject([[{ Count: 2 }], coinsLeft]);

  // A tap on another row also waits for the response, and updates that arrive before that must not revert it.
  for (const row of [ATTACK, HEALTH]) expect(await holdButton(row, 0.1)).toEqual([]);
  await setLevel("AttackProp", 4);
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.5");
  expect(getRowTexts(HEALTH)[0]).toBe("Lv.2");
  await hall.server.respond("PropUpgrade", { Code: 0 });
  expect(hall.takeRequests("PropUpgrade")).toMatchObject([{ PropName: "AttackProp", Count: 1 }]);
  // Updates from the server must not refund the coins of a waiting purchase, even if a quest adds coins in
  // the meantime.
  const prices = [GameDataPlayer.getPropCost("AttackProp", 4), GameDataPlayer.getPropCost("HpProp", 1)];
  await setLevel("AttackProp", 4, 500);
  expect(countCoins()).toBe(500 - prices[0] - prices[1]);
  await hall.server.respond("PropUpgrade", { Code: 0 });
  expect(hall.takeRequests("PropUpgrade")).toMatchObject([{ PropName: "HpProp", Count: 1 }]);
  expect(countCoins()).toBe(500 - prices[1]);
  // The rows are notified of the purchase a frame later, when the next request has already been sent.
  await setLevel("AttackProp", 5);
  expect(getRowTexts(HEALTH)[0]).toBe("Lv.2");
});

it("buys faster and faster while it is held, and sends one request for everything", async () => {
  await open(1e9);
  // The second step follows after 0.4 s, the others ten times a second.
  expect(await holdButton(ATTACK, 0.85)).toMatchObject([{ Count: 6 }]);
  await hall.server.respond("PropUpgrade", { Code: 0 });
  const steps = [...Array(6).fill(1), ...Array(5).fill(2), 5, 5, 5, 10, 10, 50];
  expect(await holdButton(ATTACK, 0.25 + steps.length / 10)).toMatchObject([{ Count: 101 }]);
  expect(getTips()).toEqual([]);
});

it("stops when the coins run out, with a single message", async () => {
  await open(11);
  expect(await holdButton(ATTACK, 1)).toMatchObject([{ Count: 2 }]);
  expect(getTips()).toEqual(["i18n_729"]);
  expect(countCoins()).toBe(0);
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.3");
  expect(await holdButton(ATTACK, 0.1)).toEqual([]);
});

it("stops at the highest level, which is announced only when the server confirms it", async () => {
  await open(1e15);
  const maxLevelEvents = recordEvents(GameEventType.GAME_PROP_MAX_LEVEL);
  const highest = ConfigLoad.MainPlayerData.getPropMaxLevel("AttackProp");
  await setLevel("AttackProp", highest - 9);
  // The nine levels take six steps of one level, one step of two, and one for the last level.
  const { x, y, width, height } = (getRow(ATTACK).find("btn") as Node).worldBox;
  touches.start(1, x + width / 2, y + height / 2);
  await hall.play(1.2);
  expect(hall.takeRequests("PropUpgrade")).toMatchObject([{ PropName: "AttackProp", Count: 9 }]);
  touches.end(1, x + width / 2, y + height / 2);
  expect(getTips()).toEqual(["i18n_1010"]);
  expect(maxLevelEvents).toEqual([]);
  expect(getRow(ATTACK).find("btn_max")?.active).toBe(true);
  await hall.server.respond("PropUpgrade", { Code: 0 });
  await setLevel("AttackProp", highest);
  await setLevel("HpProp", 2);
  expect(maxLevelEvents).toEqual([[]]);
});

it("returns to the server's state if the request is refused or the connection is lost", async () => {
  await open(1000);
  await holdButton(ATTACK, 0.1);
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.2");
  await hall.server.respond("PropUpgrade", { Code: Code.IllegalParameter });
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.1");
  await holdButton(ATTACK, 0.1);
  sockets.at(-1)?.end();
  await hall.play(0.1);
  expect(getRowTexts(ATTACK)[0]).toBe("Lv.1");
});

it("reports what was bought if a page opens while the button is held", async () => {
  await open(1000);
  const { x, y, width, height } = (getRow(ATTACK).find("btn") as Node).worldBox;
  touches.start(1, x + width / 2, y + height / 2);
  hall.scene.mainView?.upgradeViewCom.setBlock(true);
  expect(hall.takeRequests("PropUpgrade")).toMatchObject([{ Count: 1 }]);
  await hall.play(1);
  touches.end(1, x + width / 2, y + height / 2);
  expect(await holdButton(ATTACK, 0.1)).toEqual([]);
});

it("names the property that has to be raised before a locked one", async () => {
  await open(1e9);
  const getLockState = () => [getRow(DOUBLE).find("lock")?.active, getTextAt(getRow(DOUBLE), "lock.lock")];
  expect(getLockState()).toEqual([true, "Unlock at Critical Hit Lv.1000"]);
  await setLevel("CritProp", 1000);
  expect(getLockState()[0]).toBe(false);
});

it("sells nothing while it is locked, and scrolls wherever the swipe begins", async () => {
  await open(1e9);
  hall.find(UPGRADES_PATH).getComponent<ScrollView>("ScrollView")?.scrollToBottom();
  expect(await holdButton(DOUBLE, 0.1)).toEqual([]);
  const { x, y, width, height } = getRow(DOUBLE).worldBox;
  const before = hall.find(LIST).y;
  touches.start(1, x + width / 2, y + height / 2);
  touches.move(1, x + width / 2, y + height / 2 - 60);
  await hall.play(0.1);
  expect(hall.find(LIST).y).toBeLessThan(before);
  touches.end(1, x + width / 2, y + height / 2 - 60);
});

it("keeps its scroll offset when one quest replaces another", async () => {
  hall = await openHall({ task: KILL_QUEST_ID });
  const list = hall.find(UPGRADES_PATH).getComponent<ScrollView>("ScrollView") as ScrollView;
  list.scrollToBottom();
  const { y } = list.getScrollOffset();
  const quests = hall.record.GameSimpleTaskManager;
  quests.remove(KILL_QUEST_ID);
  quests.add(KILL_QUEST_ID + 1, Object.assign(new GameEntity.GameSimpleTask(), { ID: KILL_QUEST_ID + 1 }));
  await hall.sync();
  await hall.play(0.1);
  expect(y).toBeGreaterThan(0);
  expect(list.getScrollOffset().y).toEqual(y);
});

it("tells the guide which way to swipe to a row that isn't visible", async () => {
  const getters = new Map<string, (target: object) => unknown>();
  const guide = {
    registerTargetHandler: (type: string, getter: (target: object) => unknown) => getters.set(type, getter),
  };
  const { getModule } = bus;
  vi.spyOn(bus, "getModule").mockImplementation(function (this: typeof bus, name, ...rest) {
    return String(name) === "GuideManager" ? (guide as never) : getModule.call(this, name, ...rest);
  });
  await open(0);
  const getGuideTarget = (prop: string) => getters.get("upgrade_prop")?.({ prop });
  expect(getGuideTarget("AttackProp")).toBe(getRow(ATTACK).find("btn"));
  expect(getGuideTarget("TripleShotsProp")).toBe(1);
  hall.find(LIST).y += 400;
  expect(getGuideTarget("AttackProp")).toBe(2);
});
