import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import type { PartyReward } from "./party_reward_icon";

const TILE_SCALE = 0.86;
const CLAIMED_COLOR = "#9a9a9a";

/**
 * Base of the cells in the lists of level rewards, which run from left to right. Shows a level with its
 * reward.
 */
export abstract class PartyRewardCell extends CommonTableCell {
  @ncg("box:spr") box: Sprite;
  @ncg("btn") button: Node;
  @ncg("item") item: Node;
  @ncg("mask") overlay: Node;
  @ncg("check") check: Node;
  @ncg({ path: "progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("level:lab") level: Label;
  protected row: PartyReward = { reward: "", boxImage: "" };

  protected showReward(row: PartyReward, level: number, isClaimed: boolean) {
    this.row = row;
    const hasBox = row.boxImage !== "";
    this.level.text = `Lv${level}`;
    this.progress.progress = Number(isClaimed);
    this.check.active = isClaimed;
    this.overlay.active = isClaimed && !hasBox;
    this.box.node.active = hasBox;
    this.button.active = hasBox;
    this.item.active = !hasBox;
    RewardItemFactory.putFromParent(this.item);
    if (hasBox) {
      GF.setTexture(this.box, Const.BoxPath + row.boxImage);
      this.box.color = isClaimed ? CLAIMED_COLOR : palette.white;
    } else if (row.reward)
      RewardItemFactory.createItems(row.reward.split(","), { parent: this.item, scale: TILE_SCALE });
  }

  @ccg("btn")
  onClickBox() {
    const { reward, boxImage } = this.row;
    if (!boxImage) return;
    const item = reward.replaceAll(",", ";").replaceAll(":", ",");
    openWindow("com_box_tip_window", { title: "i18n_781", icon_path: Const.BoxPath + boxImage, item });
  }
}
