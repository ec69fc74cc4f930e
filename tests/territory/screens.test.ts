import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock as device } from "#engine/clock";
import { game as engine } from "#engine/game";
import { isOverlapping } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { PLOT_IDS } from "#scripts/game_data/rules/farm_rules";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { BBQ_state, DomainDataUpdateType, DomainReportType } from "#scripts/game_data/rules/territory_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { LoginManager } from "#scripts/launch/login_manager";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { TerritoryManager } from "#scripts/territory/gamedata_territory";
import type { TerritoryBBQOccupyWindow } from "#scripts/territory/territory_bbq_occupy_window";
import { TerritoryFight } from "#scripts/territory/territory_const";
import type { TerritoryFightResultWindow } from "#scripts/territory/territory_fight_result_window";
import type { TerritoryLiegeWindow } from "#scripts/territory/territory_liege_window";
import { TerritoryLineupHeroItem } from "#scripts/territory/territory_lineup_cell";
import { getInitialLineup } from "#scripts/territory/territory_lineup_draft";
import type { TerritoryLineupWindow } from "#scripts/territory/territory_lineup_window";
import type { TerritoryMainMyView } from "#scripts/territory/territory_main_my_view";
import type { TerritoryMainWindow } from "#scripts/territory/territory_main_window";
import type { TerritoryOtherWindow } from "#scripts/territory/territory_other_window";
import { addGloop, getOrCreateStack } from "#server/game/bag";
import { getPlayerDirectory, type Person, toPerson } from "#server/game/inhabitants/player_directory";
import { settle } from "#server/game/settle";
import { assignLiege } from "#server/game/territory/territory_bonds";
import { takeGrill } from "#server/game/territory/territory_grills";
import { editHome } from "#server/game/territory/territory_homes";
import { addReport } from "#server/game/territory/territory_news";
import { CARROT_SEED_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { playUnlockedGame, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const FIRST_GLOOP_ID = 19010001;
const GLOOP_IDS = [19010002, 19010003, 19010004, 19010005];
/** A gloop that can fight, but not help. */
const FIGHT_ONLY_GLOOP_ID = 19010007;

let game: OpenGame;
let play: Awaited<ReturnType<typeof playUnlockedGame>>;
/** The player's own camp, as in the hall's tab. */
let ownCamp: TerritoryMainWindow;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { record } = play.player;
  record.UgcManager.serverOpenTime -= 30 * TIME_ONE_DAY_MSEC;
  for (const gloop of [...GLOOP_IDS, FIGHT_ONLY_GLOOP_ID]) addGloop(record, gloop);
  // Let the player win the main line's fights, because a defeat shows a message at any time.
  for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 3000;
  settle(play.player);
  GF.addView("territory_main_window", play.hall.mainView?.node as Node, undefined, (node) => {
    ownCamp = node.getComponent("territory_main_window") as unknown as TerritoryMainWindow;
  });
  await game.waitUntil(() => ownCamp);
  ownCamp.initTerritoryMain();
  // Wait until the offers for this stage have opened. `resetGame` closes them before each test.
  await game.play(3);
}, 60_000);

beforeEach(async () => {
  const energy = { points: 100, at: device.now() };
  Object.assign(editHome(play.player), { energy, stakes: {} });
  // Leave the fight of the last test without its result.
  TerritoryManager.fight = undefined;
  GameViewFactory.hideView("fight_pvp_view");
  FightManager.leaveReport();
  ownCamp.initTerritoryMain();
  await resetGame(game);
});

const tap = (from: { node: Node }, path: string) => game.tapAndWait(findNodeAt(from, path));

