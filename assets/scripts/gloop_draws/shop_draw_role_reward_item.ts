import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { isHighQuality } from "#scripts/commons/draws/drawn_gloops";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GF } from "#scripts/global/definitions/global_functions";
import { getTilePath } from "#scripts/global/items/item_rows";
import { parseReward } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import pools from "./gamedata_role_draw";

/** A prize of a hero pool, with the number of copies that the player can still draw. */
@component("shop_draw_role_reward_item")
export class ShopDrawRoleRewardItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("count:lab") count: Label;
  @ncg("role:lab") nameLabel: Label;
  @ncg("remain:lab") remainingLabel: Label;
  /** Shown when all prizes of this kind have been drawn. */
  @ncg("has") soldOutMark: Node;
  @ncg("bg1") defaultBackground: Node;
  @ncg("bg2") highQualityBackground: Node;
  @ncg("btn") button: Node;
  private itemId = 0;

  initUI(poolId: number, { ID, reward, maxnum }: TableRow<"HeroDrawProbData">) {
    this.initParse();
    const { item, count = 0 } = parseReward(reward);
    this.itemId = Number(item);
    const info = ConfigLoad.ItemConfigData.getItemInfo(this.itemId);
    const remainingCount = maxnum - (Number(pools.getPoolDrawRewards(poolId, ID)) || 0);
    this.nameLabel.text = info?.name ?? "";
    this.count.text = count > 1 ? `x${count}` : "";
    this.remainingLabel.text = `${remainingCount}/${maxnum}`;
    this.soldOutMark.active = remainingCount <= 0;
    this.highQualityBackground.active = isHighQuality(this.itemId);
    this.defaultBackground.active = !this.highQualityBackground.active;
    this.showImage(info?.quality);
  }

  @ccg("btn")
  onClick() {
    const gloop = this.gloop;
    if (gloop) openWindow("personal_role_pop_window", { roleId: gloop.ID });
    else GF.showItemTips(this.itemId, this.button);
  }

  private get gloop() {
    return GameDataRole.getDataByItemId(this.itemId);
  }

  private showImage(quality: number | undefined) {
    const { gloop } = this;
    this.role.node.active = Boolean(gloop);
    this.icon.node.active = !gloop;
    if (gloop) showFigure(this.role, gloop.ID);
    else GF.setTexture(this.icon, GF.getLocalItemPath(this.itemId));
    GF.setTexture(this.quality, gloop ? GameDataConst.RoleQualityPath + gloop.quality : getTilePath(quality));
  }
}
