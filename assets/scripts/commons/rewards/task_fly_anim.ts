import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseRewards, type Rewards } from "#scripts/global/items/reward_entry";
import { FlyAnim, FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";

/** Maximum number of icons per item. */
const MAX_ICONS = 8;

export interface ClaimResponse {
  Code?: number;
  Rewards?: Rewards;
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    ClaimAnswer: ClaimResponse;
  }
}

/** Lets the rewards of a claimed task fly to their counters. */
@component("task_fly_anim")
export class TaskFlyAnim extends BaseComponent {
  /** Shows the rewards of a claim. Also called for refused claims, which bring none. */
  onResTaskGetReward({ Code, Rewards }: ClaimResponse, parent: Node | undefined, worldPos: Point) {
    const items = parseRewards(Rewards);
    if (Code || !parent?.isValid || items.length === 0) return;
    const layer = GF.addScriptComponent(parent, FlyAnim);
    // Let items without a counter fly off the top of the screen.
    const offScreen = { x: 0, y: game.visibleSize.height / 2 + 60 };
    for (const { item, count = 0 } of items) {
      const itemId = Number(item);
      const goal = FlyAnimCtr.targetPosMap[itemId] ?? offScreen;
      layer.playWithScale(FlyAnimType.Small, itemId, Math.min(count, MAX_ICONS), worldPos, goal);
    }
    AudioHelper.playEffect("sounds/fly_reward");
  }
}
