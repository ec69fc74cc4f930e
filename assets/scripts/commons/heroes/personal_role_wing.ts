import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { Badges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";

export interface WingData {
  /** 0 or left out: no wing. */
  itemId?: number;
  /** Of a senior wing. */
  star?: number;
  /** Of any other. */
  wingLv?: number;
  isShowLock?: boolean;
}

interface WingParam {
  data?: WingData;
  clickCall?: (cell: PersonalRoleWing) => void;
}

/** The wings of a gloop among the things that it wears. */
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
  private badges: Badges;

  override onLoad() {
    super.onLoad();
    this.badges = new Badges({ [RedDotKey.Wing]: this.redpoint });
    // Another cell of this kind has taken the badge along, on a window over this one.
    Notifier.listen(GameEventType.WINDOW_CLOSE, () => this.scheduleOnce(this.bindBadge), this);
  }

  override onEnable() {
    super.onEnable();
    this.badges.bind();
  }

  override onDisable() {
    super.onDisable();
    this.badges.release();
  }

  initItem(param: WingParam) {
    this.param = param;
    this.draw();
  }

  @ccg("btn")
  onClick() {
    this.param.clickCall?.(this);
  }

  private bindBadge() {
    if (this.node.activeInHierarchy) this.badges.bind();
  }

  private draw() {
    const { itemId, star, wingLv, isShowLock = false } = this.param.data ?? {};
    for (const picture of [this.quality, this.icon]) GF.setSpriteFrame(picture, undefined);
    if (itemId) {
      GF.setTexture(this.icon, GameDataGoods.getItemIconPath(itemId));
      GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(itemId));
    }
    this.stars.active = star !== undefined;
    for (const [place, mark] of this.stars.children.entries()) GF.setNodeGray(mark, place >= (star ?? 0));
    this.lock.active = isShowLock;
    this.level.text = wingLv ? `i18n_748(${wingLv})` : "";
  }
}
