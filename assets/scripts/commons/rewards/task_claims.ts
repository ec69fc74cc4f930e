import type { Point } from "#engine/geometry";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { once } from "#scripts/protocol/once";
import { sendRequest } from "#scripts/protocol/send_request";
import type { ClaimAnswer } from "./task_fly_anim";

type Claim = (taskId: number) => Promise<ClaimAnswer | undefined>;

/** Returns undefined if nothing was paid. Cells are reused, so repeated claims are detected by task ID. */
const claimBy = (road: Claim) => async (taskId: number) => {
  const answer = await once(`task ${taskId}`, () => road(taskId));
  const isPaid = answer && !answer.Code && Object.keys(answer.Rewards ?? {}).length > 0;
  return isPaid ? answer : undefined;
};

/** A refusal is shown by the general error message. */
export const claimTask = claimBy((TaskId) => sendRequest("TaskGetReward", { TaskId }));

const watchAd = claimBy((taskId) => ButtonEventInterface.btnClickEvent(FUNCID.DAILY_TASK, taskId));

/** Shows the ad first, unless the player is exempt, and says why there is no reward. */
export const claimTaskByAd = (taskId: number) => watchAd(taskId).catch(showRefusal);

/** Lets the reward fly from the position where it was shown. */
export function showTaskReward(answer: ClaimAnswer | undefined, worldPos: Point) {
  if (answer)
    notifyOrShow(() => showRewards(answer.Rewards), GameEventType.TASK_DAILY_REWARD, answer, worldPos);
}
