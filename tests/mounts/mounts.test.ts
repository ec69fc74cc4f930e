import { beforeEach, describe, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { measureFigure } from "#scripts/commons/heroes/gloop_figure";
import { RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import { MountItem, type MountItemData } from "#scripts/commons/stars/mount_item";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataMount as mounts } from "#scripts/mounts/gamedata_mount";
import { MountSeniorSkillPreviewItem } from "#scripts/mounts/mount_senior_skill_preview_item";
import type { MountSeniorSkillPreviewWindow } from "#scripts/mounts/mount_senior_skill_preview_window";
import { getOrCreateStack } from "#server/game/bag";
import { type GameWithRoster, openGameWithRoster } from "../roster/game_with_roster";
import { addGloop, GLOOP_SS_ID, setLineup } from "../roster/gloops";
import { MOUNT_FEED_ID, TRIAL_TICKET_ID } from "../support/items";

const ALPACA_ID = 11180101;
const WHALE_ID = 11180202;
const BEAR_ID = 11180203;
const DEER_ID = 11180205;
const TRIAL_ID = 16;

let game: GameWithRoster;
const tips: unknown[] = [];
const receivedEvents: [event: string, param: unknown][] = [];

function recordEvents(...events: (keyof typeof GameEventType)[]) {
  receivedEvents.length = 0;
  for (const event of events)
    Notifier.listen(
      GameEventType[event] as never,
      (param: unknown) => void receivedEvents.push([event, param]),
      receivedEvents,
    );
}

beforeEach(async () => {
  game = await openGameWithRoster();
  vi.restoreAllMocks();
  tips.length = 0;
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
  return () => Notifier.ignoreScope(receivedEvents);
});

const addMount = (ID: number, Level: number, Count = 0) =>
  game.player.MountMgr.MountSkins.add(ID, Object.assign(new GameEntity.GameGoods(), { ID, Level, Count }));

describe("the junior mounts", () => {
  it.each([
    [
      "food that was already used counts",
      { MountTier: 1, MountLevel: 9, MountLevelExp: 20 },
      MOUNT_FEED_ID,
      6,
      true,
    ],
    ["not enough", { MountTier: 1, MountLevel: 9, MountLevelExp: 20 }, MOUNT_FEED_ID, 5, false],
    ["the last level of a tier needs other food", { MountTier: 1, MountLevel: 10 }, 11016002, 10, true],
    ["the highest level of all", { MountTier: 7, MountLevel: 10 }, MOUNT_FEED_ID, 99_999, false],
  ])("have a badge if they can be upgraded: %s", async (_name, line, food, count, isRed) => {
    Object.assign(game.player.MountMgr, line);
    getOrCreateStack(game.player, food).Count = count;
    await game.logIn(game.player);
    expect(mounts.isJuniorRed()).toBe(isRed);
    SystemInfo.Mount = false;
    expect(mounts.isMountOPen()).toBe(false);
    expect(mounts.isJuniorRed()).toBe(false);
  });

  it("have bonuses at each level, even beyond the end of a tier", () => {
    expect(mounts.getLevelAttribute(1, 11)).toEqual([["100%", "100%"], expect.any(Array)]);
    expect(mounts.getLevelAttribute(7, 11)).toBe("");
    expect(mounts.getStageAttribute(1)).toBe("Crit. Hit Dmg Bonus+10%");
    expect(mounts.getNormalMountId(0)).toBe(ALPACA_ID);
    expect(mounts.getNormalMountId(9)).toBe(0);
  });
});

it("sorts senior mounts, and finds those that can gain a star or fill a slot", async () => {
  addMount(WHALE_ID, 2);
  addMount(BEAR_ID, 4, 3);
  addMount(DEER_ID, 0, 1);
  Object.assign(game.player.MountMgr, { MountTier: 1, MountLevel: 1 });
  await game.logIn(game.player);
  expect(mounts.getMountSeniorSortList().slice(0, 4)).toEqual([BEAR_ID, WHALE_ID, DEER_ID, 11180210]);
  const ready = 0;
  const tooFew = 100;
  const highest = 10;
  const getUpgradeStates = () =>
    [BEAR_ID, WHALE_ID, DEER_ID, 11180211].map((id) => mounts.isMountSeniorCanUpgrade(id));
  expect(getUpgradeStates()).toEqual([ready, tooFew, ready, tooFew]);
  expect(mounts.isSeniorRed()).toBe(true);
  addMount(BEAR_ID, 5, 9);
  await game.sync();
  expect(getUpgradeStates()[0]).toBe(highest);

  // Whales and deer have skills of the first type, bears of the second.
  expect(mounts.getOwnTypeMount()).toEqual({ 1: [WHALE_ID], 2: [BEAR_ID] });
  vi.spyOn(mounts, "getBattleUnlockByType").mockImplementation((type) => type === 1);
  expect(mounts.isBattleSkillRed()).toBe(true);
  recordEvents("MOUNT_EQUIP_BATTLE_UPDATE" as never);
  game.player.MountMgr.BattleSkillMountGroupIds.add(1, WHALE_ID);
  await game.sync();
  expect(mounts.isBattleSkillRed()).toBe(false);
  expect(receivedEvents).toEqual([["MOUNT_EQUIP_BATTLE_UPDATE", 1]]);
});

describe("the trial", () => {
  const createRound = (id: number) => [0, 0, [{ id }]];
  const open = async () => {
    addGloop(game.player, GLOOP_SS_ID, { Level: 5 });
    setLineup(game.player, TRIAL_ID, [GLOOP_SS_ID]);
    getOrCreateStack(game.player, TRIAL_TICKET_ID).Count = 1;
    game.player.DungeonMgr.Records.add(TRIAL_ID, 12);
    game.player.DungeonMgr.MaxRecords.add(TRIAL_ID, 11);
    await game.logIn(game.player);
    recordEvents("ENTER_FIGHT_WITH_DATA", "VIEW_EVENT" as never);
    FightManager.isInFighting = true;
  };

  it("plays a fight round by round until the player leaves", async () => {
    await open();
    const steps: number[] = [];
    const first = mounts.requestFightRecord(12, (step) => void steps.push(step));
    expect(await mounts.requestFightRecord(12)).toBe(false);
    expect(game.server.takeRequests()).toHaveLength(1);
    const FightInfo = [1, 2, 3].map(createRound) as never;
    await game.server.respond("MountJourneyFightResult", { FightResult: 1, FightInfo });
    expect(await first).toBe(true);
    expect(steps).toEqual([3, 4]);
    expect(mounts.bFighting).toBe(true);
    expect(receivedEvents.splice(0)).toMatchObject([
      [
        "ENTER_FIGHT_WITH_DATA",
        { FightInfo: [{ id: 1 }], level: 12, isFirstFight: true, blopInfo: [{ id: GLOOP_SS_ID }] },
      ],
    ]);
    const playNextRound = async () => {
      if (mounts.bFightEnd()) return "over";
      Notifier.trigger(FightEventType.MOUNT_FIGHT_ROUND);
      await game.play(0.6);
      return receivedEvents.splice(0)[0]?.[1];
    };
    expect(await playNextRound()).toEqual({ FightInfo: [{ id: 2 }], curRound: 1, lastTag: false });
    expect(await playNextRound()).toEqual({ FightInfo: [{ id: 3 }], curRound: 2, lastTag: true });
    expect(await playNextRound()).toBe("over");
    // This event alone shows the outcome if the fight's own screen has failed to load.
    Notifier.trigger(FightEventType.FIGHT_PLAY_DATA_END, TRIAL_ID);
    expect(receivedEvents).toMatchObject([
      ["VIEW_EVENT", { name: "dungeon_result_window", param: { lv: 12, id: TRIAL_ID } }],
    ]);
    mounts.fightEnd();
    FightManager.isInFighting = false;
    Notifier.trigger(FightEventType.MOUNT_FIGHT_ROUND);
    await game.play(0.6);
    expect(receivedEvents).toHaveLength(1);
  });

  it("doesn't start if the response contains no fight, and reports an empty line-up", async () => {
    await open();
    const response = mounts.requestFightRecord(12);
    await game.server.respond("MountJourneyFightResult", {});
    expect(await response).toBe(false);
    expect(mounts.bFighting).toBe(false);
    expect(receivedEvents).toEqual([]);
    game.player.LineupMgr.remove(TRIAL_ID);
    await game.sync();
    expect(await mounts.requestFightRecord(12)).toBe(false);
    expect(tips).toEqual(["i18n_10171"]);
  });
});

it("places a gloop on its mount, and on the ground without one", async () => {
  const node = game.roots.window.addChild(new Node("figure"));
  for (const name of ["wing", "mount_back", "ske", "mount_front"]) {
    node.addChild(new Node(name)).addComponent("Skeleton" as never);
  }
  node.scale = 1.7;
  const figure = GF.addScriptComponent(node, RoleWingMountComp);
  const getShownFigures = () => {
    const parts = [figure.wingSpine, figure.mountSpineBack, figure.roleSpine, figure.mountSpineFront];
    return parts.map((part) => part.enabled && part.data?.path.split("/").at(-1));
  };
  // The latest appearance counts, in whatever order the figures load.
  figure.setComp({ roleId: 19010001, mountId: ALPACA_ID, WingGroupId: 11150001 });
  figure.setComp({ roleId: 19010001, mountId: DEER_ID, WingGroupId: 11150001, SeniorWingId: 1123000105 });
  await game.play(0.5);
  expect(node.y).toBeCloseTo(170);
  expect(getShownFigures()).toEqual([
    "chibang_hong_1huanhua",
    "mount_deer_hou",
    expect.any(String),
    "mount_deer_qian",
  ]);
  figure.setComp({ roleId: 19010001, SeniorWingId: 1123000105 });
  await game.play(0.5);
  expect(node.y).toBe(0);
  expect(getShownFigures()).toEqual([false, false, expect.any(String), false]);
  // Even on its mount, the gloop isn't taller than `availableHeight`.
  figure.setComp({ roleId: 19010001, mountId: DEER_ID, availableHeight: 200 });
  await game.play(0.5);
  expect(node.y + measureFigure(figure.roleSpine).top * node.scale).toBeCloseTo(200);
});

it("shows the cell of a mount or of mount food", async () => {
  const item = await new Promise<MountItem>((resolve) => {
    GF.addView("mount_item", game.roots.window, undefined, (node) =>
      resolve(node.getComponent(MountItem) as MountItem),
    );
    void game.play(0.5);
  });
  const readState = (data: MountItemData) => {
    item.initItem({ data });
    const stars = item.stars.active && item.stars.children.filter(({ active }) => active).length;
    const count = item.countNd.active && [item.countLabel.text, item.countLabel.color];
    return [item.type.node.active, stars, count, item.lock.active];
  };
  expect(readState({ itemId: WHALE_ID, star: 3 })).toEqual([true, 3, false, false]);
  expect(readState({ itemId: ALPACA_ID })).toEqual([false, false, false, false]);
  expect(readState({ itemId: MOUNT_FEED_ID, count: 1, needCnt: 3 })).toEqual([
    false,
    false,
    ["1/3", "#F72025"],
    false,
  ]);
  expect(readState({ itemId: MOUNT_FEED_ID, count: 3, needCnt: 3 })).toEqual([
    false,
    false,
    ["3/3", "#39E005"],
    false,
  ]);
  expect(readState({ isShowLock: true, count: 5 })).toEqual([false, false, ["5", "#FFFFFF"], true]);
});

it("lists the effects of a senior mount's skill by star", async () => {
  addMount(WHALE_ID, 3);
  await game.logIn(game.player);
  const getRows = async (mountStar: number, preview?: boolean) => {
    const param = { mountId: WHALE_ID, mountStar, preview };
    const window = await game.openWindow<MountSeniorSkillPreviewWindow>(
      "mount_senior_skill_preview_window",
      param,
    );
    const lit = window.content
      .getComponentsInChildren(MountSeniorSkillPreviewItem)
      .map(({ unlockBg, mask }) => unlockBg.active && !mask.active);
    return [window.nameLabel.text.slice(0, 7), lit];
  };
  expect(await getRows(3)).toEqual(["Level 3", [false, false, true, false, false]]);
  expect(await getRows(0, true)).toEqual(["Level 3", Array(5).fill(true)]);
});
