import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataRemains } from "./gamedata_remains";
import { getRelicImagePath } from "./relic_info";

/** One of the four relics to choose from. */
@component("relic_tile")
export class RelicTile extends BaseComponent {
  @ncg("chosen") selection: Node;
  @ncg("icon:spr") icon: Sprite;
  @ncg("worn") worn: Node;
  @ncg("level:lab") level: Label;

  initData(id: number, isSelected: boolean) {
    this.initParse();
    const relic = GameDataRemains.getBagInfoById(id);
    GF.setTexture(this.icon, getRelicImagePath(id));
    GF.setSpriteGray(this.icon, !relic);
    this.selection.active = isSelected;
    this.worn.active = GameDataRemains.isBattleById(id);
    this.level.text = relic ? `i18n_748(${relic.Level})` : "i18n_73";
  }
}
