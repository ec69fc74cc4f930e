import { isBossStage } from "#scripts/battle/facts/fight_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { between } from "../chance";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { happened } from "../quest_book";
import { stages } from "../tables";
import { couldWin } from "./claimed_victory";
import type { FightCheck } from "./fight_checks";
import { countKills } from "./kills";
import { takeLoot } from "./loot";

type Stage = TableRow<"FieldStateConfigData">;

export function creditMainLine(player: Player, check: FightCheck) {
  const { record } = player;
  const { stage, coins } = check;
  const furthest = record.MaxProgress;
  // Nobody fights ahead of his own progress.
  if (stage.ID > furthest) return;
  const won = check.won && isBelievable(record, stage);
  takeLoot(player, coins);
  const isQuestDone = countKills(player, check);
  if (won && isBossStage(stage)) happened(record, "challenge_any_chapter_count");
  if (stage.ID === record.CurProgress) moveOn(record, stage, won);
  player.hasOnlyCounted = won && !isBossStage(stage) && !isQuestDone && record.MaxProgress === furthest;
  record.RandomSeed = between(1, 0xffff_ffff);
}

/**
 * The way leads on only past bosses: each is fought here as well, until he is beaten for the first time. A victory that
 * nobody believes is a defeat, and the boss can be called again.
 */
function isBelievable(record: GamePlayer, stage: Stage) {
  const opensTheWay =
    isBossStage(stage) && stage.ID === record.CurProgress && stage.NextID > record.MaxProgress;
  return !opensTheWay || couldWin(record, stage);
}

/** Up to the boss and past it; after a defeat round and round in front of it, until the player calls it. */
function moveOn(record: GamePlayer, stage: Stage, won: boolean) {
  if (!won) record.CurProgressLoop = 1;
  else if (isBossStage(stage)) record.CurProgressLoop = 0;
  const onwards = record.CurProgressLoop ? stage.IncomeId : stage.NextID;
  goTo(record, won ? onwards : stage.ParentID);
}

function goTo(record: GamePlayer, stageId: number) {
  record.CurProgress = stageId;
  record.MaxProgress = Math.max(record.MaxProgress, stageId);
}

export const handlers: Handlers = {
  FightEnterBossFight({ record }) {
    const boss = stages.getField(record.CurProgress, "BossFieldID") ?? -1;
    if (!record.CurProgressLoop || boss < 0) return;
    record.CurProgressLoop = 0;
    goTo(record, boss);
  },
};
