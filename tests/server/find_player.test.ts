import { expect, it, vi } from "vitest";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { Store } from "#server/store";
import { findPlayer, runTool } from "../../tools/players_database";

it("finds a player by ID or whole name only, so that no one gets another player's sign-in code", () => {
  const store = new Store();
  const players = new Players(store);
  for (const [id, nick] of [
    [11, "Hannah"],
    [12, "Hannah2"],
    [13, "11"],
    [14, "id:12"],
  ] as const)
    createPlayer(players, id).record.StringPropMgr.nick = nick;
  players.commit();

  expect(["hannah", "12", "id:11"].map((text) => findPlayer(store, text))).toEqual([11, 12, 11]);
  // Other players call themselves "11" and "id:12".
  for (const text of ["11", "id:12", "Anna", "annah2", "Kettle", ""])
    expect(() => findPlayer(store, text)).toThrow();
});

it("tells hosts to run a tool as root if they may not read the players, whichever error says so", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const denial = Object.assign(new Error("permission denied"), { code: "EACCES" });
  for (const error of [denial, new Error("cannot be opened", { cause: denial }), new Error("No players")])
    await runTool(() => {
      throw error;
    });
  expect([log.mock.calls.flat(), process.exitCode]).toEqual([
    ["permission denied. Run this as root.", "cannot be opened. Run this as root.", "No players"],
    1,
  ]);
  process.exitCode = undefined;
  log.mockRestore();
});
