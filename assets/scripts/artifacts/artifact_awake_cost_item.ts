import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { ArtifactManager } from "./gamedata_artifact";

/**
 * Returns how many of an item the player can spend. Artifacts are stored apart from other items, and worn
 * ones can't be spent.
 */
export const getSpendableCount = (itemId: number) =>
  ArtifactManager.getArtifactConfig(itemId)
    ? ArtifactManager.getUnusedArtifactCount(itemId)
    : GameDataPlayer.getItemCount(itemId);

/** One item of the price for the next awakening level. */
@component("artifact_awake_cost_item")
export class ArtifactAwakeCostItem extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("count:lab") countLabel: Label;
  private itemId = 0;

  show(price: ItemCount | undefined) {
    this.initParse();
    this.node.active = price !== undefined;
    if (!price) return;
    this.itemId = price.itemId;
    const spendableCount = getSpendableCount(price.itemId);
    GF.setTexture(this.icon, GF.getLocalItemPath(price.itemId));
    this.countLabel.text = `${Util.formatNumber(spendableCount)}/${Util.formatNumber(price.count)}`;
    this.countLabel.color = spendableCount >= price.count ? palette.brightGreen : palette.brightRed;
  }

  @ccg("")
  onClickItem() {
    if (!GF.openItemSource(this.itemId)) GF.showItemTips(this.itemId, this.node);
  }
}
