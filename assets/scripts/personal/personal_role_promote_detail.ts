import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { BubbleWindow } from "./bubble_window";

const TEXT_MARGIN = 60;

/** The bonus for all gloops that comes from a gloop's stars. */
@component("personal_role_promote_detail")
export class PersonalRolePromoteDetail extends BubbleWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_promote_detail";

  @ncg("windowNode.layout.bonus.value:lab") value: Label;
  @ncg({ path: "windowNode.layout.stars.star", comp: PersonalRoleStar, type: PersonalRoleStar })
  star: PersonalRoleStar;

  override onShow({ pos, gloopId }: { pos: Point; gloopId: number }) {
    const star = GameDataRole.getCurrentStar(gloopId);
    const bonus = ConfigLoad.GloopPromoteConfigData.getAttrValue(GameDataRole.getQuality(gloopId), star);
    this.moveBubbleTo(pos);
    this.value.text = `${Math.round(100 * bonus)}%`;
    this.star.setStar(star);
    this.fitHeight(TEXT_MARGIN);
  }
}
