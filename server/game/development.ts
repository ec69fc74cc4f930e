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

/** Started by those who build the game, the services also do what no player may ask for. */
const isForDevelopment = () => process.argv.includes("--dev");

export const handlers: Handlers = {
  /** Puts the main line at a stage. The fight under way knows nothing of it: the client has to begin a new one. */
  SectionSyncProgress({ record }, { Progress, ProgressFlag }) {
    if (!isForDevelopment()) throw new Refusal(Code.NotServed);
    const stage = stages.getOne(whole(Progress));
    if (stage?.Type !== AppConst.MainFieldType) throw new Refusal(Code.IllegalParameter);
    record.CurProgress = stage.ID;
    record.CurProgressLoop = Number(Boolean(ProgressFlag));
    record.MaxProgress = Math.max(record.MaxProgress, stage.ID);
    // Some features open with the days of a server, too.
    record.UgcManager.serverOpenTime = Math.min(record.UgcManager.serverOpenTime, clock.now() - MONTH);
  },

  /** Lets anything have happened, as often as one likes. Players may report very little. */
  TaskTest(player, claims, values) {
    if (!isForDevelopment()) return questHandlers.TaskTest?.(player, claims, values);
    const { typeId, count, argument_1 } = claims;
    happened(player.record, text(typeId), whole(count ?? 1), text(`${argument_1 ?? ""}`));
  },

  /**
   * "war" and one of its phases: "signup", "preview", "safe", "scuffle" or "gvgend". "item" and how many of which;
   * "depth" of the mine.
   */
  ClientGM(player, _claims, [command, argument, count]) {
    if (!isForDevelopment()) throw new Refusal(Code.NotServed);
    if (command === "war") goToWar(player, text(argument));
    if (command === "item") give(player.record, [{ itemId: whole(argument), count: whole(count) }]);
    if (command === "depth") player.record.MineManager.Deep = whole(argument);
  },
};
