import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { BBQ_state } from "#scripts/game_data/rules/territory_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { TerritoryManager } from "./gamedata_territory";
import { BBQ_state_txt } from "./territory_const";
import { type BBQ, getOwnId, type Member } from "./territory_lands";

/** Seconds until a barbecue whose time is up is requested again. Doubled with each request. */
const MIN_RETRY_SECONDS = 1;
/** Maximum number of seconds between two requests for a barbecue whose time is up. */
const MAX_RETRY_SECONDS = 30;

/** The barbecue of a camp: the food on the grill, and the time left. */
@component("territory_grill")
export class TerritoryGrill extends BaseComponent {
  @ncg("bbq") plate: Node;
  @ncg({ path: "bbq.bbq_name:lab", type: "Label" }) nameLabel: Label;
  @ncg({ path: "bbq_spine:ske", type: "Skeleton" }) figure: Skeleton;
  @ncg("bbq_spine:ske.tip_qipaoRoot") invitation: Node;
  @ncg("bbq_time") clock: Node;
  @ncg({ path: "bbq_time.occupy:lab", type: "Label" }) timeLabel: Label;
  @ncg("func_lock.bbq") lock: Node;
  @ncg("spine_view") defenders: Node;
  @ncg("btn_bbq") button: Node;
  private bbq: BBQ | undefined = undefined;
  private isOther = false;
  private retrySeconds = MIN_RETRY_SECONDS;

  get isShown() {
    return this.figure.node.active;
  }

  showLand({ BBQ: bbq }: Member, isOther: boolean, isOpen: boolean) {
    this.isOther = isOther;
    this.stopTimer(this.tick);
    this.lock.active = !isOpen;
    for (const node of [this.plate, this.defenders, this.button, this.figure.node]) node.active = isOpen;
    this.clock.active = false;
    if (isOpen) this.showBarbecue(bbq);
  }

  override onDisable() {
    super.onDisable();
    this.unschedule(this.notifyBarbecueChanged);
  }

  override onEnable() {
    super.onEnable();
    if (this.bbq) this.setTimer(1, this.tick);
  }

  @ccg("func_lock.bbq.lock:but")
  onClickLock() {
    if (!this.isOther) GF.showTip(SystemLock.getDesc(SystemTargetType.LandMeat));
  }

  private showBarbecue(bbq: BBQ) {
    const { State, Type, PlayerUid, ClaimTime } = bbq;
    const hasFood = State > BBQ_state.empty;
    if (ClaimTime !== this.bbq?.ClaimTime) this.retrySeconds = MIN_RETRY_SECONDS;
    this.bbq = ClaimTime ? bbq : undefined;
    this.nameLabel.text = hasFood ? BBQ_state_txt[Type] : "i18n_444";
    this.figure.play(hasFood ? `${Type}` : "kong", { loop: true });
    this.invitation.active = State === BBQ_state.unoccupied && !TerritoryManager.selfBBQInfo?.get(Type);
    if (State === BBQ_state.unclaimed && PlayerUid !== getOwnId()) {
      this.bbq = undefined;
      this.figure.node.active = false;
    }
    if (this.bbq) this.setTimer(1, this.tick);
  }

  private tick() {
    const { ClaimTime = 0, State = BBQ_state.uninit } = this.bbq ?? {};
    const secondsLeft = (ClaimTime - ServerTime.getServerTimeMS()) / 1000;
    this.clock.active = secondsLeft > 0 && State > BBQ_state.empty;
    this.timeLabel.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
    if (secondsLeft > 0) return;
    this.stopTimer(this.tick);
    this.scheduleOnce(this.notifyBarbecueChanged, this.retrySeconds);
    this.retrySeconds = Math.min(MAX_RETRY_SECONDS, 2 * this.retrySeconds);
  }

  /**
   * Reloads the barbecue after its time is up. The first requests follow each other quickly, because the
   * server may need a moment to finish it. Later ones are slow, because a finished barbecue can stay for
   * hours.
   */
  private notifyBarbecueChanged() {
    Notifier.trigger(GameEventType.TERRITORY_BBQ_UPDATE);
  }
}