it("a barbecue can be found, occupied and claimed with a few taps", async () => {
  const cell = "state_layout.bbq_view.cell3.bbq_state";
  expect(getTextAt(ownCamp, `${cell}.bbq_time`)).toBe("Find BBQ");
  const searches = vi.fn();
  messageManager.listen(ClientProtocols.DomainRandomBBQ, searches, searches);
  game.tap(findNodeAt(ownCamp, cell));
  // The response has arrived, but the camp isn't visible yet.
  await game.play(0.05);
  await tap(ownCamp, cell);
  expect(searches).toHaveBeenCalledOnce();
  const visit = await game.findWindow<TerritoryOtherWindow>("territory_other_window");
  await game.play(1.2);
  const land = "territory_view.territory_main_window";
  expect(findNodeAt(visit, `${land}.bbq_spine:ske.tip_qipaoRoot`).active).toBe(true);
  await tap(visit, `${land}.btn_bbq`);
  const grill = await game.findWindow<TerritoryBBQOccupyWindow>("territory_bbq_occupy_window");
  expect(grill.none.active).toBe(true);
  expect(grill.clock.active).toBe(false);
  expect(grill.occupyButton.active).toBe(true);
  await tap(grill, "btn_attack");
  const lineup = await game.findWindow<TerritoryLineupWindow>("territory_lineup_window");
  expect(lineup.otherView.active).toBe(false);
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  game.tap(findNodeAt(lineup, "bottom_bg.btn_fight"));
  await tap(lineup, "bottom_bg.btn_fight");
  expect(lineup.isShow).toBe(false);
  expect(tips.mock.calls).toEqual([["i18n_1005"], ["i18n_1008"]]);
  // The visited camp has requested its current state.
  expect(findNodeAt(visit, `${land}.bbq_time`).active).toBe(true);
  expect(findNodeAt(visit, `${land}.bbq_spine:ske.tip_qipaoRoot`).active).toBe(false);

  closeAllWindows();
  ownCamp.initTerritoryMain();
  await game.play(1);
  expect(getTextAt(ownCamp, `${cell}.bbq_name`)).toBe("Honey Roast");
  expect(getTextAt(ownCamp, "top.power.brawn:lab")).toBe("90/100");
  game.clock.advance(TIME_ONE_DAY_MSEC / 24);
  await game.play(1.5);
  expect(getTextAt(ownCamp, `${cell}.bbq_time`)).toBe("Claimable");
  expect(findNodeAt(ownCamp, `${cell}.redpoint`).active).toBe(true);
  // An offer may have appeared in the meantime.
  closeAllWindows();
  await tap(ownCamp, cell);
  await game.findWindow("reward_show_window");
  expect(tips).toHaveBeenLastCalledWith("i18n_998");
  expect(TerritoryManager.selfBBQInfo?.size).toBe(0);
});

it("a call for help leads to the caller's camp, where anyone can send a team to the barbecue", async () => {
  vi.spyOn(TerritoryManager, "isBBQUnlock").mockReturnValue(false);
  vi.spyOn(TerritoryManager, "isLiegeUnlock").mockReturnValue(false);
  const free = (await requestLands(2)).find(({ BBQ }) => BBQ.State === BBQ_state.unoccupied) as Land;
  Notifier.trigger(GameEventType.TERRITORY_CHAT_SOS_JUMP, { PlayerId: free.PlayerUid });
  const visit = await game.findWindow<TerritoryOtherWindow>("territory_other_window");
  await game.play(1.2);
  await tap(visit, "territory_view.territory_main_window.btn_bbq");
  const grill = await game.findWindow<TerritoryBBQOccupyWindow>("territory_bbq_occupy_window");
  expect(getTextAt(grill, "none.text")).toBe("Grab this BBQ before someone else does!");
  expect(findNodeAt(grill, "btn_attack").getComponent<Sprite>("Sprite")?.gray).toBe(false);
  await tap(grill, "btn_attack");
  await game.findWindow<TerritoryLineupWindow>("territory_lineup_window");
});

it("a camp that stays open shows each new barbecue", async () => {
  play.player.players.shared.getCollection("grills").remove(play.player.id);
  ownCamp.initTerritoryMain();
  const seen = new Set<string | undefined>();
  for (let day = 0; day < 1; day += 1 / 12) {
    await game.play(3);
    seen.add(getTextAt(ownCamp, "bbq.bbq_name:lab"));
    game.clock.advance(TIME_ONE_DAY_MSEC / 12);
  }
  expect(seen).toEqual(new Set(["Honey Roast", "Spicy Roasted Chicken", "Spicy Dragon Tail"]));
});

