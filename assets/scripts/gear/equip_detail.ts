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
  @ncg("grade:lab") grade: Label;
  @ncg("level:lab") level: Label;
  @ncg({ path: "copies", type: "ProgressBar" }) copies: ProgressBar;
  @ncg("copies.text:lab") copiesLabel: Label;
  @ncg("own.value:lab") ownBonus: Label;
  @ncg("worn.line.value:lab") wornBonus: Label;
  @ncg("worn.line.up") up: Node;
  @ncg("worn.line.down") down: Node;
  @ncg("worn.line.change:lab") change: Label;

  /**
   * Shows an item. Returns whether its copies can be merged, because it has reached its highest level and
   * there are enough of them.
   */
  show(itemId: number, wornId: number) {
    const ownedGoods = GameDataEquip.getBagInfoById(itemId);
    const { Level = 1, Count = 0 } = ownedGoods ?? {};
    const needed = GameDataEquip.getUpgradeByLevel(itemId, Level);
    const row = GameDataEquip.getItemConfig(itemId);
    const quality = row?.quality ?? 1;
    showItemImages(this.quality, this.icon, itemId);
    this.nameLabel.text = row?.name ?? "";
    const { name, color } = GameDataConst.QualityColor[quality];
    this.grade.text = name;
    this.grade.color = color;
    this.level.text = `i18n_748(${Level})`;
    this.copies.progress = Count / needed;
    this.copiesLabel.text = `${Count}/${needed}`;
    this.ownBonus.text = formatGearBonus(GameDataEquip.getOwnAddById(itemId, Level));
    const worn = GameDataEquip.getEquipAddById(itemId, Level);
    this.wornBonus.text = formatGearBonus(worn);
    this.showChange(worn.add - enhancementOf(wornId));
    return Boolean(
      SystemInfo.changeEnhanceText && GameDataEquip.isReachMaxLevel(ownedGoods) && Count >= needed,
    );
  }

  private showChange(change: number) {
    this.up.active = change > 0;
    this.down.active = change < 0;
    this.change.text = change === 0 ? "" : formatPercent(change);
    this.change.color = change > 0 ? BETTER_COLOR : WORSE_COLOR;
  }
}

function enhancementOf(wornId: number) {
  const worn = wornId ? GameDataEquip.getBagInfoById(wornId) : undefined;
  return worn ? GameDataEquip.getEquipAddById(wornId, worn.Level).add : 0;
}
