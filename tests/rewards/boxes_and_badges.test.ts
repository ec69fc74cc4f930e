import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { ActivityPreviewCell } from "#scripts/calendar/activity_preview_cell";
import { ActivityPreviewData } from "#scripts/calendar/activity_preview_data";
import type { ActivityPreviewWindow } from "#scripts/calendar/activity_preview_window";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { gamedata_first_multi_recharge as Tiers } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { mustPopupWait } from "#scripts/global/windows/popup_queue";
import DrawCard from "#scripts/gloop_draws/gamedata_draw_role_privilege_card";
import { WeekBattlePass } from "#scripts/offers/week_battle_pass/week_battle_pass_manager";
import type { MessageName } from "#scripts/protocol/client_protocols";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { countItem, getOrCreateStack, give } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { openSummons, sendRequest } from "../server/game/new_player";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

const LATE_STAGE = 220500000;
/** A box with a choice of costumes. */
const CHOICE_BOX_ID = 12000120;

let game: OpenGame;
let services: RealServices;
let player: Player;

beforeAll(async () => {
  game = await openGame();
  ({ services, player } = await playUnlockedGame(game));
}, 60_000);

beforeEach(async () => {
  // Take the boxes that other tests have left, because they would be offered first.
  for (const { id } of unopenedBoxes.getAll()) getOrCreateStack(player.record, id).Count = 0;
  services.service.deliver();
  await resetGame(game);
});

const badges = RedDotSystem.getInstance();

/** Badges that suggest an upgrade, a fight or a visit, and promise no reward. */
const REMINDER_BADGES: readonly string[] = [
  RedDotKey.Personal,
  RedDotKey.Research,
  RedDotKey.BannerList2,
  RedDotKey.TerritoryBBQ,
  RedDotKey.LinkageEaster,
];

/** Returns the keys of all lit badges that have no children, except for `REMINDER_BADGES`. */
function getLitRewardBadges(key = "RedDotRoot"): string[] {
  const node = badges.getRedDotNode(key);
  if (!node?.redState || REMINDER_BADGES.includes(key)) return [];
  return node.children.length > 0 ? node.children.flatMap(({ name }) => getLitRewardBadges(name)) : [key];
}

const createRequests = (
  ids: readonly (number | string)[],
  name: MessageName,
  fields: (id: number) => object,
) => ids.map((id): [MessageName, object] => [name, fields(Number(id))]);

/** Returns all claims that a new player can make. The server refuses those that aren't due. */
function getClaims(): [MessageName, object][] {
  const { AccumulateChargeConfigData, BattlePassRewardConfigData, ExchangeItemsConfigData } = ConfigLoad;
  const getIds = (table: { getAll(): object }) => Object.keys(table.getAll());
  const tasks = player.record.GameSimpleTaskManager.keys();
  const getCount = (id: number) => ExchangeItemsConfigData.getField(id, "num");
  return [
    ["Get_Mail_Rewards", { MailId: 0 }],
    ["NewVipGetExp", {}],
    ["NewVipGetDailyReward", { Selects: [], SelectType: 2 }],
    ["RoleDraw", { DrawCount: 1 }],
    ["LegendBlopDrawChoose", { ItemId: 11061039 }],
    ["LegendBlopDraw", { DrawCount: 1 }],
    ["BirthdayPartyFreeTake", {}],
    ...createRequests(
      Array.from({ length: 20 }, (_, level) => level),
      "BirthdayPartyLevelTake",
      () => ({ type: 1, Selects: [0] }),
    ),
    ...createRequests(tasks, "TaskGetReward", (TaskId) => ({ TaskId })),
    ...createRequests(getIds(ExchangeItemsConfigData), "ExchangeItem", (ExchangeId) => ({
      ExchangeId,
      ExchangeCount: getCount(ExchangeId),
    })),
    ...createRequests(getIds(BattlePassRewardConfigData), "Get_Battle_pass_Rewards", (ID) => ({
      ID,
      Type: 1,
      ItemId: 0,
    })),
    ...createRequests(getIds(AccumulateChargeConfigData), "TakeAccumulate", (Id) => ({ Id })),
    ...createRequests(getIds(ConfigLoad.GuideBookConfigData), "TakeGuide", (Id) => ({ Id })),
    ...createRequests(
      ActivityPreviewData.getSoredActivitys().map(({ id }) => id),
      "ActPreviewGetReward",
      (ActPreviewId) => ({ ActPreviewId }),
    ),
    ...createRequests(
      WeekBattlePass.getList().map(({ ID }) => ID),
      "WeekBattlePassTakeFreeReward",
      (CfgId) => ({ CfgId }),
    ),
  ];
}

