import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { groupRows } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give } from "../bag";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { isMet } from "../unlocks";
import { findPurchase } from "./products";

type Step = TableRow<"GuideBookConfigData">;
type Chapter = InstanceType<typeof GameEntity.GameChapterManager>;

const stepsByChapter = groupRows(Object.values(tables.GuideBookConfigData.getAll()), "chapter");
const LEVEL_TYPE = 1;
const MINE_TYPE = 2;

const getChapters = (type: number) => Object.values(stepsByChapter).filter(([first]) => first.type === type);
const funds = { level: getChapters(LEVEL_TYPE), mine: getChapters(MINE_TYPE) };

enum State {
  Locked = 0,
  NeedsPass = 1,
  Ready = 2,
  Taken = 3,
}

export function settle({ record }: Player) {
  updateChapters(record, funds.level);
  updateChapters(record, funds.mine);
}

export const handlers: Handlers = {
  RefreshChapter({ record }) {
    const level = updateChapters(record, funds.level);
    const mine = updateChapters(record, funds.mine);
    return {
      CurChapter: level.number,
      CurMineChapter: mine.number,
      ChapterManagerData: encodeSnapshot(level.chapter.MsgWriteAll()),
      MineChapterManagerData: encodeSnapshot(mine.chapter.MsgWriteAll()),
    };
  },

  TakeGuide({ record }, { Id }) {
    const row = tables.GuideBookConfigData.getOne(requireInteger(Id));
    const step = row && record.chapterMgr.get(row.chapter)?.taskStats.get(row.taskId);
    if (step?.Status === State.Taken) throw new RequestError(Code.AlreadyClaimed);
    if (!row || step?.Status !== State.Ready) throw new RequestError(Code.IllegalParameter);
    step.Status = State.Taken;
    return { Awards: give(record, parseItems(row.content)) };
  },
};

/** Updates the chapters up to the player's current one. Returns the current one. */
function updateChapters(record: GamePlayer, chapters: readonly Step[][]) {
  let currentChapter = { number: 0, chapter: new GameEntity.GameChapterManager() };
  for (const rows of chapters) {
    const number = rows[0].chapter;
    currentChapter = { number, chapter: getOrCreateChapter(record, rows) };
    updateSteps(record, currentChapter.chapter, rows);
    if (!currentChapter.chapter.unlockAll) break;
  }
  return currentChapter;
}

function getOrCreateChapter(record: GamePlayer, rows: readonly Step[]): Chapter {
  const number = rows[0].chapter;
  const existing = record.chapterMgr.get(number);
  if (existing) return existing;
  const chapter = record.chapterMgr.getOrCreate(number);
  for (const { taskId } of rows) chapter.taskStats.getOrCreate(taskId);
  return chapter;
}

function updateSteps(record: GamePlayer, chapter: Chapter, rows: readonly Step[]) {
  if (!chapter.advancedBuyTime) {
    chapter.advancedBuyTime = findPurchase(record, rows[0].productId)?.BuyTime ?? 0;
  }
  for (const { taskId, isSenior, unlockLevel } of rows) {
    const step = chapter.taskStats.get(taskId);
    if (!step || step.Status >= State.Ready) continue;
    // Stop at the first locked step, because each one requires more than the one before.
    if (step.Status === State.Locked && !isMet(record, unlockLevel)) return;
    step.Status = isSenior && !chapter.advancedBuyTime ? State.NeedsPass : State.Ready;
  }
  chapter.unlockAll = 1;
}
