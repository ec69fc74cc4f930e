import { join } from "node:path";

/**
 * Number of the simulated world. `WORLD=2` is a separate one, which begins two days later and has other
 * random numbers.
 */
export const worldNumber = Number(process.env.WORLD ?? 0);
export const cacheFolder = join(
  import.meta.dirname,
  "../../.cache/lives",
  worldNumber ? `world${worldNumber}` : "",
);
/** Returns the path of a player's diary, which has a line for each day. */
export const getDiaryPath = (playerName: string) => join(cacheFolder, playerName, "diary.jsonl");
/**
 * Returns the path of the copy of the server's data that was saved on a day of the player's simulated life.
 */
export const getSavedFolder = (playerName: string, day: number) => join(cacheFolder, playerName, `day${day}`);

/** Strengths of the levels, as found by a simulation. */
export const strengthsFile = join(cacheFolder, "curve.json");

/** User IDs of the simulated players, in every world. */
export const playerIds: Record<string, number> = {
  keen: 1001,
  casual: 1002,
  payer: 1003,
  latecomer: 1004,
  whale: 1005,
  keen8: 1008,
  keen15: 1015,
  keen22: 1022,
};
/** Age of the world, in days, when a player joins it. */
export const worldAgeAtJoin: Record<string, number> = { latecomer: 60, keen8: 7, keen15: 14, keen22: 21 };
/** Players like `keen` who join on other days, to compare their first weeks. Then they stop. */
export const joiners = ["keen8", "keen15", "keen22"];
/** Names of the players to simulate if none are named on the command line. */
export const defaultNames = ["keen", "casual", "payer", "latecomer", ...joiners];
