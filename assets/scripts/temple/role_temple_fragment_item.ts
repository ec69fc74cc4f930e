import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { type FragmentOffer, RoleTemple } from "./role_temple";

const ENOUGH_TEXT = "i18n_15438";

/**
 * Fragments of one gloop. A tap selects all of them, or as many as are still needed. Another tap deselects
 * them.
 */
@component("role_temple_fragment_item")
export class RoleTempleFragmentItem extends BaseComponent {
  static readonly resPath = "prefab/hall/role_temple/role_temple_fragment_item";

  @ncg("quality:spr") quality: Sprite;
  @ncg("icon:spr") icon: Sprite;
  @ncg("count:lab") count: Label;
  @ncg("mask") selectedMark: Node;
  private offer: FragmentOffer | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ROLETEMPLE_SELECT_UPDATE, this.showSelection, this);
  }

  initData(offer: FragmentOffer) {
    this.initParse();
    this.offer = offer;
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(offer.fragmentId));
    GF.setTexture(this.icon, GF.getLocalItemPath(offer.fragmentId));
    this.showSelection();
  }

  @ccg("select:but")
  onClickSelect() {
    if (!this.offer) return;
    const { toInjectRoleId: target, fragmentId, ownCount } = this.offer;
    if (RoleTemple.getSelectCount(target, fragmentId) > 0) {
      RoleTemple.setSelectCount(target, fragmentId, 0);
    } else {
      const needed = RoleTemple.getNeedFragmentCount(target);
      if (needed <= 0) return GF.showTip(ENOUGH_TEXT);
      RoleTemple.setSelectCount(target, fragmentId, Math.min(ownCount, needed));
    }
    Notifier.trigger(GameEventType.ROLETEMPLE_SELECT_UPDATE);
  }

  private showSelection() {
    if (!this.offer) return;
    const { toInjectRoleId, fragmentId, ownCount } = this.offer;
    const chosen = RoleTemple.getSelectCount(toInjectRoleId, fragmentId);
    this.count.text = chosen > 0 && chosen !== ownCount ? `${chosen}/${ownCount}` : `${ownCount}`;
    this.selectedMark.active = chosen > 0;
  }
}

export { RoleTempleFragmentItem as default };