it("an eaten barbecue shows when the next one comes, and the owner can return home", async () => {
  const { players, id } = play.player;
  const now = device.now();
  const eaten = { type: 1, grade: 0, holder: 0, from: now, until: now, isEaten: true };
  players.shared.getCollection("grills").put(id, eaten);
  ownCamp.initTerritoryMain();
  await game.play(0.5);
  await tap(ownCamp, "btn_bbq");
  const grill = await game.findWindow<TerritoryBBQOccupyWindow>("territory_bbq_occupy_window");
  expect(getTextAt(grill, "none.title")).toBe("All eaten!");
  expect(getTextAt(grill, "none.text")).toEqual(expect.stringMatching(/^Fresh meat in 0[01]:\d\d:\d\d$/));
  game.clock.advance(TIME_ONE_DAY_MSEC / 12);
  await game.play(4);
  expect(grill.occupyButton.active).toBe(true);
  expect(getTextAt(grill, "none.title")).toBe("No one's here yet");

  // A player who gives up a barbecue that another player has taken sees the new holder.
  const grills = players.shared.getCollection("grills");
  const occupied = { ...eaten, isEaten: false, from: device.now(), until: device.now() + TIME_ONE_DAY_MSEC };
  grills.put(id, { ...occupied, holder: id });
  TerritoryManager.updateSelfInfo();
  ownCamp.initTerritoryMain();
  await game.waitUntil(() => grill.abandonButton.active);
  grills.put(id, { ...occupied, holder: 900_000_001 });
  await tap(grill, "btn_waive");
  await game.waitUntil(() => !grill.abandonButton.active);
  const gotoMineTerritory = vi.spyOn(TerritoryManager, "gotoMineTerritory").mockReturnValue(undefined);
  await tap(grill, "btn_goto");
  expect(gotoMineTerritory).toHaveBeenCalledTimes(1);
  expect(grill.isShow).toBe(false);
});

async function openFight() {
  const free = (await requestLands(2)).find(({ MasterPlayerUid }) => !MasterPlayerUid) as Land;
  openWindow("territory_lineup_window", {
    fight: { fightType: TerritoryFight.Conquest, aimUid: free.PlayerUid },
    selectedFightType: AppConst.DomainFight,
    protoId: ClientProtocols.DomainConquer,
    obj: { Type: 9, PlayerUid: free.PlayerUid },
    aimID: free.PlayerUid,
    aimFp: free.Fp,
  });
  const window = await game.findWindow<TerritoryLineupWindow>("territory_lineup_window");
  await game.play(0.5);
  return { window, free };
}

type Land = (typeof TerritoryManager.showNeighborList)[number];

/** Returns the camps of the neighbors (2) or of the strongest players (4). */
async function requestLands(Type: 2 | 4) {
  const response = sendRequest("DomainQueryList", { Type });
  await game.play(0.2);
  const lands = new GameObjectMap<Land>(GameEntity.GameDomainMember);
  lands.MsgReadFromBuffer((await response).Data);
  return lands.values();
}

it("a visit leads from one camp to the next, without leftovers of the last one", async () => {
  const lands = await requestLands(4);
  const served = lands.find(({ MasterPlayerUid }) => MasterPlayerUid) as Land;
  const free = lands.find(({ MasterPlayerUid }) => !MasterPlayerUid) as Land;
  const third = lands.find((land) => land !== served && land !== free) as Land;
  TerritoryManager.showNeighborList = [third, served, free];
  TerritoryManager.gotoOtherTerritory(served.PlayerUid);
  const visit = await game.findWindow<TerritoryOtherWindow>("territory_other_window");
  await game.play(1.5);
  const land = "territory_view.territory_main_window";
  const readState = () => [
    getTextAt(visit, `${land}.top.g_name:lab`),
    findNodeAt(visit, `${land}.liege_icon:spr`).children.length,
  ];
  expect(readState()).toEqual([served.Name, 1]);
  // The avatar on the button doesn't block the tap.
  await tap(visit, `${land}.btn_liege`);
  (await game.findWindow<TerritoryLiegeWindow>("territory_liege_window")).close();
  await game.play(0.5);
  await tap(visit, `${land}.neighbor.change_view.right.btn`);
  await game.play(1);
  expect(readState()).toEqual([free.Name, 0]);
  await tap(visit, `${land}.neighbor.change_view.right.btn`);
  await game.play(1);
  expect(readState()[0]).toBe(third.Name);
});

