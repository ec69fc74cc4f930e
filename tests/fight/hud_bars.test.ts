import { beforeEach, describe, expect, it } from "vitest";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import "#scripts/client_core/main";
import shieldBar from "#prefab/fight/dmg_handler_bar";
import bossView from "#prefab/fight/fight_boss_view";
import pvpBar from "#prefab/fight/pvp_bar";
import { Notifier } from "#scripts/client_core/events/notifier";
import "#scripts/commons/heroes/personal_role_star";
import { FightBossView } from "#scripts/fight/fight_boss_view";
import { FightDmgHandlerBarComp } from "#scripts/fight/fight_dmg_handler_bar_comp";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import type { RoleEnter } from "#scripts/fight/fight_messages";
import { FightModel } from "#scripts/fight/fight_model";
import { FightRoleModel } from "#scripts/fight/fight_role_model";
import { GlobalData } from "#scripts/fight/global_data";
import { PvpBar } from "#scripts/fight/pvp_bar";
import { RoleEvent } from "#scripts/fight/role_events";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { BOSS_ID, getStageConfig, getTextAt, player, resetPlayer, showPrefab } from "./hud";

const getProgressAt = (node: Node, path: string) =>
  node.find(path)?.getComponent<ProgressBar>("ProgressBar")?.progress;

describe("a shield's bar", () => {
  const figure = {
    node: new Node("figure"),
    data: new FightRoleModel(),
    width: 200,
    height: 0,
    isActiveState: true,
  };
  let node: Node;
  let bar: FightDmgHandlerBarComp;

  beforeEach(() => {
    node = showPrefab(shieldBar);
    bar = node.getComponent(FightDmgHandlerBarComp) as FightDmgHandlerBarComp;
    Object.assign(figure, { height: 0, isActiveState: true });
    bar.setRoleComp(figure);
    bar.show();
  });

  const hurt = (dmg: number, maxDmg = 100) =>
    figure.data.notifier.trigger(RoleEvent.RoleDmgHandler, { dmg, maxDmg });
  const getFadingShare = () =>
    Number(((node.find("progressBar.bar_bg")?.width ?? 0) / bar.totalLength).toFixed(3));

  it("shows the loss immediately, and lets it fade while the fight is visible", () => {
    expect(bar.totalLength).toBe(140);
    hurt(40);
    expect(getProgressAt(node, "progressBar")).toBe(0.4);
    expect(getFadingShare()).toBe(1);
    GlobalData.FightCameraVisibility = false;
    game.step(1);
    GlobalData.FightCameraVisibility = true;
    game.step(0.25);
    expect(getFadingShare()).toBe(0.75);
    game.step(0.35);
    expect(getFadingShare()).toBe(0.4);
    hurt(20);
    hurt(30);
    expect(getFadingShare()).toBe(0.3);
    hurt(0, 0);
    expect(getProgressAt(node, "progressBar")).toBe(0);
  });

  it("hangs above its figure once that has loaded, and disappears with it", () => {
    figure.height = 150;
    figure.node.setPosition(30, 5);
    figure.data.notifier.trigger(RoleEvent.RoleCompLoaded);
    game.step(0.1);
    expect(node.position).toEqual({ x: 30, y: 197 });
    expect(node.opacity).toBe(255);
    figure.isActiveState = false;
    game.step(0.1);
    expect(node.opacity).toBe(0);
  });
});

describe("the bar of a gloop in a duel", () => {
  let node: Node;
  let bar: PvpBar;

  beforeEach(() => {
    node = showPrefab(pvpBar);
    bar = node.getComponent(PvpBar) as PvpBar;
    bar.init(19010001, [19010001, 12]);
  });

  it("shows the cooldown, and stops when it is over", () => {
    bar.cooldown(3000, 1000);
    game.step(1);
    expect(getProgressAt(node, "bar")).toBe(0.75);
    bar.changeCooldown(5000);
    expect(getProgressAt(node, "bar")).toBe(1);
    game.step(9);
    bar.changeCooldown(2000);
    game.step(1);
    expect(getProgressAt(node, "bar")).toBe(0.25);
    bar.cooldown(0, 0);
    expect(getProgressAt(node, "bar")).toBe(0);
  });

  it("shows the damage relative to the highest one", () => {
    bar.changeEffect({ value: 500 });
    game.step(0.3);
    expect(getProgressAt(node, "bar3")).toBe(0);
    bar.changeMax(4000);
    bar.changeEffect({ value: 500 });
    game.step(0.3);
    expect(getProgressAt(node, "bar3")).toBe(0.25);
    expect(getTextAt(node, "effect")).toBe("1A");
  });

  it.each([
    [999, "999"],
    [1234, "1A"],
    [-1500, "-2A"],
    [999_999, "1000A"],
    [123_456_789, "123B"],
    [4e30, "4J"],
  ])("writes %d as %s", (value, text) => expect(bar.formatNumber(value)).toBe(text));
});

describe("the boss", () => {
  const STAGE_BEFORE_BOSS_ID = 220101014;
  const BOSS_STAGE_ID = 220101015;
  let view: FightBossView;
  let model: FightModel;

  const begin = (stage: number) => Notifier.trigger(FightEventType.BEGIN, getStageConfig(stage), -1000);
  const enter = (id: number, sid: number) =>
    model.onFightMessage({ m: "RoleEnter", a: { id, sid, teamId: 1, hp: 50, maxHp: 200 } as RoleEnter });

  beforeEach(() => {
    resetPlayer();
    model = new FightModel();
    FightManager._fightModel = model;
    view = showPrefab(bossView).getComponent(FightBossView) as FightBossView;
    view.init();
  });

  it("shows its health from its entry to its end", () => {
    begin(BOSS_STAGE_ID);
    expect(view.warning.active).toBe(true);
    enter(1, 21001001);
    expect(view.panel.active).toBe(false);
    enter(2, BOSS_ID);
    expect(view.panel.active).toBe(true);
    expect(view.healthLabel.text).toBe("25%");
    model.onMsgRoleUpdate({ id: 2, evt: "Prop", hp: 10, maxHp: 200, dhp: { value: 0, info: "" } });
    expect(view.bar.progress).toBe(0.05);
    expect(view.healthLabel.text).toBe("5%");
    model.onMsgRoleOut({ id: 2, hp: 0 });
    expect(view.panel.active).toBe(false);
  });

  it("can be called again by the player while the stages before it repeat", () => {
    const commands: unknown[] = [];
    Notifier.listen(GameEventType.CLIENT_DO_COMMAND, (command: unknown) => commands.push(command), commands);
    begin(STAGE_BEFORE_BOSS_ID);
    expect(view.callButton.node.active).toBe(false);
    player.CurProgressLoop = 1;
    begin(STAGE_BEFORE_BOSS_ID);
    touches.tap(view.callButton.node);
    touches.tap(view.callButton.node);
    expect(commands).toEqual([["boss_fight"]]);
    begin(BOSS_STAGE_ID);
    expect(view.callButton.node.active).toBe(false);
    Notifier.ignoreScope(commands);
  });
});
