/** Runs the simulation. Built and started by `tools/simulate.ts`. */
import { writeFileSync } from "node:fs";
import { DifficultyCurve } from "./curve";
import { strengthsFile } from "./folders";
import { formatReport } from "./report";
import { simulateDays } from "./world";

const [days, ...names] = process.argv.slice(2);
const curve = names[0] === "lay" ? new DifficultyCurve() : undefined;
console.log(formatReport(await simulateDays(curve ? ["keen"] : names, Number(days), curve)));
if (curve) writeFileSync(strengthsFile, JSON.stringify(curve.newStrengths));
