import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GVGParamEnum } from "#scripts/game_data/rules/guild_war_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataGVG } from "../gamedata_gvg";

const ICON_PATHS = [
  "images/item/item_11011001",
  "gvg/images/ui/gvg_energy_icon",
  "images/item/item_11023001",
];
/** Distance of the text below the arrow. */
const GAP = 30;
/** Minimum distance to the edge of the screen. */
const MARGIN = 10;

interface ItemTipParam {
  /** World position of the tip's arrow. */
  pos: Point;
  /** Item that the tip explains: 0 for gems, 1 for energy, 2 for revival pills. */
  itemIdx: number;
}

/** Explains one of the counters over the map. */
@component("gvg_item_tip")
export class GvgItemTip extends BaseWindow {
  static readonly resPath = "gvg/prefab/tips/gvg_item_tips";

  @ncg("tip_arrow") arrow: Node;
  @ncg("tip_bg") body: Node;
  @ncg("tip_bg.layout.icon:spr") icon: Sprite;
  @ncg("tip_bg.layout.labs.name:lab") nameLabel: Label;
  @ncg("tip_bg.layout.labs.typeNd") typeLabel: Node;
  @ncg("tip_bg.des:lab") descriptionLabel: Label;

  override onShow({ pos, itemIdx }: ItemTipParam) {
    const { x, y } = this.node.toLocal(pos.x, pos.y);
    this.arrow.setPosition(x, y);
    this.arrow.scaleY = -1;
    this.body.setAnchor(0.5, 1);
    this.body.setPosition(clampToScreen(x, this.body.width), y - GAP);
    this.typeLabel.active = false;
    const key = GameDataGVG.getGvgParamValue(GVGParamEnum.ITEM_DESC_DIAMOND + itemIdx);
    if (key) [this.nameLabel.text, this.descriptionLabel.text] = I18N.getCfgString(`${key}`).split("|");
    GF.setTexture(this.icon, ICON_PATHS[itemIdx]);
  }

  override onTouchEnded() {
    this.close();
  }

  override onTouchCancelled() {
    this.close();
  }
}

function clampToScreen(x: number, width: number) {
  const half = game.visibleSize.width / 2;
  return Math.abs(x) + width / 2 > half ? Math.sign(x) * (half - width / 2 - MARGIN) : x;
}
