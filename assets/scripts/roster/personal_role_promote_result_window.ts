import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { GloopNewsWindow } from "./gloop_news_window";
import { SkillEffectRow } from "./skill_effect_row";
import { getStarGain } from "./star_gain";

/** Shows a gloop with its new star and the benefits of the star. */
@component("personal_role_promote_result_window")
export class PersonalRolePromoteResultWindow extends GloopNewsWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_promote_result_window";

  @ncg({ path: "window.star", comp: PersonalRoleStar, type: PersonalRoleStar }) star: PersonalRoleStar;
  @ncg("window.gains.attack") attackRow: Node;
  @ncg({ list: "window.gains.attack.[1-2]", type: "Label" }) attack: Label[];
  @ncg({ list: "window.gains.levels.[1-2]", type: "Label" }) levels: Label[];
  @ncg({ list: "window.gains.skill[1-2]", comp: SkillEffectRow, type: SkillEffectRow })
  skills: SkillEffectRow[];

  override onShow({ gloopId, star }: { gloopId: number; star: number }) {
    this.showRole(
      GameDataRole.getSelfViewRoleId(gloopId),
      GameDataRole.getRoleCfgDataById(gloopId)?.roleName,
    );
    this.star.setStar(star, true, 0.8, 1.4);
    const gain = getStarGain(gloopId, star);
    this.attackRow.active = gain?.showAttr ?? false;
    this.attack.forEach((label, index) => {
      label.text = gain?.attack[index] ?? "";
    });
    this.levels.forEach((label, index) => {
      label.text = gain?.levels[index] ?? "";
    });
    this.skills.forEach((row, index) => {
      row.show(gain?.skillEffects[index]);
    });
  }
}
