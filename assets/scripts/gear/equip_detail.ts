import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { formatGearBonus, formatPercent } from "#scripts/commons/goods/bonus_texts";
import { showItemImages } from "#scripts/commons/goods/item_images";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataEquip } from "./gamedata_equip";

const BETTER_COLOR = "#39e005";
const WORSE_COLOR = "#ff0000";

/** The bonuses of a weapon or a piece of armor, compared with the one that is worn. */
@component("equip_detail")
export class EquipDetail extends BaseComponent {
  @ncg("quality:spr") quality: Sprite;
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("grade:lab") qualityLabel: Label;
  @ncg("level:lab") levelLabel: Label;
  @ncg({ path: "copies", type: "ProgressBar" }) copiesBar: ProgressBar;
  @ncg("copies.text:lab") copiesLabel: Label;
  @ncg("own.value:lab") ownBonusLabel: Label;
  @ncg("worn.line.value:lab") wornBonusLabel: Label;
  @ncg("worn.line.up") betterIcon: Node;
  @ncg("worn.line.down") worseIcon: Node;
  @ncg("worn.line.change:lab") changeLabel: Label;

  /**
   * Shows an item. Returns whether its copies can be merged, because it has reached its highest level and
   * there are enough of them.
   */
  show(itemId: number, wornId: number) {
    const ownedItem = GameDataEquip.getBagInfoById(itemId);
    const { Level = 1, Count = 0 } = ownedItem ?? {};
    const neededCount = GameDataEquip.getUpgradeByLevel(itemId, Level);
    const row = GameDataEquip.getItemConfig(itemId);
    const quality = row?.quality ?? 1;
    showItemImages(this.quality, this.icon, itemId);
    this.nameLabel.text = row?.name ?? "";
    const { name, color } = GameDataConst.QualityColor[quality];
    this.qualityLabel.text = name;
    this.qualityLabel.color = color;
    this.levelLabel.text = `i18n_748(${Level})`;
    this.copiesBar.progress = Count / neededCount;
    this.copiesLabel.text = `${Count}/${neededCount}`;
    this.ownBonusLabel.text = formatGearBonus(GameDataEquip.getOwnAddById(itemId, Level));
    const worn = GameDataEquip.getEquipAddById(itemId, Level);
    this.wornBonusLabel.text = formatGearBonus(worn);
    this.showChange(worn.add - getWornBonus(wornId));
    return Boolean(
      SystemInfo.changeEnhanceText && GameDataEquip.isReachMaxLevel(ownedItem) && Count >= neededCount,
    );
  }

  private showChange(change: number) {
    this.betterIcon.active = change > 0;
    this.worseIcon.active = change < 0;
    this.changeLabel.text = change === 0 ? "" : formatPercent(change);
    this.changeLabel.color = change > 0 ? BETTER_COLOR : WORSE_COLOR;
  }
}

function getWornBonus(wornId: number) {
  const worn = wornId ? GameDataEquip.getBagInfoById(wornId) : undefined;
  return worn ? GameDataEquip.getEquipAddById(wornId, worn.Level).add : 0;
}
