import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { ChatMgr } from "#scripts/chat/gamedata_chat";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { FightEventType } from "#scripts/fight/fight_events";
import { DomainReportType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeAllWindows, openNamedWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { sendRequest } from "#scripts/protocol/send_request";
import { TerritoryManager } from "#scripts/territory/gamedata_territory";
import type { TerritoryReportsWindow } from "#scripts/territory/territory_battle_report_window";
import { TerritoryFight } from "#scripts/territory/territory_const";
import type { TerritoryFightResultWindow } from "#scripts/territory/territory_fight_result_window";
import type { TerritoryLiegeWindow } from "#scripts/territory/territory_liege_window";
import type { TerritoryNeighborWindow } from "#scripts/territory/territory_neighbor_window";
import { fightDuel } from "#server/game/fights/arranged_fights";
import { addMember } from "#server/game/guild/guild_members";
import { editGuild, getGuilds } from "#server/game/guild/guild_store";
import { getPlayerDirectory, type Person } from "#server/game/inhabitants/player_directory";
import { settle } from "#server/game/settle";
import { assignLiege, getLiegeId, getTotalTribute } from "#server/game/territory/territory_bonds";
import { addReport } from "#server/game/territory/territory_news";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const ALL_UNLOCKED_STAGE_ID = 220301011;

let game: OpenGame;
let play: Awaited<ReturnType<typeof playUnlockedGame>>;
/** Inhabitants who have had no contact with players. */
let strangers: Person[];
const getOwnPerson = () => getPlayerDirectory(play.player.players).find(play.player.id) as Person;
const setLiege = (vassal: Person, liege: { id: number } | undefined) =>
  assignLiege(play.player.players, vassal, liege?.id ?? 0);

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { record, players } = play.player;
  record.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  record.UgcManager.serverOpenTime -= 30 * TIME_ONE_DAY_MSEC;
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 3000;
  settle(play.player);
  strangers = getPlayerDirectory(players).selectInhabitantsNear(100, 8, 1);
  // Wait until the offers for this stage have opened. `resetGame` closes them before each test.
  await game.play(3);
}, 60_000);

/** Begins each test without lieges and vassals. */
beforeEach(async () => {
  for (const person of [getOwnPerson(), ...strangers]) setLiege(person, undefined);
  // Forget the last fight. Otherwise, its result would appear when its replay ends.
  TerritoryManager.fight = undefined;
  await resetGame(game);
});

const tap = (from: { node: Node }, path: string) => game.tapAndWait(findNodeAt(from, path));
const filterVisibleNodes = (from: { node: Node }, ...paths: string[]) =>
  paths.filter((path) => findNodeAt(from, path).activeInHierarchy);

const getCells = (list: CommonTableView) => list.content?.children ?? [];

async function openAndWait<Window extends BaseWindow>(name: string, param?: unknown) {
  openNamedWindow(name, param);
  const window = await game.findWindow<Window>(name);
  await game.play(0.6);
  return window;
}

it("the lists of neighbors don't mix, and a visit continues through the shown list", async () => {
  const window = await openAndWait<TerritoryNeighborWindow>("territory_neighbor_window");
  const getListedNeighbors = () =>
    window.table.getCellDatalist() as { Rank: number; BBQ: { Type: number } }[];
  const people = getListedNeighbors();
  expect(people.length).toBeGreaterThan(0);
  // The player taps two tabs in quick succession.
  game.tap(findNodeAt(window, "toggleGroup.Toggle2"));
  game.tap(findNodeAt(window, "toggleGroup.Toggle3"));
  await game.play(0.6);
  expect(getListedNeighbors().map(({ Rank }) => Rank)).toEqual(
    getListedNeighbors().map((_, index) => index + 1),
  );
  const [third, fourth] = getCells(window.table).slice(2);
  expect(filterVisibleNodes({ node: third }, "layout.left.rank_3", "layout.left.rank_4")).toHaveLength(1);
  expect(getTextAt({ node: fourth }, "layout.left.rank_4.rank:lab")).toBe("4");
  await tap(window, "toggleGroup.Toggle1");
  expect(getListedNeighbors()).toEqual(people);
  const showNeighborList = vi.spyOn(TerritoryManager, "showNeighborList", "set");
  await tap(window, "filterbg.filter.Toggle2");
  expect(new Set(getListedNeighbors().map(({ BBQ }) => BBQ.Type))).toEqual(new Set([2]));
  expect(showNeighborList).toHaveBeenCalledTimes(1);
  const [first] = TerritoryManager.showNeighborList;
  await tap({ node: getCells(window.table)[0] }, "btn_go");
  const visit = await game.findWindow<BaseWindow>("territory_other_window");
  await game.play(1.5);
  const land = "territory_view.territory_main_window";
  expect(getTextAt(visit, `${land}.top.g_name:lab`)).toBe(first.Name);
  expect(filterVisibleNodes(visit, `${land}.neighbor.change_view.right`)).toHaveLength(1);
  const [clouds, next] = ["change:ske", "neighbor.change_view.right"].map((path) =>
    findNodeAt(visit, `${land}.${path}`),
  );
  const cloudOpacities: number[] = [];
  for (let taps = 0; taps < 2; taps++) {
    game.tap(next);
    await game.play(0.2);
    cloudOpacities.push(clouds.opacity);
  }
  expect(cloudOpacities[0], "clouds are shown during the change").toBeGreaterThan(0);
  expect(cloudOpacities[1], "a second tap does not restart the clouds").toBeGreaterThan(
    1.5 * cloudOpacities[0],
  );
});

