import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { claimCard } from "#scripts/commons/shop/claim";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { PrivilegeCardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { setButtonImage } from "#scripts/global/widgets/button_look";
import { PopUp } from "#scripts/global/windows/pop_up";
import DrawCard, { CARD_ID } from "./gamedata_draw_role_privilege_card";

/** Sells the card that gives tickets for gloop draws, and lets its owner claim the daily tickets. */
@component("draw_role_privilege_card_window")
export class DrawRolePrivilegeCardWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_privilege_card_window";

  override animType = AnimationType.None;
  override displayType = DisplayType.FullCover;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.reward") immediateRewards: Node;
  @ncg("window.reward_day") dailyRewards: Node;
  @ncg("window.leftcount") remainingRow: Node;
  @ncg("window.leftcount.count:lab") remainingLabel: Label;
  @ncg({ path: "window.buyPass", type: "Button" }) button: Button;
  @ncg("window.buyPass.face.label:lab") buttonText: Label;
  @ncg("window.buyPass.redpoint") badge: Node;
  private readonly card = DrawCard.getPrivilegeCardCfgById(CARD_ID);
  private readonly product = ShopData.getProductInfo(this.card?.productId ?? "");
  private status = PrivilegeCardStatus.none;

  override onLoad() {
    super.onLoad();
    this.title.text = this.product?.displayName ?? "";
    showContents(this.immediateRewards, this.product?.content ?? []);
    showContents(this.dailyRewards, this.card?.content.split(",") ?? []);
    this.updateView();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.updateView, this);
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.updateView, this);
    DrawCard.markSeen();
  }

  @ccg("window.buyPass")
  onClickButton() {
    if (this.card && this.status === PrivilegeCardStatus.canTake) void claimCard(this.card.type);
    if (this.product && this.status === PrivilegeCardStatus.canBuy) GF.gamePay(this.product);
  }

  private updateView() {
    this.status = DrawCard.getDrawRolePrivilegeCardStatus(CARD_ID);
    this.badge.active = this.status === PrivilegeCardStatus.canTake;
    this.button.interactable =
      this.status === PrivilegeCardStatus.canTake || this.status === PrivilegeCardStatus.canBuy;
    setButtonImage(
      this.button,
      `images/kit/button_${this.status === PrivilegeCardStatus.canBuy ? "orange" : "green"}`,
    );
    this.buttonText.text = this.getButtonText();
    this.remainingRow.active = this.status !== PrivilegeCardStatus.canBuy;
    const days = this.card && DrawCard.getLeftRewardMsg(this.card);
    this.remainingLabel.text = `i18n_1183:i18n_1074(${days ?? 0})`;
  }

  private getButtonText() {
    if (this.status === PrivilegeCardStatus.canTake) return "i18n_201";
    return this.status === PrivilegeCardStatus.canBuy && this.product
      ? ShopData.getProductShowPrice(this.product)
      : "i18n_210";
  }
}

/** Shows items, and below them a line with the name and count of each. */
function showContents(section: Node, content: readonly string[]) {
  const parent = section.getChildByName("items") as Node;
  RewardItemFactory.createItems(content, { parent, showCount: false });
  const textLabel = section.getChildByName("count:lab")?.getComponent("Label") as Label;
  textLabel.text = content.map((reward) => DrawCard.getDes(reward)).join("\n");
}

export { DrawRolePrivilegeCardWindow as default };