it("a camp that was covered is up to date when it is visible again", async () => {
  getOrCreateStack(play.player.record, CARROT_SEED_ID).Count = 1;
  ownCamp.node.active = false;
  sendRequest("DomainFarmCropPlant", { CropSeedId: CARROT_SEED_ID, PlotId: PLOT_IDS[0] });
  await game.play(0.5);
  Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE, [DomainDataUpdateType.FarmCrop]);
  await game.play(0.5);
  ownCamp.node.active = true;
  await game.play(1.5);
  expect(findNodeAt(ownCamp, "farm_plant.clocks.clock").active).toBe(true);
});

it("a camp that was closed before its data arrived is complete when it opens again", async () => {
  const holder = ownCamp.node.parent as Node;
  GF.addView("territory_main_window", holder);
  const reopenedCamp = await game.waitUntil(() => {
    const last = holder.children.at(-1)?.getComponent<TerritoryMainWindow>("territory_main_window");
    return last === ownCamp ? undefined : last;
  });
  reopenedCamp.initTerritoryMain();
  reopenedCamp.node.active = false;
  await game.play(1);
  reopenedCamp.node.active = true;
  await game.play(1);
  expect(getTextAt(reopenedCamp, "state_layout.bbq_view.cell3.bbq_state.bbq_time")).not.toBe("");
  reopenedCamp.node.destroy();
});

it("after a lost connection, a camp is up to date, and a fight that has ended shows its result", async () => {
  play.services.disconnect();
  play.player.record.StringPropMgr.nick = "Bea";
  TerritoryManager.fight = { fightType: TerritoryFight.Conquest, aimUid: 1, fightWin: true };
  Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.DomainFight);
  await game.play(2);
  play.services.reconnect();
  await game.waitUntil(() => getTextAt(ownCamp, "top.g_name:lab") === "Bea");
  await game.findWindow("territory_fight_result_window");
});

it("the countdown to the next energy stays correct while the phone is asleep", async () => {
  editHome(play.player).energy = { points: 50, at: device.now() };
  ownCamp.initTerritoryMain();
  await game.play(2);
  game.clock.advance(60_000);
  await game.play(1);
  expect(getTextAt(ownCamp, "top.power.countdown:lab")).toMatch(/^03:5\d$/);
  // One second has passed when the response is shown.
  Notifier.trigger("DomainCheckPh", { Code: 0, ph: 51, cdLeft: 125 });
  expect(getTextAt(ownCamp, "top.power.countdown:lab")).toBe("02:04");
});

it("a line-up has three fighters, and as many helpers as are allowed", async () => {
  vi.spyOn(TerritoryManager, "assistCount", "get").mockReturnValue(1);
  const { window } = await openFight();
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const cards = window.list.node.getComponentsInChildren(TerritoryLineupHeroItem);
  const pick = async (id: number) => {
    game.tap((cards.find(({ roleId }) => roleId === id) as TerritoryLineupHeroItem).node);
    await game.play(0.4);
  };
  const getSelectedIds = () => TerritoryManager.selectList.join();
  const [first, ...others] = [FIRST_GLOOP_ID, ...GLOOP_IDS];
  for (const id of others.slice(0, 2)) await pick(id);
  await pick(FIGHT_ONLY_GLOOP_ID);
  await pick(others[2]);
  await pick(others[3]);
  expect(getSelectedIds()).toEqual([first, ...others.slice(0, 3)].join());
  expect(tips.mock.calls).toEqual([["i18n_755"], ["i18n_1004"]]);
  // The gloops after the removed one move up.
  game.tap(findNodeAt(window, "layout.self_view.f_main1.territory_lineup_item.click"));
  await game.play(0.4);
  expect(getSelectedIds()).toBe(others.slice(0, 3).join());
  for (const id of others.slice(0, 3)) await pick(id);
  await tap(window, "bottom_bg.btn_fight");
  expect(tips).toHaveBeenLastCalledWith("i18n_1006");
});

