import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import Forge from "#scripts/artifacts/gamedata_artifact_forge";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { Code } from "#server/game/request_error";
import { RING_DUST_ID } from "../support/items";
import { openGameWithArtifacts } from "./game_with_artifacts";

const SENIOR_TICKET_ID = 11022010;

let game: Awaited<ReturnType<typeof openGameWithArtifacts>>;
let tips: unknown[];
beforeEach(async () => {
  game = await openGameWithArtifacts();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
});

const setNextFreeTime = (NextFreeTime: number) =>
  game.player.ArtifactManager.ArtifactDraw.add(
    1,
    Object.assign(new GameEntity.ArtifactsDrawItem(), { NextFreeTime }),
  );

const setItemCount = (ItemId: number, Count: number) =>
  game.player.BagManager.add(ItemId, Object.assign(new GameEntity.GameItem(), { ItemId, Count }));

async function openForge() {
  const window = await game.openWindow<BaseWindow>("artifact_forge_window", { idx: 0 });
  const view = window.node.find("windowNode.content.artifact_summon_view") as Node;
  const press = async (node: Node | undefined) => {
    game.tap(node as Node);
    await game.play(0.4);
  };
  const getTextAt = (path: string) => view.find(path)?.getComponent<Label>("Label")?.text;
  return { window, view, press, getTextAt };
}

it("shows its badge as soon as the free draw is available", async () => {
  await game.logIn(game.player);
  expect(Forge.isRed()).toBe(RedDotState.None);
  expect(Forge.redTimeout).toBe(0);
  const now = vi.spyOn(ServerTime, "getServerTime").mockReturnValue(1000);
  setNextFreeTime(1001);
  await game.sync();
  expect(Forge.isRed()).toBe(RedDotState.None);
  expect(Forge.redTimeout).toBe(1100);
  now.mockReturnValue(1001);
  await game.play(1.2);
  expect(Forge.isRed()).toBe(RedDotState.Red);
  expect(Forge.redTimeout).toBe(0);
  setNextFreeTime(1100);
  await game.sync();
  expect(Forge.redTimeout).toBe(99_100);
  now.mockRestore();
  SystemInfo.showDrawArtifact = 0;
  Forge.updateRedDotState();
  expect(Forge.isRed()).toBe(RedDotState.None);
  expect(Forge.redTimeout).toBe(0);
});

it("notifies the callbacks of a jump when the forge opens and closes, or if it can't open", async () => {
  await game.logIn(game.player);
  const events: unknown[] = [];
  const extra = {
    onJumpCheck: (code: number) => void events.push(code),
    onViewOpened: () => void events.push("opened"),
    onViewClosed: () => void events.push("closed"),
  };
  Jump.to(JumpTarget.ArtifactForge, undefined, extra);
  for (let time = 0; time < 2; time++) {
    const window = await game.findWindow<BaseWindow>("artifact_forge_window");
    window.close();
    await game.play(0.5);
    if (time === 0) Jump.to(JumpTarget.ArtifactForge);
  }
  expect(events.splice(0)).toEqual([0, "opened", "closed"]);
  SystemInfo.showDrawArtifact = 0;
  Jump.to(JumpTarget.ArtifactForge, undefined, extra);
  expect(events).toEqual([1]);
  expect(tips).toEqual(["i18n_912"]);
});

it("draws for free, with a single ticket, or with as many tickets as the player chooses", async () => {
  setNextFreeTime(0);
  setItemCount(SENIOR_TICKET_ID, 25);
  game.player.ArtifactManager.ArtifactExtra.Count = 12;
  await game.logIn(game.player);
  const { window, view, press, getTextAt } = await openForge();
  expect(
    ["free:lab", "guarantee.left:lab", "guarantee.text:lab", "extra.text:lab", "held2.count:lab"].map(
      (name) => getTextAt(`sheet.${name}`),
    ),
  ).toEqual(["Free now!", "9", "more, then a sure\nLegendary ring", "12/20", "25"]);
  await press(view.find("sheet.draw1"));
  await press(view.find("sheet.draw1"));
  expect(game.server.takeRequests()).toEqual([{ name: "ArtifactDraw", DrawType: 1, DrawCount: 1 }]);
  setNextFreeTime(ServerTime.getServerTime() + 3600);
  setItemCount(RING_DUST_ID, 1);
  await game.sync();
  await game.server.respond("ArtifactDraw", { Code: 0, Rewards: { 11133011: 1 } });
  const block = window.node.find("windowNode.block") as Node;
  expect(block.active).toBe(true);
  const rewards = await game.findWindow<BaseWindow>("reward_show_window");
  expect(block.active).toBe(false);
  rewards.close();
  await game.play(0.5);
  expect(getTextAt("sheet.free:lab")).toMatch(/^Free in 00:59:5/);
  await press(view.find("sheet.draw1"));
  expect(game.server.takeRequests()).toEqual([{ name: "ArtifactDraw", DrawType: 1, DrawCount: 1 }]);
  await game.server.respond("ArtifactDraw", { Code: Code.TooFewItems });

  await press(view.find("sheet.draw2"));
  const chooser = await game.findWindow<BaseWindow>("artifact_draw_tips_window");
  // All tickets are selected at first.
  for (const step of [1, 4, 2]) await press(chooser.node.find(`window.step${step}`));
  await press(chooser.node.find("window.use:but"));
  expect(game.server.takeRequests()).toEqual([{ name: "ArtifactDraw", DrawType: 2, DrawCount: 24 }]);
});

it("shows the rewards even if the player has switched to the shop or left", async () => {
  setNextFreeTime(0);
  await game.logIn(game.player);
  const { window, view, press } = await openForge();
  await press(view.find("sheet.draw1"));
  await press(window.node.find("windowNode.bottom.tabs.Toggle2"));
  await game.server.respond("ArtifactDraw", { Code: 0, Rewards: { 11133011: 1 } });
  const rewards = await game.findWindow<BaseWindow>("reward_show_window");
  expect(view.active).toBe(false);
  expect(rewards.showParam).toEqual({ rewards: { 11133011: 1 } });
  rewards.close();
  await press(window.node.find("windowNode.bottom.tabs.Toggle1"));

  await press(view.find("sheet.draw1"));
  await game.server.respond("ArtifactDraw", { Code: 0, Rewards: { 11133012: 1 } });
  // Close the window during the anvil's animation.
  window.close();
  const others = await game.findWindow<BaseWindow>("reward_show_window");
  expect(others.showParam).toEqual({ rewards: { 11133012: 1 } });
});
