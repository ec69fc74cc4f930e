import { join } from "node:path";

/** `WORLD=2` is a world of its own: it begins two days later, and everybody has other luck. */
export const world = Number(process.env.WORLD ?? 0);
export const home = join(import.meta.dirname, "../../.cache/lives", world ? `world${world}` : "");
/** Where a life has left its diary, a line for each day. */
export const diaryOf = (who: string) => join(home, who, "diary.jsonl");
/** Where it has left the services' folder of a day. */
export const folderOf = (who: string, day: number) => join(home, who, `day${day}`);

/** What a life has found that the levels have to be. */
export const curveFile = join(home, "curve.json");

/** By these the services know them, in every world. */
export const ids: Record<string, number> = {
  keen: 1001,
  casual: 1002,
  payer: 1003,
  latecomer: 1004,
  whale: 1005,
};
/** Who comes into a world that others have had for so many days. */
export const worldBefore: Record<string, number> = { latecomer: 60 };
/** Whoever names nobody means these. */
export const usual = ["keen", "casual", "payer", "latecomer"];