it("shows every item of a daily gift in the calendar", async () => {
  const [{ row }] = ActivityPreviewData.getSoredActivitys();
  const { DailyReward } = row;
  Object.assign(row, { DailyReward: `${GEM_ID}:50,11014001:1` });
  const window = await game.openWindow<ActivityPreviewWindow>("activity_preview_window");
  await game.waitUntil(() => window.list.itemInitCompleted);
  const [cell] = window.node.getComponentsInChildren(ActivityPreviewCell);
  await game.play(0.5);
  expect(cell.giftCells.map(({ node }) => node.active)).toEqual([true, true, false, false]);
  window.close();
  Object.assign(row, { DailyReward });
});

describe("boxes with a choice", { shuffle: false }, () => {
  it("lets the player open every box in their bag", async () => {
    const { record } = player;
    const boxes = Object.values(ConfigLoad.BoxConfigData.getAll());
    give(
      record,
      boxes.map(({ ID }) => ({ itemId: ID, count: 1 })),
    );
    services.service.deliver();
    await game.play(0.5);
    const getOwnedBoxIds = () => boxes.filter(({ ID }) => countItem(record, ID) > 0).map(({ ID }) => ID);
    expect(getOwnedBoxIds().length).toBeGreaterThan(5);
    expect(unopenedBoxes.getAll().map(({ id }) => id)).toEqual(getOwnedBoxIds());

    // The first box is offered when the player has seen the rewards. If it is postponed, the next one follows.
    const [first, second] = getOwnedBoxIds();
    const findChoiceWindow = () =>
      game.findWindow<BaseWindow & { showParam: { boxCfg: { ID: number } } }>("select_reward_window");
    (
      await game.openWindow<BaseWindow>("reward_show_window", { rewards: [{ item: first, count: 1 }] })
    ).close();
    const postponedWindow = await findChoiceWindow();
    expect(postponedWindow.showParam.boxCfg.ID).toBe(first);
    await game.tapAndWait(postponedWindow.node.find("windowNode.cancel_btn"));
    expect(postponedWindow.isShow, "a second tap does not close the window").toBe(true);
    const tips = vi.spyOn(GF, "showTip");
    game.tap(postponedWindow.node.find("windowNode.cancel_btn") as Node);
    await game.waitUntil(() => !postponedWindow.isShow);
    expect(tips, "the player learns that the box isn't lost").toHaveBeenCalledWith("i18n_12455");
    // A lost connection is no reason to offer the postponed box again.
    services.disconnect();
    await game.play(4);
    services.reconnect();
    await game.play(1);
    (await game.openWindow<BaseWindow>("reward_show_window", { rewards: [] })).close();
    const choiceWindow = await findChoiceWindow();
    expect(choiceWindow.showParam.boxCfg.ID).toBe(second);
    await game.play(0.5);
    await services.delayResponses(async () => {
      game.tap(choiceWindow.node.find("windowNode.sure_btn") as Node);
      await game.play(1);
      expect(mustPopupWait("greeting"), "popups wait for the rewards").toBe(true);
    });
    await game.waitUntil(() => countItem(record, second) === 0);
    (await game.findWindow<BaseWindow>("reward_show_window")).close();
    (await findChoiceWindow()).close();
    await game.play(0.5);
    closeAllWindows();
    Notifier.trigger(FrameEvent.TIME_ZERO);
    (await game.openWindow<BaseWindow>("reward_show_window", { rewards: [] })).close();
    const nextDay = await findChoiceWindow();
    expect(nextDay.showParam.boxCfg.ID).toBe(first);
    nextDay.close();

    // Of many boxes, the player can open any number in one go.
    const [manyBoxesId] = getOwnedBoxIds();
    for (const { id } of unopenedBoxes.getAll())
      getOrCreateStack(record, id).Count = id === manyBoxesId ? 20 : 0;
    services.service.deliver();
    await game.play(0.2);
    (await game.openWindow<BaseWindow>("treasury_show_reward_window", { rewards: [] })).close();
    const { node: boxesWindow } = await game.findWindow("open_boxes_window");
    await game.play(0.5);
    game.tap(boxesWindow.find("windowNode.less") as Node);
    await game.play(0.5);
    game.tap(boxesWindow.find("windowNode.sure_btn") as Node);
    await game.play(0.5);
    expect(countItem(record, manyBoxesId), "no box is opened without a choice").toBe(20);
    game.tap(boxesWindow.find("windowNode.ScrollView.view.content")?.children[0] as Node);
    game.tap(boxesWindow.find("windowNode.sure_btn") as Node);
    // Boxes that are being opened aren't offered again in the meantime.
    unopenedBoxes.offerNextBox();
    await game.waitUntil(() => countItem(record, manyBoxesId) === 1);
    expect(ViewFactory.findView("open_boxes_window").filter(({ active }) => active)).toEqual([]);
    (await game.findWindow<BaseWindow>("reward_show_window")).close();
    await findChoiceWindow();
    closeAllWindows();

    for (const id of getOwnedBoxIds())
      for (const itemId of GameDataGoods.getOptionBoxRewards(id)) {
        getOrCreateStack(record, id).Count = 1;
        const { Code: code } = sendRequest(player, "OpenItemBox", { boxId: id, count: 1, itemId });
        expect(code, `item ${itemId} of box ${id}`).toBe(Code.Ok);
      }
    expect(getOwnedBoxIds()).toEqual([]);
  });

  it("asks again after the reconnection if the choice was lost with the connection", async () => {
    getOrCreateStack(player.record, CHOICE_BOX_ID).Count = 1;
    services.service.deliver();
    await game.play(0.2);
    (await game.openWindow<BaseWindow>("reward_show_window", { rewards: [] })).close();
    const choose = async () => {
      const { node } = await game.findWindow("select_reward_window");
      await game.play(0.5);
      game.tap(node.find("windowNode.sure_btn") as Node);
      await game.waitUntil(() => !node.activeInHierarchy);
    };
    const sending = vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
    await choose();
    services.disconnect();
    sending.mockRestore();
    await game.play(2);
    services.reconnect();
    await choose();
    (await game.findWindow<BaseWindow>("reward_show_window")).close();
    expect(countItem(player.record, CHOICE_BOX_ID)).toBe(0);
  });

  it("preselects the first item of a box, and gives gems for items that the player already owns", async () => {
    const { record } = player;
    const costumes = GameDataGoods.getOptionBoxRewards(CHOICE_BOX_ID);
    const open = async (boxes: number, ...ids: number[]) => {
      for (const id of costumes) record.BagManager.remove(id);
      for (const id of ids) getOrCreateStack(record, id).Count = 1;
      getOrCreateStack(record, CHOICE_BOX_ID).Count = boxes;
      services.service.deliver();
      await game.play(0.2);
      (await game.openWindow<BaseWindow>("reward_show_window", { rewards: [] })).close();
      const { node } = await game.findWindow("select_reward_window");
      await game.play(0.5);
      const cells = node.find("windowNode.ScrollView.view.content")?.children ?? [];
      const getLitCells = (name: string) =>
        cells.flatMap((cell, index) => (cell.find(name)?.active ? index : []));
      return { getLitCells, confirm: () => game.tap(node.find("windowNode.sure_btn") as Node) };
    };
    const oneOwned = await open(1, costumes[0]);
    expect(oneOwned.getLitCells("owned")).toEqual([0]);
    expect(oneOwned.getLitCells("chosen")).toEqual([0]);
    closeAllWindows();

    const allOwned = await open(2, ...costumes);
    expect(allOwned.getLitCells("owned").length).toEqual(costumes.length);
    expect(allOwned.getLitCells("chosen")).toEqual([0]);
    allOwned.confirm();
    const window = await game.findWindow<BaseWindow>("reward_show_window");
    expect(window.showParam).toMatchObject({ rewards: [{ item: GEM_ID, count: 3000 }] });
    closeAllWindows();
    record.BagManager.remove(CHOICE_BOX_ID);
  });
});

it("shows no badge for a reward when everything is claimed", async () => {
  openSummons(player);
  player.record.MaxProgress = LATE_STAGE;
  services.service.deliver();
  SystemInfo.unLockAll = false;
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  await game.play(1);
  expect(getLitRewardBadges().length).toBeGreaterThan(5);

  // A claim may enable further claims.
  for (let round = 0; round < 3; round++) {
    for (const [name, fields] of getClaims()) sendRequest(player, name, fields);
    services.service.deliver();
    await game.play(1);
  }
  // New offers have a badge until the first visit.
  DrawCard.markSeen();
  for (const id of Tiers.getMultiFirRechargeProducts()) Tiers.markVisited(id);
  await game.play(1);
  expect(getLitRewardBadges(), "badges still lit after all claims").toEqual([]);
}, 120_000);
