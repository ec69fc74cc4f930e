import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { GloopNewsWindow } from "./gloop_news_window";

/** Presents a new gloop. */
@component("personal_role_activate_window")
export class PersonalRoleActivateWindow extends GloopNewsWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_activate_window";

  @ncg("window.quality:spr") quality: Sprite;

  override onShow({ gloopId }: { gloopId: number }) {
    this.showRole(
      GameDataRole.getSelfViewRoleId(gloopId),
      GameDataRole.getRoleCfgDataById(gloopId)?.roleName,
    );
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + GameDataRole.getQuality(gloopId));
  }
}
