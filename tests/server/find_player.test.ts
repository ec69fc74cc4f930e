import { expect, it, vi } from "vitest";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { Store } from "#server/store";
import { findPlayer, runTool } from "../../tools/players_database";

it("finds a player by ID or whole name only, so that no one gets another player's sign-in code", () => {
  const store = new Store();
  const players = new Players(store);
  for (const [id, nick] of [
    [100000011, "Hannah"],
    [100000012, "Hannah2"],
    [100000013, "100000011"],
    [100000014, "player 10000"],
  ] as const)
    createPlayer(players, id).record.StringPropMgr.nick = nick;
  players.commit();

  const names = ["hannah", "100000012", "player 100000011", "player 10000"];
  expect(names.map((text) => findPlayer(store, text) - 100000000)).toEqual([11, 12, 11, 14]);
  // Another player calls themselves "100000011".
  for (const text of ["100000011", "Anna", "annah2", "Kettle", ""])
    expect(() => findPlayer(store, text)).toThrow();
});

it("tells hosts to run a tool as root if they may not read the players, whichever error says so", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const denial = Object.assign(new Error("permission denied"), { code: "EACCES" });
  for (const error of [denial, new Error("cannot be opened", { cause: denial }), new Error("No players")])
    await runTool(() => {
      throw error;
    });
  expect(log.mock.calls.flat()).toEqual([
    "permission denied. Run this as root.",
    "cannot be opened. Run this as root.",
    "No players",
  ]);
  expect(process.exitCode).toBe(1);
  process.exitCode = undefined;
  log.mockRestore();
});