it("the guild's list contains the player, but without a button to visit", async () => {
  const window = await openAndWait<TerritoryNeighborWindow>("territory_neighbor_window");
  await tap(window, "toggleGroup.Toggle2");
  expect(filterVisibleNodes(window, "none")).toHaveLength(1);
  const { players, id } = play.player;
  const guild = editGuild(players, getGuilds(players)[0].id);
  if (guild) addMember(players, guild, id);
  closeAllWindows();
  const reopenedWindow = await openAndWait<TerritoryNeighborWindow>("territory_neighbor_window");
  await tap(reopenedWindow, "toggleGroup.Toggle2");
  const members = reopenedWindow.table.getCellDatalist() as { PlayerUid: number }[];
  const index = members.findIndex(({ PlayerUid }) => PlayerUid === id);
  reopenedWindow.table.scrollToIndexItem(index);
  await game.play(0.3);
  const cells = getCells(reopenedWindow.table);
  expect(
    cells
      .filter(({ active }) => active)
      .map((cell) => [cell.cellID === index, findNodeAt({ node: cell }, "btn_go").active]),
  ).toContainEqual([true, false]);
  expect(TerritoryManager.showNeighborList.some(({ PlayerUid }) => PlayerUid === id)).toBe(false);
});

/** Opens the window with a person's liege and vassals, as their camp does. */
async function openLiegeWindow(owner: Person) {
  const isOwn = owner.id === play.player.id;
  const response = isOwn
    ? sendRequest("DomainQueryMain")
    : sendRequest("DomainQueryOther", { PlayerUid: owner.id });
  await game.play(0.2);
  const { Self, Master, Slaves } = (await response) as Awaited<
    ReturnType<typeof sendRequest<"DomainQueryOther">>
  >;
  const param = { boxRed: false, Self, Master, Slaves };
  return openAndWait<TerritoryLiegeWindow>("territory_liege_window", param);
}

const ACTION_PATHS = {
  conquer: "self_info.btn_conquer",
  lineup: "self_info.btn_lineup",
  rebel: "bg_master.master_info.btn_rebel",
  rescue: "rescue:but",
  help: "askForHelp:but",
  box: "btn_box",
};

const getActions = (window: { node: Node }) =>
  Object.entries(ACTION_PATHS)
    .flatMap(([name, path]) => (filterVisibleNodes(window, path).length ? name : []))
    .join(" ");

it("the actions in the liege window depend on who serves whom", async () => {
  const [liege, vassal] = strangers;
  const me = getOwnPerson();
  const cases: [owner: Person, serves: Person | undefined, iServe: Person | undefined, actions: string][] = [
    [me, undefined, undefined, "lineup box"],
    [me, liege, liege, "lineup rebel help box"],
    [vassal, undefined, undefined, "conquer"],
    [vassal, liege, undefined, "conquer rescue"],
    [vassal, liege, vassal, "rescue"],
    [vassal, me, undefined, ""],
  ];
  for (const [owner, ownerLiege, ownLiege, actions] of cases) {
    setLiege(vassal, undefined);
    setLiege(me, ownLiege);
    setLiege(owner, ownerLiege);
    const window = await openLiegeWindow(owner);
    expect(getActions(window)).toBe(actions);
    closeAllWindows();
    await game.play(0.3);
  }
});

