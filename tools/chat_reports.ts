/** Lists the chat messages that players have reported, also while the game is running: `npx tsx tools/chat_reports.ts`. */
import { inspect } from "node:util";
import { ChatReportReason } from "#scripts/protocol/chat_codes";
import { unpack } from "#scripts/protocol/message_pack";
import type { Report } from "#server/chat/chat_store";
import type { Store } from "#server/store";
import { dataFolder, describePlayer, runTool, usePlayers } from "./players_database";

function printReports(store: Store) {
  const reports = store.readAll("chatReports").map(([, bytes]) => unpack(bytes) as Report);
  if (reports.length === 0) console.log("No player has reported a chat message.");
  for (const { time, by, about, reasons, content } of reports.sort((one, other) => one.time - other.time)) {
    const reasonNames = reasons.map((reason) => ChatReportReason[reason]).join(", ");
    console.log(
      `${new Date(time).toLocaleString()}  ${content === undefined ? "(text not kept)" : inspect(content)}`,
    );
    console.log(
      `  by player ${describePlayer(store, about)}, reported by ${describePlayer(store, by)}: ${reasonNames}`,
    );
  }
}

await runTool(() => usePlayers(dataFolder, printReports));
