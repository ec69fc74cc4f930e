import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GameDataWing } from "./gamedata_wing";
import { WingList } from "./wing_list";

/** Lets the player choose the wing to which a senior wing is attached, or detach it. */
@component("personal_wing_senior_preview_window")
export class PersonalWingSeniorPreviewWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/wing/senior/personal_wing_senior_preview_window";

  override displayType = DisplayType.FullCover;
  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.list", type: WingList }) list: WingList;
  @ncg("windowNode.none") none: Node;
  @ncg({ path: "windowNode.btn_detail", type: "Button" }) actionButton: Button;
  @ncg("windowNode.btn_detail.face.label:lab") actionTitle: Label;
  private seniroGroupId = 0;
  private _showGroupId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_WING_ITEM, this.select, this);
    Notifier.listen(GameEventType.ROLE_WING_UPDATE, this.refresh, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.refresh, this);
  }

  override onShow({ seniorGroupId }: { seniorGroupId: number }) {
    this.seniroGroupId = seniorGroupId;
    this.chooseWing();
    this.list.build(GameDataWing.getAllOwnWingData());
    this.onSelect();
  }

  private refresh() {
    if (!this.isShow || !this.node.activeInHierarchy) return;
    this.chooseWing();
    this.list.refresh(GameDataWing.getAllOwnWingData());
    this.onSelect();
  }

  /** Selects the best wing at first, and then keeps the player's choice. */
  private chooseWing() {
    const ownedWings = GameDataWing.getAllOwnWingData();
    const best = Math.max(...Object.keys(ownedWings).map(Number));
    this._showGroupId ||= ownedWings[best]?.[0] ?? 0;
    this.none.active = !this._showGroupId;
    GameDataWing.setShowingGroupId(this._showGroupId);
  }

  private select(groupId: number) {
    this._showGroupId = groupId;
    this.onSelect();
  }

  /** The senior wing that is attached to the selected wing. */
  private get currentSenior() {
    return GameDataWing.getSernorByWingGroupId(this._showGroupId);
  }

  private onSelect() {
    const { currentSenior } = this;
    const isAttached = currentSenior === this.seniroGroupId;
    this.actionTitle.text = !currentSenior ? "i18n_15708" : isAttached ? "i18n_15709" : "i18n_15710";
    this.actionButton.actionKey = isAttached;
    GF.setNodeGray(this.actionButton.node, !this._showGroupId);
  }

  @ccg("windowNode.btn_detail")
  async onClickDetail() {
    const { currentSenior, seniroGroupId, _showGroupId: wing } = this;
    if (!wing) return;
    const SeniorWingId = GameDataWing.getIdBySeniorGroupId(seniroGroupId);
    const isAttached = currentSenior === seniroGroupId;
    const TargetWingId = GameDataWing.getIdByGroupId(wing);
    const response = await (isAttached
      ? sendRequestOnce("SeniorWingUnwear", { SeniorWingId })
      : sendRequestOnce("SeniorWingWear", { SeniorWingId, TargetWingId }));
    if (response?.Code === 0)
      GF.showTip(isAttached ? "i18n_15763" : currentSenior ? "i18n_15764" : "i18n_15762");
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }
}
