import "#scripts/client_core/main";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { parseFigure } from "#engine/figures/figure";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { Camera } from "#engine/widgets/camera";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { Skeleton } from "#engine/widgets/skeleton";
import mainLayer from "#prefab/fight/fight_main_layer";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { currentFight } from "#scripts/fight/current_fight";
import { EffectSkinManager } from "#scripts/fight/effect_skin_manager";
import { FightClientEvent, FightEventType } from "#scripts/fight/fight_events";
import "#scripts/fight/fight_hud";
import { RoleSkinManager } from "#scripts/commons/heroes/role_skin_manager";
import { FightMainLayer } from "#scripts/fight/fight_main_layer";
import { FightManager } from "#scripts/fight/fight_manager";
import type { RoleEnter } from "#scripts/fight/fight_messages";
import type { FightModel } from "#scripts/fight/fight_model";
import { GlobalData } from "#scripts/fight/global_data";
import { AppConst } from "#scripts/protocol/app_const";
import { BOSS_ID, resetPlayer, setManager, showPrefab } from "./hud";

const MONSTER_ID = 21001001;

let layer: Node;
let model: FightModel;

const enter = (id: number | string, changes: Partial<RoleEnter> = {}) =>
  model.onFightMessage({
    m: "RoleEnter",
    a: { id, sid: MONSTER_ID, teamId: 1, dir: -1, x: 0, y: 0, hp: 50, maxHp: 200, ...changes } as RoleEnter,
  });
const removeRole = (id: number, coin = 0) => model.onFightMessage({ m: "RoleOut", a: { id, hp: 0, coin } });
const getActiveNodes = (name: string) => layer.find(name)?.children.filter(({ active }) => active) ?? [];
const getProgress = (node: Node, path: string) =>
  node.find(path)?.getComponent<ProgressBar>("ProgressBar")?.progress;

beforeEach(() => {
  resetPlayer();
  vi.spyOn(FightManager, "init").mockReturnValue();
  currentFight.type = AppConst.MainFieldType;
  layer = showPrefab(mainLayer);
  ({ model } = layer.addComponent(FightMainLayer));
  game.step(0.1);
  return () => vi.restoreAllMocks();
});

describe("bars", () => {
  it("show the health of all units that can be attacked, and the shield of those that have one", () => {
    enter(1);
    enter(2, { isAssistor: true });
    enter(3, { sid: BOSS_ID, hpBarType: 2 });
    expect(getActiveNodes("uiNode").map((bar) => [bar.name, getProgress(bar, "hp:pro")])).toEqual([
      ["default_hpbar", 0.25],
    ]);
    model.onFightMessage({ m: "ShowDmgHandler", a: { id: 1, show: true } });
    const change = { value: -5, info: "dmgHandler" } as const;
    model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Prop", dmg: 30, maxDmg: 40, ddmg: change } });
    expect(getProgress(getActiveNodes("uiNode")[1], "progressBar")).toBe(0.75);
    removeRole(1);
    expect(getActiveNodes("uiNode")).toEqual([]);
  });

  it("hang above a boss in fights without a bar for it at the top of the screen", () => {
    currentFight.type = AppConst.MountType;
    enter(3, { sid: BOSS_ID, hpBarType: 2 });
    expect(getActiveNodes("uiNode").map(({ name }) => name)).toEqual(["fight_bossBar"]);
  });
});

describe("a monster's death", () => {
  it("leaves bones, which soon disappear", () => {
    enter(1);
    removeRole(1);
    expect(getActiveNodes("boneNode")).toHaveLength(3);
    for (let i = 0; i < 20; i++) game.step(0.1);
    expect(getActiveNodes("boneNode")).toEqual([]);
    expect(getActiveNodes("roleNode")).toEqual([]);
  });

  it("sends coins off from the monster's position on the screen, however far the camera has moved", () => {
    const camera = new Node("camera").addComponent(Camera);
    camera.node.x = 900;
    GlobalData.FightCamera = camera;
    const trigger = vi.spyOn(Notifier, "trigger");
    enter(1, { x: 1000 });
    removeRole(1, 5);
    GlobalData.FightCamera = undefined;
    expect(trigger.mock.lastCall).toMatchObject([FightEventType.FLY_COIN, { pos: { x: 100 } }]);
  });

  it("keeps a limited number of figures for reuse", () => {
    for (let id = 1; id <= 10; id++) enter(id);
    for (let id = 1; id <= 10; id++) removeRole(id);
    for (let i = 0; i < 20; i++) game.step(0.1);
    expect(layer.find("roleNode")?.children).toHaveLength(SystemInfo.fightPoolSize.role);
  });

  it("also removes a monster that dies while it is hit", () => {
    enter(1);
    model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Hitted", dhp: { value: 1, info: "" } } });
    removeRole(1);
    for (let i = 0; i < 20; i++) game.step(0.1);
    expect(getActiveNodes("roleNode")).toEqual([]);
  });
});

