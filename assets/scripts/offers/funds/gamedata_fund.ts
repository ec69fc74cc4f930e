import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GameEntity } from "#scripts/entity/game_entity";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { parseReward } from "#scripts/global/items/reward_entry";

export type FundStep = TableRow<"GuideBookConfigData">;
type Chapter = InstanceType<typeof GameEntity.GameChapterManager>;

export enum ChapterType {
  level = 1,
  mine = 2,
}

export enum StepState {
  locked = 0,
  /** The step was reached, but its reward requires the chapter's pass. */
  needsPass = 1,
  canTake = 2,
  claimed = 3,
}

/** Response to `RefreshChapter`, which is sent when the page of the Gloop Guide opens. */
interface CurrentChapters {
  CurChapter?: number;
  CurMineChapter?: number;
  ChapterManagerData?: SentSnapshot;
  MineChapterManagerData?: SentSnapshot;
}

const getChapterRecords = () => GameDataPlayer.getGamePlayer().chapterMgr;

function decodeChapter(snapshot: SentSnapshot) {
  if (!snapshot) return undefined;
  const chapter = new GameEntity.GameChapterManager();
  chapter.MsgReadFromBuffer(snapshot);
  return chapter;
}

/** The Gloop Guide: chapters of rewards for progress. Some rewards require the chapter's pass. */
export class FundManagerClass {
  readonly chapterMap = new Map<number, FundStep[]>();
  showChapterIndex = 1;
  /** Number of the player's current chapter on the main line. The mine has chapters of its own. */
  currentChapter = 0;
  currentMineChapter = 0;
  /** State of the current chapter when the page opened, as the server sent it. */
  firstShowData: Chapter | undefined = undefined;
  firstShowMineData: Chapter | undefined = undefined;

  init() {
    register_handler("GameChapterManager", "advancedBuyTime", () =>
      Notifier.trigger(GameEventType.FUND_PASS_BUY),
    );
    register_handler("WelfareRecord", "Status", () => {
      // Drop the data from when the page opened, because the record is now more recent.
      this.dropFirstShow();
      Notifier.trigger(GameEventType.FUND_INFO_UPDATE);
    });
  }

  parseAllChapter() {
    if (this.chapterMap.has(1)) return;
    for (const row of Object.values(ConfigLoad.GuideBookConfigData.getAll())) {
      const rows = this.chapterMap.get(row.chapter);
      if (rows) rows.push(row);
      else this.chapterMap.set(row.chapter, [row]);
    }
  }

  holdFirstShow(current: CurrentChapters) {
    this.currentChapter = current.CurChapter ?? 0;
    this.currentMineChapter = current.CurMineChapter ?? 0;
    this.firstShowData = decodeChapter(current.ChapterManagerData);
    this.firstShowMineData = decodeChapter(current.MineChapterManagerData);
  }

  dropFirstShow() {
    this.firstShowData = undefined;
    this.firstShowMineData = undefined;
  }

  getState({ chapter, taskId }: FundStep): StepState {
    const chapterManager = this.getFirstShowData(chapter) ?? getChapterRecords().get(chapter);
    return chapterManager?.taskStats.get(taskId)?.Status ?? StepState.locked;
  }

  /** Index where the list starts: the first claimable reward, or else the last step that was reached. */
  getIndex(chapter: number) {
    const steps = getChapterRecords().get(chapter)?.taskStats;
    const stepNumbers = steps?.keys().map(Number) ?? [];
    const getStepState = (step: number) => steps?.get(step)?.Status ?? StepState.locked;
    const claimable = stepNumbers.find((step) => getStepState(step) === StepState.canTake);
    const reached = stepNumbers.filter((step) => getStepState(step) !== StepState.locked).at(-1);
    return (claimable ?? reached ?? 1) - 1;
  }

  bNextLock(index: number, { chapter }: FundStep) {
    const next = this.chapterMap.get(chapter)?.[index + 1];
    return !next || this.getState(next) === StepState.locked;
  }

  /** Returns the number of chapters that the player has reached, on the main line and in the mine. */
  countChapters() {
    return getChapterRecords().size;
  }

  getChapterPassId() {
    this.parseAllChapter();
    return this.chapterMap.get(this.showChapterIndex)?.[0]?.productId ?? "";
  }

  bChapterByPass(chapter = this.showChapterIndex) {
    return (getChapterRecords().get(chapter)?.advancedBuyTime ?? 0) > 0;
  }

  bChapterRed(chapter: number) {
    return this.getStepStates(chapter).includes(StepState.canTake);
  }

  isReceiveRed() {
    return getChapterRecords()
      .keys()
      .some((chapter) => this.bChapterRed(Number(chapter)));
  }

  /**
   * Whether to show a chapter: once the player has begun it, and until they have bought its pass and claimed
   * all its rewards.
   */
  isChapterShow(chapter: number) {
    const [first = StepState.locked] = this.getStepStates(chapter);
    return first !== StepState.locked && !this.isChapterFinished(chapter);
  }

  isChapterFinished(chapter: number) {
    const isUnlocked = Boolean(getChapterRecords().get(chapter)?.unlockAll);
    const isTaken = (state: StepState) => state === StepState.claimed;
    return isUnlocked && this.bChapterByPass(chapter) && this.getStepStates(chapter).every(isTaken);
  }

  /** Total rewards that require the pass of the shown chapter, by item ID. */
  getAllSeniorItem() {
    this.parseAllChapter();
    const counts = new Map<number, number>();
    for (const { isSenior, content } of this.chapterMap.get(this.showChapterIndex) ?? []) {
      if (!isSenior) continue;
      const { item, count = 0 } = parseReward(content);
      counts.set(Number(item), (counts.get(Number(item)) ?? 0) + count);
    }
    return counts;
  }

  private getFirstShowData(chapter: number) {
    if (chapter === this.currentChapter) return this.firstShowData;
    return chapter === this.currentMineChapter ? this.firstShowMineData : undefined;
  }

  private getStepStates(chapter: number): StepState[] {
    const steps = getChapterRecords().get(chapter)?.taskStats.values() ?? [];
    return steps.map(({ Status }) => Status);
  }
}

export const FundManager = new FundManagerClass();

bus.setModule("FundManager", FundManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    FundManager: FundManagerClass;
  }
}
