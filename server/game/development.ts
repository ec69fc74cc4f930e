import { AppConst } from "#scripts/protocol/app_const";
import type { Handlers } from "./handler";
import { happened } from "./quest_book";
import { handlers as questHandlers } from "./quests";
import { Code, Refusal, text, whole } from "./refusal";
import { stages } from "./tables";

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
  },

  /** Lets anything have happened, as often as one likes. Players may report very little. */
  TaskTest(player, claims, values) {
    if (!isForDevelopment()) return questHandlers.TaskTest?.(player, claims, values);
    const { typeId, count, argument_1 } = claims;
    happened(player.record, text(typeId), whole(count ?? 1), text(`${argument_1 ?? ""}`));
  },
};
