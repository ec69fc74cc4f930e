import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Log } from "#scripts/client_core/reports/log";
import { Const } from "#scripts/global/definitions/const2";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { getGradeImagePath, getItemRow, getTilePath } from "./item_rows";
import { RewardBase } from "./reward_base";

/** Items whose count is always shown in full. */
const EXACT_COUNT_ITEMS: readonly number[] = [GEM_ID, Const.ITEMS.Cookie];

/** Qualities of items. Each has its own tile. */
const TILE_NUMBERS = [1, 2, 3, 4, 5, 6, 7, 8];

/** A reward: the item on a tile for its quality, with its count and level. */
@component("reward_item")
export class RewardItem extends RewardBase {
  static readonly resPath: string = "prefab/common/reward_item";

  @ncg({ path: "quality_role", type: "Sprite" }) grade: Sprite;
  @ncg({ path: "level", type: "Label" }) levelLabel: Label;
  @ncg("level_tag") levelTag: Node;

  /** Returns the images to load in advance: all tiles and the gem, because many rewards are gems. */
  static getImagesToPreload() {
    return [...TILE_NUMBERS.map(getTilePath), GF.getLocalItemPath(GEM_ID)];
  }

  protected get sprites() {
    return [this.quality, this.icon, this.grade];
  }

  override fresh() {
    super.fresh();
    this.updateCount();
  }

  protected showIcon() {
    GF.setTexture(this.icon, GF.getLocalItemPath(this.itemId));
  }

  protected showQuality() {
    this.showImage(this.quality, getTilePath(getItemRow(this.itemId)?.quality));
  }

  protected showRikeQuality() {
    const path = this.isRole ? getGradeImagePath(this.itemId) : undefined;
    this.grade.node.active = path !== undefined;
    if (path) this.showImage(this.grade, path);
  }

  updateCount() {
    const { itemId, count, countLabel } = this;
    const isShown = this.showCount && count >= 1;
    const text = EXACT_COUNT_ITEMS.includes(itemId) ? String(count) : Util.formatNumber(count);
    countLabel.text = isShown ? text : "";
  }

  protected updateLevel() {
    this.levelTag.active = this.level >= 1;
    this.levelLabel.text = this.level < 1 ? "" : this.level;
  }

  /** Shows an image, unless the cell shows another item by the time it has loaded. */
  private showImage(sprite: Sprite, path: string) {
    const { itemId } = this;
    GF.setTexture(sprite, path, undefined, () => {
      if (!this.isAlive) return false;
      if (this.itemId !== itemId) Log.e(this._TAG, "itemId not same!");
      return this.itemId === itemId;
    });
  }
}
