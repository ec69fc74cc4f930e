import { beforeAll, expect, it, vi } from "vitest";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { PersistentDialog } from "#scripts/launch/persistent_dialog";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("is shown eventually, even if its window can't be loaded at first", async () => {
  const load = vi.spyOn(AssetsLoader, "loadPrefab");
  const failOffline = ({ complete }: { complete?(error: Error): void }) => complete?.(new Error("offline"));
  for (const _ of "twice") load.mockImplementationOnce(failOffline as never);
  const error = vi.spyOn(Log, "e").mockReturnValue();
  const onAnswer = vi.fn();
  new PersistentDialog().open({ content: "i18n_12064" }, onAnswer);
  const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
  box.onClickRight();
  await game.waitUntil(() => onAnswer.mock.calls.length > 0);
  await game.play(2);
  expect(onAnswer).toHaveBeenCalledOnce();
  load.mockRestore();
  error.mockRestore();
});

it("replaces the previous question", async () => {
  const question = new PersistentDialog();
  const onAnswer = vi.fn();
  for (const content of ["first", "second"]) {
    question.open({ content }, () => onAnswer(content));
    await game.findWindow("msg_box_window");
  }
  const [box, ...others] = ViewFactory.findWindow("msg_box_window");
  expect(others).toEqual([]);
  (box.getMainComp() as unknown as MsgBoxWindow).onClickRight();
  await game.play(0.5);
  expect(onAnswer.mock.calls).toEqual([["second"]]);
  expect(ViewFactory.findWindow("msg_box_window")).toEqual([]);
});

it("stays above windows that open after it, and below the help that it offers", async () => {
  const question = new PersistentDialog();
  const ask = async () => {
    question.open({ content: "i18n_12064" }, () => {});
    await game.findWindow("msg_box_window");
  };
  const getWindowNames = () => ViewFactory.getAllViews(true).map(({ node }) => node.name);
  await ask();
  await game.openWindow("msg_tip_window");
  expect(getWindowNames()).toEqual(["msg_box_window", "msg_tip_window"]);
  await game.openWindow("set_up_service_window");
  await ask();
  expect(getWindowNames()).toEqual(["set_up_service_window", "msg_box_window", "msg_tip_window"]);
  question.withdraw();
});
