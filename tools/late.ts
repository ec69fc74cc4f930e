/**
 * The morning of day 45: `npx tsx tools/late.ts 45` puts a keen player as he is on that day into the real client, over a
 * real port and with a fast clock, and lets him try every kind of fight. `npx tsx tools/late.ts payer 21 road "guild
 * boss"` names somebody else, and what he does; hands off, he walks the road. To play him yourself:
 * `npx tsx tools/see.ts live:45 enter`.
 */
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { folderOf, ids } from "./lives/folders";

const words = process.argv.slice(2);
const who = words.find((word) => word in ids) ?? "keen";
const day = words.find(Number) ?? "45";
const modes = words.filter((word) => word !== who && word !== day);

const run = (command: string, env = {}) =>
  spawnSync("npx", command.split(" "), { stdio: "inherit", env: { ...process.env, ...env } }).status ?? 1;

const life = folderOf(who, Number(day));
if (!existsSync(life)) run(`tsx tools/lives.ts ${who} ${day}`);
process.exitCode = run("vitest run tests/late/late_days.test.ts", {
  LIFE: life,
  PLAYER: String(ids[who]),
  MODES: modes.join() || "all",
});
