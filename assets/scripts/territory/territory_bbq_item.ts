import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { sendRequest } from "#scripts/protocol/send_request";
import { claimBarbecue } from "./claim_barbecue";
import { TerritoryManager } from "./gamedata_territory";
import { BBQ_state_txt } from "./territory_const";
import { type BBQ, getOwnId } from "./territory_lands";

/** A barbecue of one size: the player waits for it, can claim it, has lost it, or can search for one. */
@component("territory_bbq_item")
export class TerrioryBBQItem extends BaseComponent {
  @ncg("rec_bg") claimMark: Node;
  @ncg("rec_search") searchMark: Node;
  @ncg({ path: "bbq_name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "bbq_time", type: "Label" }) timeLabel: Label;
  @ncg("redpoint") redpoint: Node;
  @ncg({ list: "types.type_[1-3]" }) dishes: Node[];
  private type = 0;
  private bbq: BBQ | undefined = undefined;

  init(type: number, bbq: BBQ | undefined) {
    this.type = type;
    this.bbq = bbq;
    const isDone = bbq?.State === BBQ_state.unclaimed;
    for (const [index, dish] of this.dishes.entries()) dish.active = index + 1 === type;
    this.nameLabel.text = bbq ? BBQ_state_txt[type] : "";
    this.claimMark.active = isDone;
    this.searchMark.active = !bbq;
    this.redpoint.active = isDone || !bbq;
    this.stopTimer(this.tick);
    if (bbq) this.setTimer(1, this.tick);
    else this.timeLabel.text = "i18n_13170";
  }

  @ccg("")
  async onClick() {
    const { type, bbq } = this;
    if (!bbq) return TerritoryManager.domainRandomBBQ(type);
    if (this.claimMark.active) return claimBarbecue(type);
    if (bbq.State === BBQ_state.robbed) {
      sendRequest("DomainDelRobBBQ", { Type: type });
      Notifier.trigger(GameEventType.TERRITORY_BBQ_UPDATE);
      return TerritoryManager.gotoOtherTerritory(bbq.PlayerUid);
    }
    if (bbq.PlayerUid !== getOwnId()) return TerritoryManager.gotoOtherTerritory(bbq.PlayerUid);
    return undefined;
  }

  private tick() {
    const { ClaimTime = 0, State } = this.bbq ?? {};
    const secondsLeft = (ClaimTime - ServerTime.getServerTimeMS()) / 1000;
    const isRobbed = State === BBQ_state.robbed;
    if (isRobbed) this.timeLabel.text = BBQ_state_txt[BBQ_state.robbed];
    else this.timeLabel.text = secondsLeft > 0 ? TimeUtils.getFormatTime(secondsLeft) : "i18n_997";
    if (secondsLeft > 0 && !isRobbed) return;
    // Show that the barbecue can be claimed, although the server may need a moment longer to notice.
    this.claimMark.active = !isRobbed;
    this.stopTimer(this.tick);
  }
}
