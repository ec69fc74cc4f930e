import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";

export interface TempleSkill {
  roleId: number;
  /** The gloop's own skill has no `extraIndex`. */
  skillData: { skillId: number; extraIndex?: number };
}

/** A skill of the gloop that can be awakened. */
@component("role_temple_skill")
export class RoleTempleSkill extends CommonTableCell {
  @ncg("frame:spr") frame: Sprite;
  @ncg("icon:spr") icon: Sprite;
  private gloopId = 0;
  private extraIndex = 0;

  override updateView(_index: number, { roleId, skillData }: TempleSkill) {
    this.initParse();
    this.gloopId = roleId;
    this.extraIndex = skillData.extraIndex ?? 0;
    const skillId = GameDataRole.getSelfOrExtraSkillId(roleId, this.extraIndex);
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + skillId);
    GF.setTexture(this.frame, GameDataRole.getSkillLevelPath(roleId, this.extraIndex, 1));
  }

  @ccg("preview:but")
  onClickTips() {
    const { gloopId, extraIndex } = this;
    if (gloopId)
      openWindow("promote_skill_preview_window", { gloopId, extraIndex, skillLevel: 1, allOpen: true });
  }
}
