/**
 * Lets simulated players live on the services, side by side, and prints how far everything has grown and where it
 * stood still: `npx tsx tools/lives.ts keen casual 120`; `payer` and `latecomer` live here, too. A day takes two
 * seconds. Their diaries and the services' folders of every seventh day stay in `.cache/lives/`; `tools/see.ts live:21`
 * enters the game there.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { live, ways } from "./lives/life";
import { report } from "./lives/report";

const names = process.argv.slice(2).filter((word) => word in ways);
const days = Number(process.argv.slice(2).find(Number) ?? 120);

if (names.length === 1) live(names[0], days);
else
  await Promise.all(
    names.map((name) =>
      once(
        spawn("npx", ["tsx", "tools/lives.ts", name, String(days)], {
          stdio: ["ignore", "ignore", "inherit"],
        }),
        "exit",
      ),
    ),
  );
for (const name of names) console.log(report(name));
