import type { Point } from "#engine/geometry";
import { ButtonEventInterface, tellRefusal } from "#scripts/game_data/button_event_behavior";
import { handOver, showRewards } from "#scripts/game_data/show_rewards";
import { FUNCID } from "#scripts/global/facts/game_enums";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask } from "#scripts/protocol/ask";
import { once } from "#scripts/protocol/once";
import type { ClaimAnswer } from "./task_fly_anim";

type Claim = (taskId: number) => Promise<ClaimAnswer | undefined>;

/** Returns undefined if nothing was paid. Cells are reused, so repeated claims are detected by task ID. */
const claimBy = (road: Claim) => async (taskId: number) => {
  const answer = await once(`task ${taskId}`, () => road(taskId));
  const isPaid = answer && !answer.Code && Object.keys(answer.Rewards ?? {}).length > 0;
  return isPaid ? answer : undefined;
};

/** A refusal is shown by the general error message. */
export const claimTask = claimBy((TaskId) => ask("TaskGetReward", { TaskId }));

const watchAd = claimBy((taskId) => ButtonEventInterface.btnClickEvent(FUNCID.DAILY_TASK, taskId));

/** Shows the ad first, unless the player is exempt, and says why there is no reward. */
export const claimTaskByAd = (taskId: number) => watchAd(taskId).catch(tellRefusal);

/** Lets the reward fly from the position where it was shown. */
export function showTaskReward(answer: ClaimAnswer | undefined, worldPos: Point) {
  if (answer) handOver(() => showRewards(answer.Rewards), GameEventType.TASK_DAILY_REWARD, answer, worldPos);
}
