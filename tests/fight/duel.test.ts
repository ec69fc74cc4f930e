import "#scripts/client_core/main";
import { beforeEach, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/commons/heroes/personal_role_star";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import "#scripts/fight/fight_hud";
import { AddUnitInfo } from "#scripts/battle/definitions/fight_info";
import { FightManager, type FightReport } from "#scripts/fight/fight_manager";
import { FightPvpView } from "#scripts/fight/fight_pvp_view";
import duelView from "../../assets/resources/fight/views/fight_pvp_view";
import { getStageConfig, getTextAt, resetPlayer, showPrefab } from "./hud";

const ARENA_STAGE_ID = 380101001;
const OWN_GLOOP_ID = 19010001;
const HELPER_ID = 19010002;
const OTHER_GLOOP_ID = 19010003;
const WAITING_GLOOP_ID = 19010004;

let node: Node;
let view: FightPvpView;
const start = vi.fn();

function createUnit(UnitID: number, UnitSid: number, CorpId: number, changes: object = {}) {
  const props = Object.assign(new GameEntity.FightProps(), {
    CorpId,
    PlayerUid: CorpId,
    Hp: 50,
    HpProp: 100,
  });
  return new AddUnitInfo(0, { UnitID, UnitSid, Pos: 4, props: props.MsgWriteAll(), ...changes });
}

const records = [
  createUnit(2, HELPER_ID, 1, { UnitRespossibility: 2 }),
  createUnit(1, OWN_GLOOP_ID, 1),
  createUnit(5, 22010001, 1, { IsParnter: 1 }),
  createUnit(3, OTHER_GLOOP_ID, 2),
];

const getHealth = (side: string) =>
  node.find(`${side}.hp:pro`)?.getComponent<ProgressBar>("ProgressBar")?.progress;
const getListedGloops = (side: string) =>
  node
    .find(`${side}.list`)
    ?.children.filter(({ active }) => active)
    .map(({ name }) => name);

function step(seconds: number) {
  for (let passed = 0; passed < seconds; passed += 0.1) game.step(0.1);
}

beforeEach(() => {
  resetPlayer();
  node = showPrefab(duelView);
  view = node.addComponent(FightPvpView);
  view.isShow = true;
  start.mockClear();
  for (const name of ["pause", "resume", "jumpFight"] as const)
    vi.spyOn(FightManager, name).mockReturnValue();
  view.onShow({
    result: {
      FightInfo: records as unknown as FightReport["FightInfo"],
      PlayerInfo: {
        NickName: "Pudding",
        LineupGloopIds: [OWN_GLOOP_ID, WAITING_GLOOP_ID, HELPER_ID],
        GloopInfos: [[HELPER_ID, 12, 3]],
      },
    },
    cfg: getStageConfig(ARENA_STAGE_ID),
    callback: start,
    total: 3,
  });
  return () => {
    view.onClose();
    vi.restoreAllMocks();
  };
});

it("lists both sides, helpers below, and pauses for the start sign once all units have entered", () => {
  expect(start).toHaveBeenCalledOnce();
  expect(getTextAt(node, "own.name:lab")).toBe("Pudding");
  expect(getHealth("own")).toBe(0.5);
  expect(getListedGloops("own")).toEqual(["main", "gloop1", "gloop2", "support", "gloop3"]);
  expect(getListedGloops("other")).toEqual(["main", "gloop1"]);
  for (let i = 0; i < 2; i++) Notifier.trigger(FightEventType.ADD_ROLE);
  expect(FightManager.pause).not.toHaveBeenCalled();
  Notifier.trigger(FightEventType.ADD_ROLE);
  expect(FightManager.pause).toHaveBeenCalledOnce();
  step(2);
  expect(FightManager.resume).toHaveBeenCalledOnce();
});

it("shows each gloop's damage relative to the highest one", () => {
  const hit = (teamId: number, gloopId: number, value: number) =>
    Notifier.trigger(FightEventType.ARENA_PVP_DAMAGE, { teamId, gloopId, value });
  hit(0, OWN_GLOOP_ID, 400);
  hit(1, OTHER_GLOOP_ID, 100);
  hit(1, 1, 5000);
  Notifier.trigger(FightEventType.ARENA_PVP_HP_CHANGE, { teamId: 1, hp: 20, maxHp: 100 });
  step(0.5);
  const getShare = (path: string) => node.find(path)?.getComponent<ProgressBar>("ProgressBar")?.progress;
  expect(getShare("own.list.gloop1.bar3")).toBe(1);
  expect(getShare("other.list.gloop1.bar3")).toBe(0.25);
  expect(getHealth("other")).toBe(0.2);
});

it("closes a moment after the last hit, or immediately when skipped, and only once", () => {
  const done = vi.fn();
  view.showEnd(done);
  step(0.5);
  expect(done).not.toHaveBeenCalled();
  view.onSkip();
  view.onSkip();
  expect(FightManager.jumpFight).toHaveBeenCalledOnce();
  view.showEnd(done);
  step(2);
  expect(done).toHaveBeenCalledOnce();
});

it("ends if a page of the hall replaces it during the last sign", () => {
  const done = vi.fn();
  view.showEnd(done);
  view.onClose();
  expect(done).toHaveBeenCalledOnce();
});
