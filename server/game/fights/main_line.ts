import { isBossStage } from "#scripts/battle/definitions/fight_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { advanceQuests } from "../quest_progress";
import { rollInteger } from "../random";
import { stages } from "../tables";
import { canHaveWon } from "./claimed_victory";
import type { FightCheck } from "./fight_checks";
import { countKills } from "./kills";
import { payFightCoins } from "./loot";

type Stage = TableRow<"FieldStateConfigData">;

export function creditMainLine(player: Player, check: FightCheck) {
  const { record } = player;
  const { stage, coins } = check;
  const maxProgress = record.MaxProgress;
  // Ignore stages that the player hasn't reached.
  if (stage.ID > maxProgress) return;
  const isWon = check.won && isPlausible(record, stage);
  payFightCoins(player, coins);
  const isQuestDone = countKills(player, check);
  if (isWon && isBossStage(stage)) advanceQuests(record, "challenge_any_chapter_count");
  if (stage.ID === record.CurProgress) advanceStage(record, stage, isWon);
  player.hasOnlyIncome = isWon && !isBossStage(stage) && !isQuestDone && record.MaxProgress === maxProgress;
  record.RandomSeed = rollInteger(1, 0xffff_ffff);
}

/**
 * Whether a claimed victory is plausible. Only a victory over a boss opens the next level, so the server
 * simulates the first one over each boss itself. An implausible victory counts as a defeat, and the player
 * can call the boss again.
 */
function isPlausible(record: GamePlayer, stage: Stage) {
  const unlocksNext =
    isBossStage(stage) && stage.ID === record.CurProgress && stage.NextID > record.MaxProgress;
  return !unlocksNext || canHaveWon(record, stage);
}

/**
 * Moves the player to the next stage, up to the boss and past it. After a defeat, the stages before the boss
 * repeat until the player calls the boss again.
 */
function advanceStage(record: GamePlayer, stage: Stage, isWon: boolean) {
  if (!isWon) record.CurProgressLoop = 1;
  else if (isBossStage(stage)) record.CurProgressLoop = 0;
  const nextStageId = record.CurProgressLoop ? stage.IncomeId : stage.NextID;
  setStage(record, isWon ? nextStageId : stage.ParentID);
}

function setStage(record: GamePlayer, stageId: number) {
  record.CurProgress = stageId;
  record.MaxProgress = Math.max(record.MaxProgress, stageId);
}

export const handlers: Handlers = {
  FightEnterBossFight({ record }) {
    const boss = stages.getField(record.CurProgress, "BossFieldID") ?? -1;
    if (!record.CurProgressLoop || boss < 0) return;
    record.CurProgressLoop = 0;
    setStage(record, boss);
  },
};
