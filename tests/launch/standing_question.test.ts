import { beforeAll, expect, it, vi } from "vitest";
import { AssetsLoader } from "#scripts/client_core/assets_loader";
import type { MsgBoxWindow } from "#scripts/global/msg_box_window";
import { StandingQuestion } from "#scripts/launch/standing_question";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("is asked until its window has come, though the connection is gone that it needs", async () => {
  const load = vi.spyOn(AssetsLoader, "loadPrefab");
  const offline = ({ complete }: { complete?(error: Error): void }) => complete?.(new Error("offline"));
  for (const _ of "twice") load.mockImplementationOnce(offline as never);
  const answered = vi.fn();
  new StandingQuestion().ask({ content: "i18n_12064" }, answered);
  const box = await game.findWindow<MsgBoxWindow>("msg_box_window");
  box.onClickRight();
  await game.until(() => answered.mock.calls.length > 0);
  await game.play(2);
  expect(answered).toHaveBeenCalledOnce();
  load.mockRestore();
});
