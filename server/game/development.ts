import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { skipToPhase } from "#server/gvg/war_clock";
import { give } from "./bag";
import type { Handlers } from "./handler";
import type { Player } from "./player";
import { addQuest, advanceQuests } from "./quest_progress";
import { handlers as questHandlers } from "./quests";
import { Code, RequestError, requireInteger, requireRow, requireText } from "./request_error";
import { stages, tables } from "./tables";

const MONTH_MS = 30 * TIME_ONE_DAY_MSEC;
/** First main quest after those that unlock features. */
const QUEST_AFTER_LESSONS = 51010046;
/** Depth of the mine, in feet, that unlocks guilds and everything else. */
const UNLOCKING_DEPTH = 180;

/** Whether the server was started with `--dev`, which allows requests that players can't make. */
const isForDevelopment = () => process.argv.includes("--dev");

const COMMANDS =
  "Use gm item ID COUNT (ItemConfigData has the IDs), gm depth FEET (in the mine), or gm war PHASE (signup, preview, safe, scuffle or gvgend).";

/** Runs a command from the browser's console: the words after "gm". */
function runCommand(player: Player, [command, argument, count = 1]: readonly unknown[]) {
  if (command === "war") skipToPhase(player, requireText(argument));
  else if (command === "depth") player.record.MineManager.Deep = requireInteger(argument);
  else if (command === "item") {
    const itemId = requireInteger(argument);
    // Some boxes have no row of their own among the items.
    if (!tables.BoxConfigData.getOne(itemId) && !tables.ItemConfigData.getItemInfo(itemId))
      throw new RequestError(Code.IllegalParameter);
    give(player.record, [{ itemId, count: requireInteger(count) }]);
  } else throw new RequestError(Code.IllegalParameter);
}

/**
 * Does what a developer has typed, and prints whether it worked, because the client receives no response.
 * `advice` is printed if it didn't.
 */
function runForDeveloper(command: string, advice: string, run: () => void) {
  if (!isForDevelopment()) throw new RequestError(Code.NotServed);
  try {
    run();
    console.log(`  Done: ${command}`);
  } catch (error) {
    console.error(`  Not possible: ${command}\n  ${advice}`);
    throw error;
  }
}

/** Unlocks what depends on main quests and on the depth of the mine. */
function skipLessons(record: GamePlayer) {
  const quests = record.GameSimpleTaskManager;
  const isLesson = (id: number) =>
    id < QUEST_AFTER_LESSONS && tables.TaskConfigData.isTaskType(id, AppConst.TaskType.Main);
  const lessons = quests.keys().map(Number).filter(isLesson);
  for (const id of lessons) quests.remove(id);
  if (lessons.length > 0) addQuest(record, requireRow(tables.TaskConfigData, QUEST_AFTER_LESSONS));
  record.MineManager.Deep = Math.max(record.MineManager.Deep, UNLOCKING_DEPTH);
}

export const handlers: Handlers = {
  /** Moves the main line to a stage. The current fight isn't affected: the client has to start a new one. */
  SectionSyncProgress({ record }, { Progress, ProgressFlag }) {
    runForDeveloper(`test_section ${Progress}`, "FieldStateConfigData has the IDs of all stages.", () => {
      const stage = stages.getOne(requireInteger(Progress));
      if (stage?.Type !== AppConst.MainFieldType) throw new RequestError(Code.IllegalParameter);
      record.CurProgress = stage.ID;
      record.CurProgressLoop = Number(Boolean(ProgressFlag));
      record.MaxProgress = Math.max(record.MaxProgress, stage.ID);
      // Make the server a month old, because some features also unlock by its age.
      record.UgcManager.serverOpenTime = Math.min(record.UgcManager.serverOpenTime, clock.now() - MONTH_MS);
      if (stage.Difficulty > 1) skipLessons(record);
    });
  },

  /**
   * Reports any event to the quests, any number of times. Players may only report those in
   * `REPORTABLE_EVENTS`.
   */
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

  ClientGM(player, _claims, words) {
    runForDeveloper(`gm ${words.join(" ")}`, COMMANDS, () => runCommand(player, words));
  },
};
