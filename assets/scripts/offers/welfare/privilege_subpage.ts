import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { PrivilegeCard } from "#scripts/commons/shop/gamedata_privilege_cards";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PrivilegeCardDescContent } from "./privilege_card_desc_content";

/**
 * Base class for the tabs of the privilege page: the offer, a green button to buy and a yellow one to claim.
 */
export class PrivilegeSubpage extends BaseView {
  @ncg({ path: "privilegeCard", comp: PrivilegeCardDescContent, type: PrivilegeCardDescContent })
  privilegeCard: PrivilegeCardDescContent;
  @ncg({ path: "green:but", type: "Node" }) greenButton: Node;
  @ncg("green:but.face.label:lab") greenText: Label;
  @ncg({ path: "yellow:but", type: "Node" }) yellowButton: Node;
  @ncg("yellow:but.face.label:lab") yellowText: Label;
  @ncg("yellow:but.redpoint") redpoint: Node;
  @ncg("discount") discount: Node;
  /** The tab's card. Undefined on the tab of the free gift. */
  cfg: PrivilegeCard | undefined = undefined;
  curState = PrivilegeCardStatus.none;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.onUpdate, this);
  }

  override onEnable() {
    super.onEnable();
    this.updateView();
  }

  initView(cfg?: PrivilegeCard) {
    this.cfg = cfg;
    this.updateView();
  }

  updateView() {}

  /** `price` is the text of the green button while the offer can be bought. */
  protected showButtons(price = "") {
    const { canBuy, canTake, hasTaken } = PrivilegeCardStatus;
    const isOwned = this.curState === canTake || this.curState === hasTaken;
    const isWaiting = this.curState === canTake;
    this.greenButton.active = !isOwned;
    this.yellowButton.active = isOwned;
    this.greenText.text = this.curState === canBuy ? price : "i18n_988";
    this.yellowText.text = isWaiting ? "i18n_201" : "i18n_210";
    this.redpoint.active = isWaiting;
    GF.setNodeGray(this.greenButton, this.curState !== canBuy, true);
    GF.setNodeGray(this.yellowButton, !isWaiting, true);
  }

  private onUpdate() {
    if (this.node.activeInHierarchy) this.updateView();
  }
}