it("the open liege window updates when the player is conquered and released", async () => {
  const [liege] = strangers;
  const window = await openLiegeWindow(getOwnPerson());
  const changes = [
    [liege, DomainReportType.Conquered, "lineup rebel help box"],
    [undefined, DomainReportType.Released, "lineup box"],
  ] as const;
  for (const [newLiege, report, actions] of changes) {
    await play.change(() => {
      setLiege(getOwnPerson(), newLiege);
      addReport(play.player, report, liege.id);
    });
    expect(getActions(window)).toBe(actions);
  }
});

it("a rescue is fought, reported and rewarded once", async () => {
  const [liege, vassal] = strangers;
  setLiege(vassal, liege);
  const bonds = await openLiegeWindow(vassal);
  await tap(bonds, ACTION_PATHS.rescue);
  const lineup = await game.findWindow<BaseWindow>("territory_lineup_window");
  await game.play(0.5);
  await tap(lineup, "bottom_bg.btn_fight");
  expect(TerritoryManager.fight).toMatchObject({
    fightWin: true,
    fightType: TerritoryFight.Conquest,
    aimUid: vassal.id,
  });
  expect(getLiegeId(play.player.players, vassal.id)).toBe(0);
  closeAllWindows();
  Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.DomainFight);
  const result = await game.findWindow<TerritoryFightResultWindow>("territory_fight_result_window");
  await game.play(0.5);
  await tap(result, "close");
  await game.findWindow("reward_show_window");
  expect(TerritoryManager.fight?.RescueReward).toBeUndefined();
});

it("vassals fill the tribute box, and can be released", async () => {
  const [, , vassal] = strangers;
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  setLiege(vassal, getOwnPerson());
  const empty = await openLiegeWindow(getOwnPerson());
  expect(getTextAt(empty, "self_info.sub_num:lab")).toBe("1/3");
  await tap(empty, ACTION_PATHS.box);
  expect(tips.mock.calls).toEqual([["i18n_1002"]]);
  closeAllWindows();
  game.clock.advance(3 * TIME_ONE_HOUR_MSEC);
  await game.play(0.5);
  const full = await openLiegeWindow(getOwnPerson());
  expect(filterVisibleNodes(full, "btn_box.redpoint")).toHaveLength(1);
  const row = { node: getCells(full.table)[0] };
  expect(getTextAt(row, "tax:lab")).toMatch(/^Levied: [1-9]/);
  await tap(row, "btn_free");
  const question = await game.findWindow<BaseWindow>("msg_box_window");
  await game.play(0.5);
  await tap(question, "window.right:but");
  expect(getLiegeId(play.player.players, vassal.id)).toBe(0);
  expect(getTextAt(full, "self_info.sub_num:lab")).toBe("0/3");
  await tap(full, ACTION_PATHS.box);
  await game.findWindow("reward_show_window");
  expect(tips).toHaveBeenLastCalledWith("i18n_998");
});

it("a vassal sees the same tribute as the liege, even if the camp's data is old", async () => {
  const [liege] = strangers;
  setLiege(getOwnPerson(), liege);
  const before = sendRequest("DomainQueryMain");
  await game.play(0.2);
  const { Self, Master } = await before;
  game.clock.advance(3 * TIME_ONE_HOUR_MSEC);
  const param = { boxRed: false, Self, Master };
  const window = await openAndWait<TerritoryLiegeWindow>("territory_liege_window", param);
  const paid = getTotalTribute(play.player.players, getOwnPerson());
  expect(paid).toBeGreaterThan(0);
  expect(window.liegeTributeLabel.text).toEqual(Util.formatNumber(`${paid}`));
});

it("a vassal who is already free disappears from the list without a message", async () => {
  const [, , vassal] = strangers;
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  setLiege(vassal, getOwnPerson());
  const window = await openLiegeWindow(getOwnPerson());
  await tap({ node: getCells(window.table)[0] }, "btn_free");
  const question = await game.findWindow<BaseWindow>("msg_box_window");
  await game.play(0.5);
  setLiege(vassal, undefined);
  await tap(question, "window.right:but");
  expect(getTextAt(window, "self_info.sub_num:lab")).toBe("0/3");
  expect(tips.mock.calls).toEqual([]);
});

