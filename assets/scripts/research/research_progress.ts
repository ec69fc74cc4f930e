import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getFinishPrice, MINUTES_PER_AD_ROW } from "#scripts/game_data/rules/research_prices";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonCountdown } from "#scripts/global/widgets/common_countdown";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendMessage } from "#scripts/protocol/send_message";
import { sendRequest } from "#scripts/protocol/send_request";
import gamedata_research from "./gamedata_research";

/** The current research: the time left, and two ways to shorten it. */
@component("research_progress")
export class ResearchProgress extends BaseComponent {
  @ncg("clock") clock: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("time:lab") timeLabel: Label;
  @ncg({ path: "time:lab", type: "common_countdown" }) countdown: CommonCountdown;
  @ncg("btn_finish") finishButton: Node;
  @ncg("btn_finish.face.cost.cost:lab") priceLabel: Label;
  @ncg("btn_ad") adButton: Node;
  @ncg("btn_ad.face.skip:lab") skipLabel: Label;
  @ncg("btn_ad.face.count:lab") countLabel: Label;
  @ncg("btn_ad.face.video") adIcon: Node;
  /** Whether there is research with time left. */
  isShown = false;

  override onLoad() {
    super.onLoad();
    // Update the ad button, because a new day brings new ads.
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.showAd, this);
  }

  refresh() {
    this.initParse();
    const { CurResearchNodeId: id } = GameDataPlayer.getGamePlayer().ResearchManager;
    // Round up, because the server doesn't settle research before it is over.
    const end = Math.ceil(gamedata_research.getEndTime() / TIME_ONE_SEC);
    this.countdown.stop();
    tweens.stopTarget(this.clock);
    this.isShown = id !== 0 && end > ServerTime.getServerTime();
    this.node.active = this.isShown;
    if (!this.isShown) return;
    this.nameLabel.text = gamedata_research.getTechCircleName(id);
    this.showAd();
    tween(this.clock)
      .forever(tween(this.clock).by(1, { angle: -360 }))
      .start();
    this.countdown.init(end, (secondsLeft) => this.showTime(secondsLeft));
  }

  private showTime(secondsLeft: number) {
    this.timeLabel.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    const price = getFinishPrice(ConfigLoad.GlobalConfigData, secondsLeft);
    const isEnough = GameDataPlayer.getItemCount(GEM_ID) >= price;
    this.priceLabel.text = price;
    this.priceLabel.color = isEnough ? palette.white : palette.brightRed;
    GF.setNodeGray(this.finishButton, !isEnough);
    // Let the server settle research whose time is up. The time left may be negative, because the device may
    // have been asleep at the exact end.
    if (secondsLeft <= 0) sendMessage("ResearchCenterOpen");
  }

  private showAd() {
    const { cnt, maxCnt, freeTag } = ButtonEventInterface.getBtnAdStatus(FUNCID.MINE_SCIENCE_QUICKEN);
    this.skipLabel.text = `i18n_954(${ConfigLoad.GlobalConfigData.getInt(MINUTES_PER_AD_ROW)})`;
    this.countLabel.text = `（${maxCnt - cnt}/${maxCnt}）`;
    this.adIcon.active = !freeTag;
    GF.setNodeGray(this.adButton, cnt >= maxCnt, true);
  }

  /**
   * Pays to complete the research immediately. The server calculates the price. Ignored until an ad that the
   * player has started is over, so that they don't pay for time that the ad removes.
   */
  @ccg("btn_finish")
  onClickFinish() {
    const { CurResearchNodeId: NodeId } = GameDataPlayer.getGamePlayer().ResearchManager;
    if (NodeId) void runExclusively(this, () => sendRequest("ResearchCompleteNow", { NodeId }));
  }

  /** Shortens the research for an ad. The reward arrives as a new end time. */
  @ccg("btn_ad")
  onClickAd() {
    return runExclusively(this, async () => {
      await ButtonEventInterface.btnClickEvent(FUNCID.MINE_SCIENCE_QUICKEN).catch(showRefusal);
      if (this.isAlive) this.refresh();
    });
  }
}