it("a figure stops while the fight is paused, and then walks on to its destination, even on a mount", () => {
  setManager("GameDataMount", { getSpineInfo: (offsetY: number) => ({ offsetY }) });
  enter(1);
  const [figure] = getActiveNodes("roleNode");
  const walkFor = (seconds: number) => {
    for (let i = 0; i < seconds * 10; i++) game.step(0.1);
    return figure.x;
  };
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Move", x: -100, time: 2 } });
  expect(walkFor(1)).toBeCloseTo(-50);
  Notifier.trigger(FightClientEvent.PauseStateChange, true);
  expect(walkFor(5)).toBeCloseTo(-50);
  Notifier.trigger(FightClientEvent.PauseStateChange, false);
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Mount", mountId: 60 } });
  expect(walkFor(1.1)).toBeCloseTo(-100);
});

it("limits the height of figures, and keeps monsters smaller than the boss", () => {
  const giant = `<svg viewBox="-50 -400 100 400" data-anchor="0,0"><g id="body"><path d="M-40-400h80v400h-80z"/></g></svg>`;
  vi.spyOn(Skeleton.prototype, "data", "get").mockReturnValue(parseFigure(giant));
  setManager("GameDataMount", { getSpineInfo: (offsetY: number) => ({ offsetY }) });
  enter(1);
  enter(2, { sid: BOSS_ID });
  enter(3, { sid: 1, teamId: 0, hero: true, mountId: 60 });
  const getTop = ({ y, children: [body] }: Node) => Math.round(y + 400 * body.scaleY);
  const [monster, boss, rider] = getActiveNodes("roleNode").map(getTop);
  expect(monster).toBeLessThan(boss);
  expect(boss).toBe(207);
  expect(rider).toBe(207);
  for (const mountId of [90, 0]) {
    model.onFightMessage({ m: "RoleUpdate", a: { id: 3, evt: "Mount", mountId } });
    expect(getActiveNodes("roleNode").map(getTop)[2]).toBe(207);
  }
  // Elsewhere, the limit depends on the position of the boss's health bar, or of the names in duels.
  const rooms = [
    [AppConst.WorldBossType, 340],
    [AppConst.DungeonTypeLamp, 262],
    [AppConst.ArenaPVPType, 345],
  ];
  for (const [type, room] of rooms) {
    currentFight.type = type;
    enter(type, { sid: BOSS_ID });
    expect(getActiveNodes("roleNode").map(getTop)).toContain(room);
  }
  currentFight.type = AppConst.WorldBossType;
  enter(99, { sid: 1, teamId: 0, hero: true });
  expect(getActiveNodes("roleNode").map(getTop)).toContain(250);
});

it("doesn't flash a giant as a whole when it is hit", () => {
  const createFigure = (side: number) =>
    parseFigure(
      `<svg viewBox="0 0 9 9" data-anchor="0,0"><g id="body"><path d="M0-${side}h${side}v${side}h-${side}z"/></g></svg>`,
    );
  const data = vi.spyOn(Skeleton.prototype, "data", "get");
  currentFight.type = AppConst.WorldBossType;
  for (const [id, side] of [100, 320].entries()) {
    data.mockReturnValue(createFigure(side));
    enter(id, { sid: BOSS_ID });
  }
  const flashes = getActiveNodes("roleNode").map(
    (role) => role.find("body.figure")?.getComponent(Skeleton)?.flashes,
  );
  expect(flashes).toEqual([true, false]);
});

it("shows a giant completely, and pets that stand in front of their hero", () => {
  const giant = `<svg viewBox="-230 -100 460 100" data-anchor="0,0"><g id="body"><path d="M-230-100h460v100h-460z"/></g></svg>`;
  vi.spyOn(Skeleton.prototype, "data", "get").mockReturnValue(parseFigure(giant));
  enter("p2", { teamId: 0, y: -12 });
  enter(1, { teamId: 0, hero: true });
  enter("p1", { teamId: 0, y: 90 });
  enter(2, { sid: BOSS_ID, dir: -1, x: -100, y: -20 });
  expect(getActiveNodes("roleNode").map(({ name }) => name)).toEqual(["p1", "2", "1", "p2"]);
  const boss = getActiveNodes("roleNode")[1];
  // The boss stays half of its own width away from the screen's edge.
  expect(boss.x).toBeLessThanOrEqual(360 - 230);
});

