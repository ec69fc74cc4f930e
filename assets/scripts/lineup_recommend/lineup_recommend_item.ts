import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { isOwned } from "./lineup_recommend";

const FIGHTING_SLOT = 1;
const SUPPORT_SLOT = 2;

/** A gloop of a recommended team, with a mark that tells whether it fights or supports the others. */
@component("lineup_recommend_item")
export class LineupRecommendItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("mask") mask: Node;
  @ncg("title.battle") battle: Node;
  @ncg("title.support") support: Node;

  init(gloopId: number, slot: number) {
    const row = ConfigLoad.GloopHandBookData.getDataById(gloopId);
    GF.setTexture(this.quality, `${GameDataConst.RoleQualityPath}${row?.quality}`);
    GF.setTexture(this.icon, GF.getLocalItemPath(row?.noumenonId ?? gloopId));
    this.mask.active = !isOwned(gloopId);
    this.battle.active = slot === FIGHTING_SLOT;
    this.support.active = slot === SUPPORT_SLOT;
  }
}
