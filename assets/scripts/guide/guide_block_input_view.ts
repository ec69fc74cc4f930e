import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { GuideEntity } from "./guide_entity";

/**
 * Maximum seconds for which touches are blocked, unless the step has its own value. A list may need that long
 * to fill.
 */
const MAX_BLOCK_SECONDS = 1;

/** Blocks the player's touches while a forced step is waiting for its target. */
@component("guide_block_input_view")
export class GuideBlockInputView extends BaseView {
  static readonly resPath = "prefab/guide/guide_block_input_view";

  @ncg("win_node.block_input") blocker: Node;

  showGuideBlockInput({ row }: GuideEntity) {
    this.blocker.active = true;
    this.scheduleOnce(this.hideGuideBlockInput, row.blockInputTime ?? MAX_BLOCK_SECONDS);
  }

  hideGuideBlockInput() {
    this.unschedule(this.hideGuideBlockInput);
    this.blocker.active = false;
  }
}
