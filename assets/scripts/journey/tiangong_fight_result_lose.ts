import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { openWindow } from "#scripts/global/windows/open_window";
import journey from "./tiangong_data";
import { TianGongFightResult } from "./tiangong_fight_result";

/** Shown after a lost floor. The player can try again, watch the fight, or get advice. */
@component("tiangong_fight_result_lose")
export class TianGongFightResultLose extends TianGongFightResult {
  static readonly resPath = "prefab/hall/activity/tiangong/tiangong_fight_result_lose";

  @ccg("window.retry:but")
  onClickRetry() {
    this.fight();
  }

  @ccg("window.playback.inner:but")
  onClickPlayback() {
    journey.playBackFight();
  }

  @ccg("window.train.inner:but")
  onClickTrain() {
    this.close();
    openWindow("fight_result_fail");
  }
}