const wide = `<svg viewBox="-100 -100 200 100" data-anchor="0,0"><g id="body"><path d="M-100-100h200v100h-200z"/></g></svg>`;

it("keeps a boss on the screen however far it is pushed back, and lets others enter from outside", () => {
  vi.spyOn(Skeleton.prototype, "data", "get").mockReturnValue(parseFigure(wide));
  enter(1, { x: 360 });
  enter(2, { sid: BOSS_ID, x: 360 });
  const getPosition = (name: string) => getActiveNodes("roleNode").find((node) => node.name === name)?.x ?? 0;
  expect(getPosition("1")).toBeGreaterThan(360);
  expect(getPosition("2")).toBe(260);
  model.onFightMessage({ m: "RoleUpdate", a: { id: 2, evt: "Prop", x: 0 } });
  model.onFightMessage({ m: "RoleUpdate", a: { id: 2, evt: "StopMove", x: -100 } });
  game.step(0.2);
  const near = getPosition("2");
  model.onFightMessage({ m: "RoleUpdate", a: { id: 2, evt: "Back", distance: 500, time: 0.4 } });
  game.step(0.5);
  expect(near).toBeLessThan(260);
  expect(getPosition("2")).toBe(260);
  const standsOff = getPosition("1") - 360;
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Prop", x: 360 - standsOff } });
  expect(getPosition("1"), "the whole figure stays on the screen").toBe(260);

  enter(3, { x: 500 });
  const getPositionAfter = (name: string, news: () => void) => {
    news();
    for (let i = 0; i < 5; i++) game.step(0.1);
    return getPosition(name);
  };
  const strike = (team: number) =>
    getPositionAfter("3", () => Notifier.trigger(FightEventType.SKILL_USED, team, MONSTER_ID, 1));
  expect([strike(1) > 460, strike(0)], "targets of a skill move onto the screen").toEqual([true, 260]);
  enter(4, { x: 500 });
  const hit = () =>
    model.onFightMessage({ m: "RoleUpdate", a: { id: 4, evt: "Hitted", dhp: { value: 1, info: "" } } });
  expect(getPositionAfter("4", hit), "a unit hit by a pet moves onto the screen").toBe(260);
});

it("lets a unit stand while the screen's edge holds it, and walk on from there", () => {
  vi.spyOn(Skeleton.prototype, "data", "get").mockReturnValue(parseFigure(wide));
  enter(1, { x: 800 });
  const figure = getActiveNodes("roleNode")[0].find("body.figure")?.getComponent(Skeleton);
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Move", x: 0, time: 4 } });
  const seen: string[] = [];
  for (let i = 0; i < 45; i++) {
    game.step(0.1);
    if (figure && figure.animation !== seen.at(-1)) seen.push(figure.animation);
  }
  expect(seen).toEqual(["run", "stand", "run", "stand"]);
});

it("draws a ring behind the figures, a hit in front of them, and a state once if several skills cause it", () => {
  vi.spyOn(EffectSkinManager, "getEffect").mockReturnValue({ sprite: "images/fight/effect/ring" } as never);
  enter(1);
  const show = (effectId: string, z: number, uniqueID?: string, target = 1) =>
    model.onMsgEffectEnter({ effectId, uniqueID, explain: { z }, from: 1, target, time: 5 } as never);
  show("ring", -10);
  show("blow", 30);
  show("blow at somebody who has fallen", 30, undefined, 9);
  expect(getActiveNodes("boneNode").length).toBe(1);
  expect(getActiveNodes("weaponNode").length).toBe(1);
  show("burning", 30, "1&1");
  show("burning", 30, "1&2");
  const countVisibleWeapons = () => getActiveNodes("weaponNode").filter(({ opacity }) => opacity > 0).length;
  expect(countVisibleWeapons()).toBe(2);
  model.onFightMessage({ m: "EffectOut", a: { uniqueID: "1&1", skinId: undefined } } as never);
  expect(countVisibleWeapons()).toBe(2);
});

it("rotates an effect as its table says, and plays its sound more quietly next to another one", () => {
  const skin = {
    sprite: "images/fight/effect/heal",
    rotation: 180,
    sound: "sounds/fight/boom",
    soundVolume: 0.3,
  };
  vi.spyOn(EffectSkinManager, "getEffect").mockReturnValue(skin as never);
  const played = vi.spyOn(core.AudioHelper, "playEffect").mockReturnValue();
  enter(1);
  for (const effectId of ["on_bleed", "on_burn"])
    model.onMsgEffectEnter({ effectId, explain: { z: 20 }, from: 1, target: 1, time: 5 } as never);
  expect(getActiveNodes("weaponNode")[0].children[0].angle).toBe(180);
  expect(played.mock.calls).toEqual([
    [skin.sound, 0.3],
    [skin.sound, 0.3 / Math.SQRT2],
  ]);
});

