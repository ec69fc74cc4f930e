/** Runs the simulation. Built and started by `tools/simulate.ts`. */
import { writeFileSync } from "node:fs";
import { Curve } from "./curve";
import { curveFile } from "./folders";
import { report } from "./report";
import { simulateDays } from "./world";

const [days, ...names] = process.argv.slice(2);
const curve = names[0] === "lay" ? new Curve() : undefined;
console.log(report(await simulateDays(curve ? ["keen"] : names, Number(days), curve)));
if (curve) writeFileSync(curveFile, JSON.stringify(curve.newStrengths));
