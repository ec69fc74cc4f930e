import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";
import { goToWar } from "#server/gvg/war_clock";
import { give } from "./bag";
import type { Handlers } from "./handler";
import { happened } from "./quest_book";
import { handlers as questHandlers } from "./quests";
import { Code, Refusal, text, whole } from "./refusal";
import { stages } from "./tables";

const MONTH = 30 * TIME_ONE_DAY_MSEC;

/** Whether the server was started by developers, who may also do what no player can. */
const isForDevelopment = () => process.argv.includes("--dev");

export const handlers: Handlers = {
  /** Moves the main line to a stage. The current fight doesn't notice: the client has to start a new one. */
  SectionSyncProgress({ record }, { Progress, ProgressFlag }) {
    if (!isForDevelopment()) throw new Refusal(Code.NotServed);
    const stage = stages.getOne(whole(Progress));
    if (stage?.Type !== AppConst.MainFieldType) throw new Refusal(Code.IllegalParameter);
    record.CurProgress = stage.ID;
    record.CurProgressLoop = Number(Boolean(ProgressFlag));
    record.MaxProgress = Math.max(record.MaxProgress, stage.ID);
    // Some features also open by the server's age.
    record.UgcManager.serverOpenTime = Math.min(record.UgcManager.serverOpenTime, clock.now() - MONTH);
  },

  /** Reports any event to the quests, any number of times. Players may only report a few. */
  TaskTest(player, claims, values) {
    if (!isForDevelopment()) return questHandlers.TaskTest?.(player, claims, values);
    const { typeId, count, argument_1 } = claims;
    happened(player.record, text(typeId), whole(count ?? 1), text(`${argument_1 ?? ""}`));
  },

  /**
   * Commands: "war" with a phase ("signup", "preview", "safe", "scuffle" or "gvgend"), "item" with an ID and
   * a count, and "depth" with that of the mine.
   */
  ClientGM(player, _claims, [command, argument, count]) {
    if (!isForDevelopment()) throw new Refusal(Code.NotServed);
    if (command === "war") goToWar(player, text(argument));
    if (command === "item") give(player.record, [{ itemId: whole(argument), count: whole(count) }]);
    if (command === "depth") player.record.MineManager.Deep = whole(argument);
  },
};