it("shows the creatures that a skill calls, one with each hit", () => {
  const bee = { spine: "", scale: 0.6, hitPos: { x: 0, y: 36 } };
  const skins = vi.spyOn(RoleSkinManager, "getConfig").mockReturnValue(bee as never);
  vi.spyOn(EffectSkinManager, "getEffect").mockReturnValue({
    sprite: "images/fight/effect/hit_star",
  } as never);
  vi.spyOn(EffectSkinManager, "getAction").mockReturnValue({ action: 1 } as never);
  enter(1, { dir: -1 });
  enter(2, { x: -300 });
  const strike = (skillIdx?: number) =>
    model.onMsgEffectEnter({
      effectId: "bee",
      skillIdx,
      explain: {},
      from: 1,
      target: 2,
      time: 0.4,
    } as never);
  const getVisibleNames = () =>
    getActiveNodes("weaponNode").map(({ children }) =>
      children.filter(({ active }) => active).map(({ name, scaleX }) => [name, Math.sign(scaleX)]),
    );
  for (const blow of [undefined, 0, 1]) strike(blow);
  expect(getVisibleNames()).toEqual([[["called", -1]], [["called", -1]]]);
  for (let i = 0; i < 5; i++) game.step(0.1);
  skins.mockReturnValue(undefined);
  strike(0);
  expect(getVisibleNames()).toEqual([[["picture", 1]]]);
});

it("never writes a damage number over another, and always shows the highest one", () => {
  enter(1);
  enter(2, { x: 30 });
  for (let blow = 1; blow <= 12; blow++)
    for (const id of [1, 2])
      model.onFightMessage({
        m: "RoleUpdate",
        a: { id, evt: "Hitted", stageId: 1, dhp: { value: blow * 100, info: "crit" } },
      });
  const numbers = getActiveNodes("damageNode");
  const covered = numbers.filter((damageNumber) =>
    numbers.some(
      (other) =>
        other !== damageNumber &&
        Math.abs(other.x - damageNumber.x) < (other.width + damageNumber.width) / 2 &&
        Math.abs(other.y - damageNumber.y) < 36,
    ),
  );
  expect(covered).toEqual([]);
  expect(numbers.map((node) => node.getComponent<Label>("Label")?.text)).toContain("1.2A");
});

it("moves helpers along with their hero", () => {
  enter(1, { teamId: 0, hero: true, x: -180 });
  enter(2, { teamId: 0, isAssistor: true, x: -200 });
  game.step(0.1);
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Move", x: -80, time: 0.5 } });
  const getAnimations = () =>
    getActiveNodes("roleNode").map((role) => role.find("body.figure")?.getComponent(Skeleton)?.animation);
  game.step(0.1);
  expect(getAnimations()).toEqual(["run", "run"]);
  for (let i = 0; i < 6; i++) game.step(0.1);
  expect(getActiveNodes("roleNode").map(({ name, x }) => [name, Math.round(x)])).toEqual([
    ["2", -100],
    ["1", -80],
  ]);
  expect(getAnimations()).toEqual(["stand", "stand"]);
});

it("reports the figure that the hall's camera follows, and no other", () => {
  const events: unknown[] = [];
  Notifier.listen(FightEventType.PLAYER_NODE, (node) => events.push(node?.name), events);
  enter(1, { hero: true, teamId: 0 });
  enter(2, { hero: true, teamId: 0, isAssistor: true });
  expect(model.heroId).toBe(1);
  removeRole(2);
  expect(events).toEqual(["1"]);
  removeRole(1);
  expect(events).toEqual(["1", undefined]);
  Notifier.ignoreScope(events);
});

it("shows each hit once, however often the field was cleared", () => {
  for (let round = 0; round < 3; round++) {
    enter(1);
    model.onFightMessage({ m: "Clear", a: {} });
  }
  enter(1);
  const dhp = { value: 7, info: "" } as const;
  model.onFightMessage({ m: "RoleUpdate", a: { id: 1, evt: "Hitted", stageId: 1, dhp } });
  expect(getActiveNodes("damageNode")).toHaveLength(1);
});

it("clears figures, bars and bones immediately", () => {
  for (let id = 1; id <= 3; id++) enter(id);
  removeRole(1);
  model.onFightMessage({ m: "Clear", a: {} });
  expect(["roleNode", "uiNode", "boneNode"].flatMap(getActiveNodes)).toEqual([]);
});
