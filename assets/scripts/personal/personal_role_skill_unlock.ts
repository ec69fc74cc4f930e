import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";

/** The gloop's own skill, or a bonus for all gloops. */
type Unlocked = { skillId: number } | { prop: string; add: string };

/** Seconds per rotation of the light. */
const SECONDS_PER_TURN = 2;
const SKILL_SCALE = 1.5;
const BONUS_SCALE = 2;

/** Announces a new skill or bonus of a gloop. */
@component("personal_role_skill_unlock")
export class PersonalRoleSkillUnlock extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/role/personal_role_skill_unlock";

  override displayType = DisplayType.FullCover;
  /** Darker than other windows, because there is no panel behind the text. */
  override mask = 216;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.icon", type: "Sprite" }) icon: Sprite;
  @ncg("windowNode.level:lab") level: Label;
  @ncg("windowNode.unlock:lab") kind: Label;
  @ncg("windowNode.des:ric") descriptionLabel: RichText;
  @ncg("windowNode.unlock_light") light: Node;
  @ncg({ path: "windowNode.role", type: "Skeleton" }) role: Skeleton;

  override onShow({ data, ID }: { data: Unlocked; ID: number }) {
    tweens.stopTarget(this.light);
    tween(this.light)
      .forever(tween(this.light).by(SECONDS_PER_TURN, { angle: -360 }))
      .start();
    if ("skillId" in data) this.showSkill(data.skillId);
    else this.showBonus(data.prop, data.add);
    const { configData, ownData } = GameDataRole.getRoleAllDataById(ID);
    this.level.text = `i18n_748(${ownData?.Level ?? 0})  ${configData?.roleName ?? ""}`;
    showFigure(this.role, ID);
  }

  override onClose() {
    Notifier.trigger(GameEventType.ON_SKILL_UNLOCK_WINDOW, false);
  }

  /** Delays the event, so that the hall isn't hidden before the window is visible. */
  override sendEnableEvent() {
    this.scheduleOnce(() => super.sendEnableEvent());
  }

  @ccg("windowNode.ok_btn")
  onClickOk() {
    this.close();
  }

  private showSkill(skillId: number) {
    this.kind.text = "i18n_1179";
    this.descriptionLabel.text = GF.formatSkillStr(
      ConfigLoad.SkillData.getDataById(skillId)?.SkillInfo ?? "",
    );
    GF.setTexture(this.icon, GameDataConst.SkillIconPath + skillId);
    this.icon.node.scale = SKILL_SCALE;
  }

  private showBonus(prop: string, add: string) {
    const { res = "", name = "" } = GameDataConst.FightBaseProp[prop] ?? {};
    this.kind.text = "i18n_1180";
    this.descriptionLabel.text = `${name}+${add}`;
    GF.setTexture(this.icon, GameDataConst.FightPropIcon + res);
    this.icon.node.scale = BONUS_SCALE;
  }
}
