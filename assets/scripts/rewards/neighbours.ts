import { classNamed } from "#engine/component";
import type { Node } from "#engine/node";
import { bus } from "#scripts/client_core/business";
import { UIUtils } from "#scripts/client_core/ui_utils";

/*
 * What the rewards ask of features that load beside them, or not at all. Each is looked up when it is needed, and
 * missing while its feature is.
 */

export interface AdStatus {
  /** Ads of today, and how many there may be; -1 without a limit. */
  cnt: number;
  maxCnt: number;
  /** Milliseconds until the next one. */
  leftTime: number;
  /** The player gets the reward without a video. */
  freeTag: boolean;
}

interface Ads {
  getBtnAdStatus(place: number): AdStatus;
  /** Fails with the words for the player, or with nothing. */
  btnClickEvent(place: number, argument?: number): Promise<unknown>;
}

const service = <Service>(name: string) => bus.getModule(name as never, false) as Service | undefined;

export const ads = () => service<Ads>("ButtonEventInterface");
export const subscriptions = () => service<{ subSettle(): void }>("gamedata_subscribe");

const AD_FREE_CARD = "ad_privilege_card_jump_view";

/** Offers the card that spares its owner the videos. Whoever follows the offer leaves the window. */
export function offerAdFreeCard(place: Node, close: () => void) {
  if (classNamed(AD_FREE_CARD) && place.children.length === 0)
    UIUtils.addView(AD_FREE_CARD, place, { callback: close });
}
