import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItem } from "#scripts/global/items/reward_item";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import draw from "./gamedata_draw_role_legend";

const LEGENDS_PER_ROW = 5;

/** Whether an item is selected that the draw doesn't guarantee yet. */
const isOtherLegend = (item: number | null): item is number =>
  item !== null && item !== draw.getEquipRewardId();

/** Lets the player choose the legend that the draw guarantees. */
@component("draw_role_legend_selecte_window")
export class DrawRoleLegendSelectWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_legend_select_window";

  override animType = AnimationType.None;

  @ncg("window.target") target: Node;
  @ncg({ path: "window.target.reward_item", comp: RewardItem, type: RewardItem }) icon: RewardItem;
  @ncg("window.target.name:lab") nameLabel: Label;
  @ncg("window.target.guarantee.count:lab") guaranteeLabel: Label;
  @ncg("window.empty") emptyHint: Node;
  @ncg({ path: "window.confirm:but", type: "Button" }) confirmButton: Button;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.DrawRoleLegendRewardSelect, this.showTarget, this);
  }

  override onShow() {
    // Discard a selection from an earlier visit that was never confirmed.
    draw.selectedItem = draw.getEquipRewardId() ?? null;
    this.list.createCellListByData(GF.getTableViewList(draw.getLegendDrawCfgs(), LEGENDS_PER_ROW));
    this.showTarget();
  }

  @ccg("window.target.details:but")
  onClickDetails() {
    const gloop = GameDataRole.getDataByItemId(draw.selectedItem ?? 0);
    if (gloop) openWindow("personal_role_pop_window", { roleId: gloop.ID });
  }

  @ccg("window.confirm:but")
  async onClickConfirm() {
    const { selectedItem } = draw;
    if (!isOtherLegend(selectedItem)) return;
    const response = await draw.requestSetLegendReward(selectedItem);
    if (!response || response.Code) return;
    GF.showTip("i18n_13582");
    if (this.isAlive && draw.selectedItem === selectedItem) this.close();
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  private showTarget() {
    const { selectedItem } = draw;
    this.target.active = selectedItem !== null;
    this.emptyHint.active = selectedItem === null;
    setButtonReady(this.confirmButton, isOtherLegend(selectedItem));
    if (selectedItem === null) return;
    this.icon.init({ data: { item: selectedItem, count: 0 }, noClick: true });
    const { name = "" } = ConfigLoad.ItemConfigData.getItemInfo(selectedItem) ?? {};
    this.nameLabel.text = `i18n_13593(${name})`;
    this.guaranteeLabel.text = `${draw.getGuaranteeCnt(selectedItem)}`;
  }
}
