import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/definitions/global_functions";
import { MountConst } from "./mount_facts";

const ENOUGH_COLOR = "#39E005";
const TOO_FEW_COLOR = "#F72025";
const NORMAL_COLOR = "#FFFFFF";

/** What a cell shows of a mount, or of an item that mounts need. Missing fields stay hidden. */
export interface MountItemData {
  itemId?: number;
  star?: number;
  count?: number;
  /** Required number, shown next to `count`. */
  needCnt?: number;
  isShowLock?: boolean;
}

export interface MountItemParam {
  data: MountItemData;
  clickCall?: (item: MountItem) => void;
}

@component("mount_item")
export class MountItem extends BaseComponent {
  static readonly resPath = "prefab/hall/mount/mount_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "type", type: "Sprite" }) type: Sprite;
  @ncg("stars") stars: Node;
  @ncg("countNd") countNd: Node;
  @ncg("countNd.count:lab") countLabel: Label;
  @ncg("lock") lock: Node;
  params: MountItemParam = { data: {} };

  get data() {
    return this.params.data;
  }

  get itemId() {
    return this.data.itemId;
  }

  initItem(params: MountItemParam) {
    this.params = params;
    this.fresh();
  }

  fresh() {
    const { itemId, star, isShowLock = false } = this.data;
    for (const sprite of [this.quality, this.icon]) GF.setSpriteFrame(sprite, undefined);
    if (itemId) {
      GF.setTexture(this.icon, GameDataGoods.getItemIconPath(itemId));
      GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(itemId));
    }
    const type = itemId ? getFeature("GameDataMount").getMountEquipType(itemId) : null;
    this.type.node.active = type !== null;
    if (type !== null) GF.setTexture(this.type, MountConst.typePath + type);
    this.stars.active = star !== undefined;
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < (star ?? 0);
    this.showCount();
    this.lock.active = isShowLock;
  }

  private showCount() {
    const { count, needCnt } = this.data;
    this.countNd.active = count !== undefined;
    if (count === undefined) return;
    this.countLabel.text = needCnt ? `${count}/${needCnt}` : count;
    this.countLabel.color = !needCnt ? NORMAL_COLOR : count >= needCnt ? ENOUGH_COLOR : TOO_FEW_COLOR;
  }

  @ccg("btn")
  onClick() {
    this.params.clickCall?.(this);
  }
}