it("a new player can't be conquered", async () => {
  const secondPlayer = play.player.players.create(77);
  const { MaxProgress, UgcManager } = play.player.record;
  Object.assign(secondPlayer.record, { MaxProgress });
  secondPlayer.record.UgcManager.serverOpenTime = UgcManager.serverOpenTime;
  settle(secondPlayer);
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const window = await openLiegeWindow(
    getPlayerDirectory(secondPlayer.players).find(secondPlayer.id) as Person,
  );
  await tap(window, ACTION_PATHS.conquer);
  expect(tips.mock.calls).toEqual([[expect.stringMatching(/^i18n_13225\((24:00|23:59):\d\d\)$/)]]);
  expect(window.isShow).toBe(true);
});

it("calls for help have a cooldown, and need a channel in which the player may write", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const canSpeak = vi.spyOn(ChatMgr, "canSpeakChannel").mockReturnValue(false);
  vi.spyOn(ChatMgr, "checkChargeLock").mockReturnValue(false);
  vi.spyOn(ChatMgr, "getCountLimit").mockReturnValue(3);
  const send = vi.spyOn(ChatMgr, "reqSendChatMsgToWorld").mockResolvedValue({} as never);
  const window = await openAndWait<BaseWindow>("terriory_chat_chanel_window");
  await tap(window, "windowNode.layout.chanel0.btn_yellow");
  canSpeak.mockReturnValue(true);
  await tap(window, "windowNode.layout.chanel1.btn_yellow");
  await tap(window, "windowNode.layout.chanel1.btn_yellow");
  expect(tips.mock.calls).toEqual([["i18n_149"], ["i18n_13175"], ["i18n_1029"]]);
  expect(send).toHaveBeenCalledTimes(1);
});

it("a report can replay its fight, and reading the reports clears the badge", async () => {
  const { player } = play;
  const [robber, rebel] = strangers;
  const fight = fightDuel(AppConst.DomainFight, robber.record, player.record);
  addReport(player, DomainReportType.VassalLost, rebel.id);
  addReport(player, DomainReportType.Repelled, robber.id, { fight });
  const onReportsRead = vi.fn();
  const owner = {};
  Notifier.listen(GameEventType.TERRITORY_REPORT_READ, onReportsRead, owner);
  TerritoryManager.reportRed = true;
  const window = await openAndWait<TerritoryReportsWindow>("territory_battle_report_window");
  // The tab with the latest report is open.
  expect(window.tabs.index).toBe(1);
  const [latest, before] = getCells(window.list);
  expect(filterVisibleNodes({ node: latest }, "btn_watch")).toEqual(["btn_watch"]);
  expect(filterVisibleNodes({ node: before }, "btn_watch")).toEqual([]);
  await tap(window, "btn_read");
  expect(TerritoryManager.reportRed).toBe(false);
  expect(onReportsRead).toHaveBeenCalledTimes(1);

  const watched: unknown[] = [];
  Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, (report) => watched.push(report), owner);
  await tap({ node: getCells(window.list)[0] }, "btn_watch");
  Notifier.ignoreScope(owner);
  expect(watched).toMatchObject([{ Code: 0, FightResult: fight.FightResult }]);
  expect((watched[0] as typeof fight).FightInfo).toHaveLength(fight.FightInfo.length);
  expect(TerritoryManager.fight).toMatchObject({ fightWin: true, aimUid: player.id });

  closeAllWindows();
  await game.play(0.5);
  const reopenedWindow = await openAndWait<TerritoryReportsWindow>("territory_battle_report_window");
  expect(reopenedWindow.tabs.index).toBe(0);
  await tap(reopenedWindow, "toggleGroup.Toggle2");
  await tap(reopenedWindow, "btn_delete");
  expect(reopenedWindow.list.getCellDatalist()).toEqual([]);
  expect(filterVisibleNodes(reopenedWindow, "none")).toEqual(["none"]);
});

it("the homeland leads to the camp when that is unlocked", async () => {
  const jumps = vi.spyOn(TerritoryManager, "gotoMineTerritory").mockReturnValue(undefined);
  const isOpen = vi.spyOn(TerritoryManager, "isLiegeUnlock").mockReturnValue(false);
  GameViewFactory.showView("homeland_view");
  const view = await game.waitUntil(() => GameViewFactory.findView("homeland_view")[0]?.getMainComp());
  await game.play(0.5);
  const homeNode = { node: findNodeAt(view, "scroll_view.view.content.item.funcs.territory") };
  expect(filterVisibleNodes(homeNode, "lock", "lock_view")).toEqual(["lock"]);
  isOpen.mockReturnValue(true);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(filterVisibleNodes(homeNode, "lock")).toEqual([]);
  game.tap(findNodeAt(homeNode, "open"));
  expect(jumps).toHaveBeenCalledTimes(1);
});
