import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { GuideEntity } from "./guide_entity";

/** A list may need so long to fill; longer nobody waits without a word. */
const LONGEST = 1;

/** Keeps the player's touches off for the moment in which a forced step looks for its target. */
@component("guide_block_input_view")
export class GuideBlockInputView extends BaseView {
  static readonly resPath = "prefab/guide/guide_block_input_view";

  @ncg("win_node.block_input") blocker: Node;

  showGuideBlockInput({ row }: GuideEntity) {
    this.blocker.active = true;
    this.scheduleOnce(this.hideGuideBlockInput, row.blockInputTime ?? LONGEST);
  }

  hideGuideBlockInput() {
    this.unschedule(this.hideGuideBlockInput);
    this.blocker.active = false;
  }
}
