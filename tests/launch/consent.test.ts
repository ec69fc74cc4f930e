import { beforeEach, expect, it, vi } from "vitest";
import type { RichText } from "#engine/widgets/rich_text";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ChildrenPrivacySecond } from "#scripts/launch/children_privacy_second";
import type { ChildrenPrivacyWindow } from "#scripts/launch/children_privacy_window";
import type { PrivacyWindow } from "#scripts/launch/privacy_window";
import { type OpenGame, openGame } from "../support/open_game";

const ga = vi.spyOn(GALog, "ga").mockReturnValue();
const takeStages = () => ga.mock.calls.splice(0).map(([, properties]) => properties?.stage);
let game: OpenGame;
beforeEach(async () => {
  game = await openGame();
  ga.mockClear();
});

it("is requested until the player agrees, and each step is reported", async () => {
  const callback = vi.fn();
  const first = await game.openWindow<ChildrenPrivacyWindow>("children_privacy_window", {
    callback,
    ignoreProtocol: true,
  });
  for (const event of [FrameEvent.FRAME_ON_HIDE, FrameEvent.FRAME_ON_SHOW, FrameEvent.FRAME_ON_SHOW])
    Notifier.trigger(event);
  expect(takeStages()).toEqual(["show_window", "stat_hide", "stat_show"]);

  first.onClickRefuse();
  const second = await game.findWindow<ChildrenPrivacySecond>("children_privacy_second");
  expect(second.exit.active).toBe(false);
  expect(second.agree.x).toBe(0);
  second.onClickAgree();
  expect(callback).toHaveBeenCalledTimes(0);
  expect(core.Storage.getItem("local_privacy")).toBeUndefined();
  first.onClickAgree();
  await game.play(0.5);
  expect(callback).toHaveBeenCalledTimes(1);
  expect(core.Storage.getItem("local_privacy")).toBe("1");
  expect(takeStages()).toEqual(["click_cancel", "click_confirm"]);
  expect(ViewFactory.getAllViews()).toEqual([]);
});

it("lets the player exit the game if that is enabled", async () => {
  SystemInfo.callExitGame = 1;
  const second = await game.openWindow<ChildrenPrivacySecond>("children_privacy_second");
  expect(second.exit.active).toBe(true);
  second.onClickExit();
  await game.play(0.2);
  expect(takeStages()).toEqual(["exit_game"]);
  expect(game.hostCalls).toEqual([["exitGameProgram", "exit"]]);
});

it("opens linked documents on their web page, or in the game if they have none", async () => {
  const first = await game.openWindow<ChildrenPrivacyWindow>("children_privacy_window");
  const text = first.node.getComponentInChildren<RichText>("RichText");
  const link = text?.node
    .getComponentsInChildren<RichText>("Label")
    .find((label) => label.text.startsWith("Privacy"));
  game.tap(link?.node as never);
  const documents = await game.findWindow<PrivacyWindow>("privacy_window");
  expect(documents.tabs.index).toBe(1);
  expect(documents.content.text).toEqual(expect.stringMatching(/^We keep/));
  documents.tabs.index = 0;
  expect(documents.content.text).toMatch(/^Welcome!/);
  core.I18N.setLang("en", "pt");
  await game.waitUntil(() => core.I18N.getCfgString("i18n_13681") === "Idioma");
  documents.tabs.index = 2;
  expect(documents.content.text).toMatch(/^Crianças jogam/);
  const tips = vi.spyOn(core.UIUtils, "showTip");
  documents.onClickCopy();
  expect(game.hostCalls.pop()).toEqual(["copyText", expect.stringMatching(/^Crianças/)]);
  expect(tips.mock.calls).toEqual([["i18n_10431"]]);

  const openUrl = vi.spyOn(core.Device, "openUrl").mockReturnValue();
  SystemInfo.privacyUrl = { terms: "", privacy: "https://policy/", yy_18_policy: "" };
  documents.onClickClose();
  await game.play(0.5);
  game.tap(link?.node as never);
  expect(openUrl.mock.calls).toEqual([[{ url: "https://policy/" }]]);
});