it("defenders are saved once, even with two taps, and don't keep the window from closing", async () => {
  const lineup = await game.openWindow<TerritoryLineupWindow>("territory_lineup_window");
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  for (const button of ["btn_fight", "btn_fight", "btn_close"])
    game.tap(findNodeAt(lineup, `bottom_bg.${button}`));
  await game.play(0.5);
  expect(lineup.isShow).toBe(false);
  expect(tips.mock.calls).toEqual([["i18n_1007"]]);
});

it("a line-up starts with the saved gloops or the first one, except those at another barbecue", () => {
  const [first, second, third, fourth] = GLOOP_IDS;
  const saved = vi.spyOn(TerritoryManager, "getLineInfo").mockReturnValue([]);
  const team = [FIRST_GLOOP_ID, first, second, FIGHT_ONLY_GLOOP_ID, third, fourth];
  vi.spyOn(GameDataLineup, "getLineByType").mockReturnValue(team);
  const createDraft = (busyGloops: number[]) => getInitialLineup(AppConst.DomainBBQBig, busyGloops, 1);
  expect(createDraft([])).toEqual([FIRST_GLOOP_ID]);
  expect(createDraft([FIRST_GLOOP_ID])).toEqual([]);
  expect(getInitialLineup(AppConst.DomainFight, [], 1), "land defense").toEqual([
    FIRST_GLOOP_ID,
    first,
    second,
    third,
  ]);
  saved.mockReturnValue([third, 0, FIRST_GLOOP_ID, fourth]);
  expect(createDraft([])).toEqual([third, FIRST_GLOOP_ID, fourth]);
  expect(createDraft([third])).toEqual([FIRST_GLOOP_ID, fourth]);
});

it("the hall's tab only reloads when a part of the camp is unlocked", async () => {
  Jump.to(JumpTarget.TerritoryMineView);
  const tab = await game.waitUntil(() => GameViewFactory.findView("territory_mine_view")[0]?.getMainComp());
  const land = await game.waitUntil(() =>
    tab.node.getComponentInChildren<TerritoryMainMyView>("territory_main_my_view"),
  );
  // Wait until the tab is shown, because that reloads the camp, too.
  await game.play(0.5);
  const starts = vi.spyOn(land, "initTerritoryMain");
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(starts).not.toHaveBeenCalled();
  const isOpen = vi.spyOn(TerritoryManager, "isSelfSubFuncUnlock").mockReturnValue(false);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(starts).toHaveBeenCalledTimes(1);
  await game.play(0.3);
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  for (const part of ["bbq", "farm", "farm_plant"]) await tap(land, `func_lock.${part}.lock:but`);
  expect(tips.mock.calls.map(([text]) => text)).toEqual(["i18n_29000111", "i18n_4297", "i18n_4297"]);
  isOpen.mockRestore();
  // The server is old enough now.
  Notifier.trigger(GameEventType.TIME_HOURLY);
  expect(starts).toHaveBeenCalledTimes(2);
  TerritoryManager.reportRed = true;
  Notifier.trigger(GameEventType.TERRITORY_REPORT_RED_UPDATE);
  await game.play(0.3);
  expect(findNodeAt(land, "bottom_bg.self.btn_report.redpoint").active).toBe(true);
  // The number of pickaxes is hidden until the player has some, or has visited the mine.
  const pickaxes = findNodeAt(tab, "mine_place.mine.num:lab");
  getOrCreateStack(play.player.record, MineTool.Pickaxe).Count = 0;
  play.services.service.deliver();
  await game.play(0.2);
  expect(pickaxes.active).toBe(false);
  const openResponse = sendRequest("MineOpen");
  await game.play(0.3);
  await openResponse;
  expect(pickaxes.active).toBe(true);
  const { TERRITORY_MINE } = Const.BOTTOM_TOGGLE;
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, TERRITORY_MINE, { close: true });
  await game.play(0.3);
});

