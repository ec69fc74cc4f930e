/** Built and started by `tools/lives.ts`. */
import { report } from "./report";
import { live } from "./world";

const [days, ...names] = process.argv.slice(2);
console.log(report(live(names, Number(days))));
