import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showTickets } from "./journey_tickets";
import journey from "./tiangong_data";

/** Outcome of the last fight, shown over the list of all floors. */
export abstract class TianGongFightResult extends PopUp {
  @ncg("window.floor:lab") floorLabel: Label;
  @ncg("window.tickets.icon:spr") ticketIcon: Sprite;
  @ncg("window.tickets.count:lab") ticketCountLabel: Label;

  override onShow() {
    this.floorLabel.text =
      ConfigLoad.WestJourneyRewardsConfigData.getField(journey.shownLevel, "DNTGName") ?? "";
    showTickets(this.ticketIcon, this.ticketCountLabel);
  }

  @ccg("window.sure:but")
  onClickSure() {
    this.close();
  }

  /** Starts the next fight, which closes all windows. */
  protected fight() {
    void journey.requestFightRecord();
  }
}
