import type { Point } from "#engine/geometry";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { once } from "#scripts/protocol/once";
import { sendRequest } from "#scripts/protocol/send_request";
import type { ClaimAnswer } from "./task_fly_anim";

type Claim = (taskId: number) => Promise<ClaimAnswer | undefined>;

/**
 * Returns a function that claims a task's reward, and resolves to undefined if there was none. Cells are
 * reused, so repeated claims are detected by task ID.
 */
const claimBy = (send: Claim) => async (taskId: number) => {
  const answer = await once(`task ${taskId}`, () => send(taskId));
  const isPaid = answer && !answer.Code && Object.keys(answer.Rewards ?? {}).length > 0;
  return isPaid ? answer : undefined;
};

/** Claims the reward of a task. If the server refuses, the general error message says so. */
export const claimTask = claimBy((TaskId) => sendRequest("TaskGetReward", { TaskId }));

const watchAd = claimBy((taskId) => ButtonEventInterface.btnClickEvent(FUNCID.DAILY_TASK, taskId));

/**
 * Claims the reward of a task after an ad, which exempt players don't have to watch. If there is no reward, a
 * tip says why.
 */
export const claimTaskByAd = (taskId: number) => watchAd(taskId).catch(showRefusal);

/** Lets the reward fly from the position where it was shown. */
export function showTaskReward(answer: ClaimAnswer | undefined, worldPos: Point) {
  if (answer)
    notifyOrShow(() => showRewards(answer.Rewards), GameEventType.TASK_DAILY_REWARD, answer, worldPos);
}
