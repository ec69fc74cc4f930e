import "#scripts/client_core/main";
import { beforeAll, expect, it, vi } from "vitest";
import { GameClient } from "#scripts/battle/client/game_client";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { loadTablesFromFolder } from "#server/load_tables";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
beforeAll(async () => {
  game = await openGame();
}, 60_000);

it("the fight clock runs once, even if the tables are loaded again", async () => {
  const update = vi.spyOn(GameClient, "updateScript");
  Notifier.trigger(GameEventType.CONFIG_LOADED, loadTablesFromFolder() as Record<string, unknown>);
  await game.play(2);
  const played = update.mock.calls.reduce((sum, [, elapsed]) => sum + elapsed, 0);
  expect(Math.round(played)).toBe(2000);
});
