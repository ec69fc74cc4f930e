import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";

/** A gloop of a bond. Gray if the player doesn't have it. */
@component("personal_role_handbook_overview_item")
export class PersonalRoleHandbookOverviewItem extends BaseComponent {
  static readonly resPath: string = "prefab/personal/personal_role_handbook_overview_item";

  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  protected gloopId = 0;

  initData(gloopId: number) {
    this.gloopId = gloopId;
    const { configData, ownData } = GameDataRole.getRoleAllDataById(gloopId);
    GF.setTexture(this.icon, GF.getLocalItemPath(configData?.noumenonId ?? 0));
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + configData?.quality);
    this.icon.gray = !ownData;
  }
}