it("buttons in a camp never overlap, and only wide screens show scenery around it", async () => {
  Jump.to(JumpTarget.TerritoryMineView);
  const tab = await game.waitUntil(() => GameViewFactory.findView("territory_mine_view")[0]?.getMainComp());
  const land = await game.waitUntil(() => tab.node.find("territory_view.territory_main_window"));
  const buttonPaths = [
    ...["bbq_view.cell1", "bbq_view.cell2", "bbq_view.cell3", "farm_view.cell1", "farm_view.cell2"].map(
      (cell) => `state_layout.${cell}`,
    ),
    ...["btn_liege", "btn_bbq", "farm", ...PLOT_IDS.map((plot) => `farm_plant.plant${plot + 1}`)],
    ...["btn_report", "btn_shop", "btn_nei"].map((door) => `bottom_bg.self.${door}`),
  ];
  const { width, height } = engine.visibleSize;
  for (const [screenWidth, screenHeight] of [
    [720, 1280],
    [720, 1600],
    [2048, 1280],
  ]) {
    engine.resize(screenWidth, screenHeight);
    await game.play(0.5);
    const boxes = [
      ...buttonPaths.map((path) => findNodeAt(land, path)),
      findNodeAt(tab, "mine_place.mine.mine:but"),
    ].map((node) => ({ name: node.name, ...node.worldBox }));
    const covered = boxes.flatMap((first, i) =>
      boxes
        .slice(i + 1)
        .flatMap((other) =>
          isOverlapping(first, other) ? `${first.name} ${other.name} at ${screenHeight}` : [],
        ),
    );
    expect(covered).toEqual([]);
    expect(findNodeAt(land, "bg_ske.outskirts").children.filter(({ active }) => active)).toHaveLength(
      screenWidth > 720 ? 1 : 0,
    );
  }
  engine.resize(width, height);
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, Const.BOTTOM_TOGGLE.TERRITORY_MINE, { close: true });
  await game.play(0.3);
});

it("a fight is shown whatever its result is, and leads back to the camp", async () => {
  const { window, free } = await openFight();
  const getFacing = ([slot]: readonly Node[]) =>
    Math.sign(slot.children[0].getChildByName("spine:ske")?.scaleX ?? 0);
  expect(getFacing(window.ownMain)).toBe(1);
  expect(getFacing(window.otherMain)).toBe(-1);
  expect(window.cost.active).toBe(true);
  const reports: { Code?: number; FightInfo?: readonly unknown[] }[] = [];
  const owner = {};
  Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, (report) => reports.push(report), owner);
  await tap(window, "bottom_bg.btn_fight");
  Notifier.ignoreScope(owner);
  expect(reports).toMatchObject([{ Code: 0, FightInfo: expect.any(Array) }]);
  await game.play(1);
  closeAllWindows();
  Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, AppConst.DomainFight);
  const visit = await game.findWindow<TerritoryOtherWindow>("territory_other_window");
  const result = await game.findWindow<TerritoryFightResultWindow>("territory_fight_result_window");
  const fightWin = TerritoryManager.fight?.fightWin;
  expect(TerritoryManager.fight).toMatchObject({ hero: FIRST_GLOOP_ID });
  expect(result.win.active).toEqual(fightWin);
  expect(result.lose.active).toEqual(!fightWin);
  expect(TerritoryManager.fight?.fightEnd).toBe(false);
  expect(getTextAt(visit, "territory_view.territory_main_window.top.g_name:lab")).toBe(free.Name);
});

it.each([
  ["arrives", /^The connection broke off/],
  ["is lost as well", undefined],
])("reports a lost connection correctly if the fight's request %s", async (outcome, expectedMessage) => {
  const { window } = await openFight();
  const send = ClientMessageHandle.sendTcp.bind(ClientMessageHandle);
  vi.spyOn(ClientMessageHandle, "sendTcp").mockImplementation((info, ...rest) => {
    if (info !== ClientProtocols.DomainConquer) return send(info, ...rest);
    vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
    if (outcome === "arrives") send(info, ...rest);
    play.services.disconnect();
    vi.restoreAllMocks();
  });
  await tap(window, "bottom_bg.btn_fight");
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(() => LoginManager.completed);
  await game.play(2);
  const [found] = ViewFactory.findWindow("msg_box_window");
  const box = found?.getMainComp() as unknown as MsgBoxWindow | undefined;
  if (expectedMessage) expect(box?.content.text).toMatch(expectedMessage);
  else expect(box).toBeUndefined();
  if (box) await game.tapAndWait(box.right);
});

