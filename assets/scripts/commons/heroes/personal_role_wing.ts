import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GF } from "#scripts/global/definitions/global_functions";

export interface WingData {
  /** 0 or undefined for no wing. */
  itemId?: number;
  /** Number of stars, which only senior wings have. */
  star?: number;
  /** Level, which only other wings have. */
  wingLv?: number;
  isShowLock?: boolean;
}

interface WingParam {
  data?: WingData;
  clickCall?: (cell: PersonalRoleWing) => void;
}

/** The wings of a gloop, among its equipment. */
@component("personal_role_wing")
export class PersonalRoleWing extends BaseComponent {
  static readonly resPath = "prefab/hall/personal/role/wing_item";

  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "quality.icon", type: "Sprite" }) icon: Sprite;
  @ncg("quality.level:lab") level: Label;
  @ncg("lock") lock: Node;
  @ncg("starContent") stars: Node;
  @ncg("redpoint") redpoint: Node;
  private param: WingParam = {};

  override onLoad() {
    super.onLoad();
    showBadge(this.redpoint, RedDotKey.Wing);
  }

  initItem(param: WingParam) {
    this.param = param;
    this.draw();
  }

  @ccg("btn")
  onClick() {
    this.param.clickCall?.(this);
  }

  private draw() {
    const { itemId, star, wingLv, isShowLock = false } = this.param.data ?? {};
    for (const sprite of [this.quality, this.icon]) GF.setSpriteFrame(sprite, undefined);
    if (itemId) {
      GF.setTexture(this.icon, GameDataGoods.getItemIconPath(itemId));
      GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(itemId));
    }
    this.stars.active = star !== undefined;
    for (const [slot, starNode] of this.stars.children.entries())
      GF.setNodeGray(starNode, slot >= (star ?? 0));
    this.lock.active = isShowLock;
    this.level.text = wingLv ? `i18n_748(${wingLv})` : "";
  }
}

export { PersonalRoleWing as default };
