import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "#scripts/launch/login_waiting_window";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { clock } from "../client_core/scripted_connections";
import { openEmptyScene, play } from "../client_core/test_scene";

beforeEach(() => openResources(diskFiles));
afterEach(() => vi.restoreAllMocks());

it("counts down, and lets the player exit the game", async () => {
  const { window } = openEmptyScene();
  const leave = vi.spyOn(core.Device, "exitGameProgram").mockReturnValue();
  ViewFactory.popWindow("login_waiting_window", 3700);
  await vi.waitUntil(async () => {
    await play(0.1);
    return ViewFactory.findWindow("login_waiting_window")[0]?.getMainComp()?.isShow;
  });
  const panel = window.find("login_waiting_window.login_waiting_window.window");
  const getCountdown = () => panel?.find("wait.time:lab")?.getComponent<Label>("Label")?.text;
  expect(getCountdown()).toBe("01:01:40");
  clock.advance(3_695_000);
  game.step(1);
  expect(getCountdown()).toBe("00:05");
  panel?.find("leave:but")?.getComponent<Button>("Button")?.click();
  expect(leave).toHaveBeenCalledOnce();
  // The window closes when its time is over, even if the phone was asleep.
  clock.advance(60_000);
  game.step(1);
  await play(1);
  expect(ViewFactory.findWindow("login_waiting_window")).toEqual([]);
});
