import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";
import { skipToPhase } from "#server/gvg/war_clock";
import { give } from "./bag";
import type { Handlers } from "./handler";
import { advanceQuests } from "./quest_progress";
import { handlers as questHandlers } from "./quests";
import { Code, RequestError, requireInteger, requireText } from "./request_error";
import { stages } from "./tables";

const MONTH_MS = 30 * TIME_ONE_DAY_MSEC;

/** Whether the server was started with `--dev`, which allows requests that players can't make. */
const isForDevelopment = () => process.argv.includes("--dev");

export const handlers: Handlers = {
  /** Moves the main line to a stage. The current fight isn't affected: the client has to start a new one. */
  SectionSyncProgress({ record }, { Progress, ProgressFlag }) {
    if (!isForDevelopment()) throw new RequestError(Code.NotServed);
    const stage = stages.getOne(requireInteger(Progress));
    if (stage?.Type !== AppConst.MainFieldType) throw new RequestError(Code.IllegalParameter);
    record.CurProgress = stage.ID;
    record.CurProgressLoop = Number(Boolean(ProgressFlag));
    record.MaxProgress = Math.max(record.MaxProgress, stage.ID);
    // Make the server a month old, because some features also unlock by its age.
    record.UgcManager.serverOpenTime = Math.min(record.UgcManager.serverOpenTime, clock.now() - MONTH_MS);
  },

  /** Reports any event to the quests, any number of times. Players may only report a few. */
  TaskTest(player, fields, values) {
    if (!isForDevelopment()) return questHandlers.TaskTest?.(player, fields, values);
    const { typeId, count, argument_1 } = fields;
    advanceQuests(
      player.record,
      requireText(typeId),
      requireInteger(count ?? 1),
      requireText(`${argument_1 ?? ""}`),
    );
  },

  /**
   * Commands: "war" with a phase ("signup", "preview", "safe", "scuffle" or "gvgend"), "item" with an ID and
   * a count, and "depth" with a depth of the mine.
   */
  ClientGM(player, _claims, [command, argument, count]) {
    if (!isForDevelopment()) throw new RequestError(Code.NotServed);
    if (command === "war") skipToPhase(player, requireText(argument));
    if (command === "item")
      give(player.record, [{ itemId: requireInteger(argument), count: requireInteger(count) }]);
    if (command === "depth") player.record.MineManager.Deep = requireInteger(argument);
  },
};
