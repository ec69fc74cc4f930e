import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { showItems } from "#scripts/commons/goods/show_items";
import { Const } from "#scripts/global/definitions/const2";
import journey from "./tiangong_data";
import { TianGongFightResult } from "./tiangong_fight_result";

/** Kind of the limited offers for floors of the journey. */
const JOURNEY_OFFER_KIND = 20;

/** Shown after a won floor. */
@component("tiangong_fight_result_win")
export class TianGongFightResultWin extends TianGongFightResult {
  static readonly resPath = "prefab/hall/activity/tiangong/tiangong_fight_result_win";

  @ncg("window.items") items: Node;

  override onShow() {
    super.onShow();
    AudioHelper.playEffect(Const.Music.Complete);
    showItems(this.items, journey.getRewardByLevel(journey.shownLevel));
    // Show the offer for the journey now, because no offers open during its fights.
    getFeature("gamedata_time_limit").checkGiftPop(JOURNEY_OFFER_KIND);
  }

  @ccg("window.next:but")
  onClickNext() {
    this.fight();
  }
}
