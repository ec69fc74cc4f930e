import type { Point } from "#engine/geometry";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import type { ClaimResponse } from "./task_fly_anim";

type Claim = (taskId: number) => Promise<ClaimResponse | undefined>;

/**
 * Returns a function that claims a task's reward, and resolves to undefined if there was none. Cells are
 * reused, so repeated claims are detected by task ID.
 */
const createClaim = (send: Claim) => async (taskId: number) => {
  const response = await runExclusively(`task ${taskId}`, () => send(taskId));
  const isPaid = response && !response.Code && Object.keys(response.Rewards ?? {}).length > 0;
  return isPaid ? response : undefined;
};

/** Claims the reward of a task. If the server refuses, the general error message says so. */
export const claimTask = createClaim((TaskId) => sendRequest("TaskGetReward", { TaskId }));

const claimAfterAd = createClaim((taskId) => ButtonEventInterface.btnClickEvent(FUNCID.DAILY_TASK, taskId));

/**
 * Claims the reward of a task after an ad, which exempt players don't have to watch. If there is no reward, a
 * tip says why.
 */
export const claimTaskByAd = (taskId: number) => claimAfterAd(taskId).catch(showRefusal);

/**
 * Lets the reward fly from `worldPos` to its counter. If the player has left the list of tasks, shows it in a
 * window.
 */
export function showTaskReward(response: ClaimResponse | undefined, worldPos: Point) {
  if (response)
    notifyOrShow(() => showRewards(response.Rewards), GameEventType.TASK_DAILY_REWARD, response, worldPos);
}