it("a fight doesn't wait for the energy response, and is shown however late its report arrives", async () => {
  const { window } = await openFight();
  const send = ClientMessageHandle.sendTcp.bind(ClientMessageHandle);
  let sendFight = () => {};
  vi.spyOn(ClientMessageHandle, "sendTcp").mockImplementation((info, ...rest) => {
    if (info === ClientProtocols.DomainConquer) sendFight = () => send(info, ...rest);
    else if (info !== ClientProtocols.DomainCheckPh) send(info, ...rest);
  });
  const onShow = vi.fn();
  Notifier.listen(GameEventType.ENTER_FIGHT_WITH_DATA, onShow, undefined, true);
  await tap(window, "bottom_bg.btn_fight");
  await game.play(12);
  sendFight();
  await game.play(0.5);
  expect(onShow).toHaveBeenCalledOnce();
  // End the energy request, because later ones wait for it.
  vi.restoreAllMocks();
  Notifier.trigger("DomainCheckPh", { Code: 1 });
});

it.each([
  ["i18n_1142", ClientProtocols.DomainConquer, false],
  ["i18n_1144", ClientProtocols.DomainRevolt, false],
  // Both players have challenged each other.
  ["i18n_1143", ClientProtocols.DomainConquer, true],
])("a fight that comes too late shows why, and closes: %s", async (reason, protoId, isBeaten) => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  const served = (await requestLands(4)).find((land) => land.MasterPlayerUid > 0 !== isBeaten) as Land;
  const { players } = play.player;
  if (isBeaten) assignLiege(players, toPerson(play.player), served.PlayerUid);
  openWindow("territory_lineup_window", {
    fight: { fightType: TerritoryFight.Conquest, aimUid: served.PlayerUid },
    selectedFightType: AppConst.DomainFight,
    protoId,
    obj: { Type: AppConst.DomainFight, PlayerUid: served.PlayerUid },
    aimID: served.PlayerUid,
    aimFp: served.Fp,
  });
  const lineup = await game.findWindow<TerritoryLineupWindow>("territory_lineup_window");
  // Wait, because buttons that cost something are enabled a moment after they appear.
  await game.play(0.8);
  await tap(lineup, "bottom_bg.btn_fight");
  expect(tips.mock.lastCall).toEqual([reason]);
  expect(lineup.isShow).toBe(false);
  assignLiege(players, toPerson(play.player), 0);
});

it("a player who loses a barbecue during a visit can take another one there", async () => {
  const { player } = play;
  const [visited, other] = (await requestLands(2)).filter(({ BBQ }) => BBQ.State === BBQ_state.unoccupied);
  const { players } = player;
  const [host, robber] = [other, visited].map(
    ({ PlayerUid }) => getPlayerDirectory(players).find(PlayerUid) as Person,
  );
  takeGrill(players, host, toPerson(player));
  const { Type } = other.BBQ;
  ownCamp.node.active = false;
  TerritoryManager.gotoOtherTerritory(visited.PlayerUid);
  await game.findWindow("territory_other_window");
  const getBarbecueState = () => TerritoryManager.selfBBQInfo?.get(Type)?.State;
  expect(getBarbecueState()).toBe(BBQ_state.occupied);
  await play.change(() => {
    takeGrill(players, host, robber);
    addReport(player, DomainReportType.BBQRobbed, robber.id);
  });
  expect(getBarbecueState()).toBe(BBQ_state.robbed);
  ownCamp.node.active = true;
});

it("a visit loads the player's own barbecues as well", async () => {
  TerritoryManager.selfBBQInfo = undefined;
  const [{ PlayerUid }] = await requestLands(2);
  TerritoryManager.gotoOtherTerritory(PlayerUid);
  await game.findWindow("territory_other_window");
  expect(TerritoryManager.selfBBQInfo).toBeDefined();
});
