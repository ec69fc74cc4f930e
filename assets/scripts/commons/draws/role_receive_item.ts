import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { qualityColors } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { isHighQuality } from "./drawn_gloops";

/** A gloop that has just been drawn. */
@component("role_receive_item")
export class RoleReceiveItem extends BaseComponent {
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg("role:lab") nameLabel: Label;
  @ncg("bg1") plainBackground: Node;
  @ncg("bg2") highQualityBackground: Node;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg("new") newTag: Node;
  @ncg("btn") button: Node;
  private itemId = 0;

  initData({ item, isNew = false }: { item: number | string; isNew?: boolean }) {
    this.initParse();
    this.itemId = Number(item);
    this.newTag.active = isNew;
    const info = ConfigLoad.ItemConfigData.getItemInfo(this.itemId);
    const gloop = GameDataRole.getDataByItemId(this.itemId);
    const rays = this.highQualityBackground.getComponent<Sprite>("Sprite");
    if (rays) rays.color = qualityColors[info?.quality ?? 0];
    this.highQualityBackground.active = isHighQuality(this.itemId);
    this.plainBackground.active = !this.highQualityBackground.active;
    this.nameLabel.text = info?.name ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + gloop?.quality);
    if (gloop) showFigure(this.role, gloop.ID, () => this.playAttack());
  }

  @ccg("btn")
  onClick() {
    GF.showItemTips(this.itemId, this.button);
  }

  private playAttack() {
    this.role.play("attack");
    this.role.queue("stand", { loop: true });
  }
}
