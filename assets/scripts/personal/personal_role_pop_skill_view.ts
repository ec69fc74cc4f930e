import { component } from "#engine/component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleSkillView } from "#scripts/commons/heroes/personal_role_skill_view";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";

/** The skills of a gloop that the player may not own, all shown as unlocked. */
@component("personal_role_pop_skill_view")
export class PersonalRolePopSkillView extends PersonalRoleSkillView {
  override initData(gloopId: number) {
    if (!gloopId) return;
    super.initData(gloopId, true);
    this.breakPart.active = false;
    for (const bonus of this.bonuses) GF.setNodeGray(bonus, false, true);
    this.showAsUnlocked();
  }

  override onClickTurn(event: unknown, step: number) {
    super.onClickTurn(event, step);
    this.showAsUnlocked();
  }

  /** Shows details of a bonus. With level 0, they include the level at which it unlocks. */
  override onClickBonus(_event: unknown, index: number) {
    const data = GameDataRole.getSkillData(this.gloopId)[index];
    openWindow("personal_role_skill_detail", { data, level: 0, pos: this.bonuses[index].worldPosition });
  }

  override onClickMagnifier() {
    const { gloopId, shownPage: extraIndex } = this;
    const star = GameDataRole.getSkillLevelUnlockStar(gloopId, extraIndex, 1);
    if (extraIndex > 0 && star === AppConst.InfiniteStar) return GF.showTip("i18n_942");
    openWindow("promote_skill_preview_window", { gloopId, extraIndex, allOpen: true });
  }

  private get shownPage() {
    return this.pageMarks.findIndex((mark) => mark.getChildByName("select")?.active);
  }

  private showAsUnlocked() {
    this.lock.active = false;
    GF.setTexture(this.frame, GameDataRole.getSkillLevelPath(this.gloopId, this.shownPage, 1));
  }
}
