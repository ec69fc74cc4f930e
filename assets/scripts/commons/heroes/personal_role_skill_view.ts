import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { GameDataRole } from "./gamedata_role";
import { PersonalRoleStar } from "./personal_role_star";

/** Bonuses that are unlocked above this level aren't shown. */
const MAX_SHOWN_BONUS_LEVEL = 100;

/** A gloop's skills, one per page, and the bonuses that its levels and stars give to all gloops. */
@component("personal_role_skill_view")
export class PersonalRoleSkillView extends BaseView {
  static readonly resPath = "prefab/hall/personal/role/personal_role_skill_view";

  @ncg({ list: "own.skill[0-5]" }) bonuses: Node[];
  @ncg({ list: "own.skill[0-5].icon", type: "Sprite" }) bonusIcons: Sprite[];
  @ncg({ list: "lbl.level[0-5]" }) bonusLevels: Node[];
  @ncg({ list: "lbl.level[0-5].level", type: "Label" }) bonusLabels: Label[];
  @ncg("own.break") breakPart: Node;
  @ncg("own.break.attr") breakBonus: Node;
  @ncg({ path: "own.break.attr.value", type: "Label" }) breakValueLabel: Label;
  @ncg({ path: "own.break.star", comp: PersonalRoleStar, type: PersonalRoleStar })
  breakStar: PersonalRoleStar;
  @ncg({ path: "inherent.bg", type: "Sprite" }) frame: Sprite;
  @ncg({ path: "inherent.icon", type: "Sprite" }) icon: Sprite;
  @ncg("inherent.lock") lock: Node;
  @ncg("inherent.name.name:lab") nameLabel: Label;
  @ncg("inherent.ScrollView.view.content.des:ric") descriptionLabel: RichText;
  @ncg("inherent.skill_bar") pageBar: Node;
  @ncg({ list: "inherent.skill_bar.[1-4]" }) pageMarks: Node[];
  @ncg("inherent.left:but") leftButton: Button;
  @ncg("inherent.right:but") rightButton: Button;

  protected gloopId = 0;
  protected isOwned = false;
  /** The page that was viewed last, by gloop ID. */
  private readonly lastPages = new Map<number, number>();

  initData(gloopId: number, isOwned: boolean) {
    if (!gloopId) return;
    this.gloopId = gloopId;
    this.isOwned = isOwned;
    this.showBonuses();
    this.showPage();
  }

  /** Updates the bonuses and the skill's lock after a change in level. */
  updateLevel() {
    this.showBonuses();
    this.showLock();
  }

  /** Shows what the gloop's stars add to the attack of all gloops. */
  updateBreak() {
    this.breakPart.active = GameDataRole.isStarCapable(this.gloopId);
    const star = GameDataRole.getCurrentStar(this.gloopId);
    const bonus = ConfigLoad.GloopPromoteConfigData.getAttrValue(GameDataRole.getQuality(this.gloopId), star);
    this.breakStar.setStar(star);
    this.breakValueLabel.text = `${Math.round(100 * bonus)}%`;
  }

  // Bonuses for levels

  private showBonuses() {
    const level = GameDataRole.getRoleOwnDataById(this.gloopId)?.Level ?? 0;
    const bonuses = GameDataRole.getSkillData(this.gloopId);
    for (const [slot, node] of this.bonuses.entries()) {
      const bonus = bonuses[slot];
      const isShown = bonus !== undefined && bonus.unlock <= MAX_SHOWN_BONUS_LEVEL;
      node.active = this.bonusLevels[slot].active = isShown;
      if (!isShown) continue;
      const props = bonus.skillProp.split("|").map((part) => part.split(":")[0]);
      const iconName = GameDataConst.FightBaseProp[props.join("_")]?.res;
      if (iconName) GF.setTexture(this.bonusIcons[slot], GameDataConst.FightPropIcon + iconName);
      GF.setNodeGray(node, level < bonus.unlock, true);
      this.bonusLabels[slot].text = `i18n_748(${bonus.unlock})`;
    }
  }

  @ccg([0, 1, 2, 3, 4, 5].map((slot) => ({ node: `own.skill${slot}.btn`, customEventData: slot })))
  onClickBonus(_event: unknown, slot: number) {
    const data = GameDataRole.getSkillData(this.gloopId)[slot];
    const level = GameDataRole.getRoleOwnDataById(this.gloopId)?.Level ?? 0;
    openWindow("personal_role_skill_detail", { data, level, pos: this.bonuses[slot].worldPosition });
  }

  @ccg("own.break.attr.btn")
  onClickBreak() {
    const position = this.breakBonus.worldPosition;
    openWindow("personal_role_promote_detail", { pos: position, gloopId: this.gloopId });
  }

  // Pages

  private get pages() {
    return [0, ...GameDataRole.getExtraSkillData(this.gloopId).map(({ extraIndex }) => extraIndex)];
  }

  private get page() {
    return this.lastPages.get(this.gloopId) ?? 0;
  }

  /** Level of the skill on the current page. */
  private get level() {
    return GameDataRole.getCurrentSkillLevel(this.gloopId, this.page) || 1;
  }

  private showLock() {
    this.lock.active = !this.isOwned || !GameDataRole.isSkillUnlock(this.gloopId, this.page, this.level);
  }

  private showPage() {
    const { page, pages } = this;
    this.pageBar.active = pages.length > 1;
    for (const [slot, mark] of this.pageMarks.entries()) {
      mark.active = pages.includes(slot);
      const chosen = mark.getChildByName("select");
      if (chosen) chosen.active = slot === page;
    }
    this.leftButton.node.active = page > 0;
    this.rightButton.node.active = page < pages.length - 1;

    const { level } = this;
    const skill = ConfigLoad.SkillData.getDataById(GameDataRole.getSkillIdByLevel(this.gloopId, page, level));
    if (!skill) return;
    this.nameLabel.text = skill.SkillName;
    this.descriptionLabel.text = GF.formatSkillStr(skill.SkillInfo);
    this.showLock();
    GF.setTexture(this.frame, GameDataRole.getSkillLevelPath(this.gloopId, page, level));
    const baseSkillId = GameDataRole.getSelfOrExtraSkillId(this.gloopId, page);
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + baseSkillId);
  }

  @ccg([
    { node: "inherent.left:but", customEventData: -1 },
    { node: "inherent.right:but", customEventData: 1 },
  ])
  onClickTurn(_event: unknown, step: number) {
    this.lastPages.set(this.gloopId, this.page + step);
    this.showPage();
  }

  @ccg("inherent.name.magnifier:but")
  onClickMagnifier() {
    const star = GameDataRole.getSkillLevelUnlockStar(this.gloopId, this.page, 1);
    if (this.page > 0 && star === AppConst.InfiniteStar) return GF.showTip("i18n_942");
    openWindow("promote_skill_preview_window", { gloopId: this.gloopId, extraIndex: this.page });
  }
}
