import { isOffered, SHARE_TASK, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { TaskConst } from "#scripts/game_data/task_const";

const { TaskState } = TaskConst;

/** Claimable tasks first, claimed ones last. */
const STATE_ORDER = [TaskState.Completed, TaskState.Activated, TaskState.Received];

/** The daily tasks in the order in which they are shown, and the state of each when they were last sorted. */
export class DailyTaskList {
  tasks: TaskRow[] = [];
  private states = new Map<number, number>();
  private sizes = "";

  /** Sorts the tasks. Returns whether the list has changed visibly. */
  sort() {
    const offered = Object.values(GameDataTask.getDailyTasks()).filter(isOffered);
    this.states = new Map(offered.map(({ ID }) => [ID, GameDataTask.getDailyTaskState(ID)]));
    const groups = STATE_ORDER.map((state) => offered.filter(({ ID }) => this.states.get(ID) === state));
    for (const group of groups) group.sort((a, b) => a.ID - b.ID);
    groups[1].sort((a, b) => Number(b.typeId === SHARE_TASK) - Number(a.typeId === SHARE_TASK));
    const tasks = groups.flat().filter(isRunning);
    const sizes = groups.map(({ length }) => length).join();
    const isChanged = sizes !== this.sizes || tasks.map(getId).join() !== this.tasks.map(getId).join();
    this.tasks = tasks;
    this.sizes = sizes;
    return isChanged;
  }

  /** Whether a task of the list has been completed or claimed since the last `sort`. */
  hasMoved(id: number) {
    const previousState = this.states.get(id);
    return previousState !== undefined && previousState !== GameDataTask.getDailyTaskState(id);
  }
}

const getId = ({ ID }: TaskRow) => ID;

const isRunning = ({ actId, actChildId }: TaskRow) => !actId || GameDataTask.checkInTime(actId, actChildId);
