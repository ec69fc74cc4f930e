/** Copies all players while the game goes on: `npx tsx tools/copy_players.ts /backup/today`. */
import { join } from "node:path";
import { Store } from "#server/store";

const [target] = process.argv.slice(2);
if (!target) throw new Error("Name a folder to copy the players into.");
const kept = process.env.DATA ?? join(import.meta.dirname, "../.local");
const store = new Store(kept);
if (store.isNew) throw new Error(`Nobody has played in ${kept} yet. Name the players' folder in DATA.`);
store.copyTo(target);
store.close();
