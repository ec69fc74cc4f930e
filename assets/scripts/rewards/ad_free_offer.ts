import type { Node } from "#engine/node";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

const OFFER_VIEW = "ad_privilege_card_jump_view";

/** Offers the card that removes all ads. Following the offer closes the window. */
export function offerAdFreeCard(parent: Node, close: () => void) {
  if (parent.children.length === 0) UIUtils.addView(OFFER_VIEW, parent, { callback: close });
}
