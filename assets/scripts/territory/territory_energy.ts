import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { formatMinutes } from "#scripts/client_core/time/minutes_text";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";

const DEFAULT_MAX_ENERGY = 100;
/** Seconds between the end of the countdown and the request for the new amount of energy. */
const REQUEST_DELAY_SECONDS = 1;

/** The player's energy for territory fights, and the time until the next point of energy. */
@component("territory_energy")
export class TerritoryEnergy extends BaseComponent {
  @ncg("top.power") row: Node;
  @ncg({ path: "top.power.brawn:lab", type: "Label" }) amount: Label;
  @ncg({ path: "top.power.countdown:lab", type: "Label" }) countdown: Label;
  /** End of the countdown, in seconds of server time, which goes on while the browser tab is hidden. */
  private endTime = 0;

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.DomainCheckPh, this.onEnergy, this);
  }

  /** Shows the energy, or hides its row. */
  show(isShown: boolean, energy?: number) {
    this.row.active = isShown;
    if (energy !== undefined) this.showAmount(energy);
    if (isShown) this.requestEnergy();
    else this.stopTimers();
  }

  requestEnergy() {
    if (this.row.activeInHierarchy) sendRequest("DomainCheckPh");
  }

  override onDisable() {
    super.onDisable();
    this.stopTimers();
  }

  private get maxEnergy() {
    return ConfigLoad.LandMeatConfigData.getField(1, "energyLimit") ?? DEFAULT_MAX_ENERGY;
  }

  private showAmount(energy: number) {
    this.amount.text = `${energy}/${this.maxEnergy}`;
  }

  private onEnergy({ Code, ph = 0, cdLeft = 0 }: ResponseFields<typeof ClientProtocols.DomainCheckPh>) {
    if (Code || !this.row.activeInHierarchy) return;
    this.stopTimers();
    this.showAmount(ph);
    // Count the first second as passed when the response arrives.
    this.endTime = ServerTime.getServerTime() + cdLeft - 1;
    if (ph >= this.maxEnergy) this.countdown.text = "";
    else this.setTimer(1, this.tick);
  }

  private tick() {
    const secondsLeft = this.endTime - ServerTime.getServerTime();
    if (secondsLeft > 0) {
      this.countdown.text = formatMinutes(secondsLeft);
      return;
    }
    this.stopTimer(this.tick);
    this.scheduleOnce(this.requestEnergy, REQUEST_DELAY_SECONDS);
  }

  private stopTimers() {
    this.stopTimer(this.tick);
    this.unschedule(this.requestEnergy);
  }
}
