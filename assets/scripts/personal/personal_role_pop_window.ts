import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { PersonalRolePopSkillView } from "./personal_role_pop_skill_view";

interface GloopPreviewOptions {
  roleId?: number;
  /** Gloops that the player can page through. */
  roleIds?: readonly number[];
}

/** A gloop that the player could get, and its skills. */
@component("personal_role_pop_window")
export class PersonalRolePopWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_pop_window";

  override mask = 204;

  @ncg("role.name:lab") nameLabel: Label;
  @ncg({ path: "role.quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "role.role", type: "Skeleton" }) role: Skeleton;
  @ncg("prev:but") prevButton: Button;
  @ncg("next:but") nextButton: Button;
  @ncg({
    path: "skill.personal_role_skill_view",
    comp: PersonalRolePopSkillView,
    type: PersonalRolePopSkillView,
  })
  skills: PersonalRolePopSkillView;
  private gloopIds: readonly number[] = [];
  private index = 0;

  override onShow({ roleIds, roleId }: GloopPreviewOptions) {
    this.gloopIds = roleIds ?? (roleId ? [roleId] : []);
    this.showGloop(0);
  }

  @ccg([
    { node: "prev:but", customEventData: -1 },
    { node: "next:but", customEventData: 1 },
  ])
  onClickTurn(_event: unknown, step: number) {
    this.showGloop(this.index + step);
  }

  @ccg("close:but")
  onClickClose() {
    this.close();
  }

  private showGloop(index: number) {
    const id = this.gloopIds[index] ?? 0;
    this.index = index;
    this.prevButton.node.active = index > 0;
    this.nextButton.node.active = index < this.gloopIds.length - 1;
    this.nameLabel.text = GameDataRole.getRoleCfgDataById(id)?.roleName ?? "";
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + GameDataRole.getQuality(id));
    showFigure(this.role, id);
    this.skills.initData(id);
  }
}
