import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import type { SkillLevelEntry } from "./promote_skill_preview_item";
import "./promote_skill_preview_item";

interface SkillPreviewOptions {
  gloopId: number;
  /** Index of the skill. 0 is the gloop's own skill. */
  extraIndex: number;
  /** Whether to show every level as unlocked. */
  allOpen?: boolean;
  /** Level to show at the top. Defaults to the gloop's current one. */
  skillLevel?: number;
}

/** A gloop's skill at each of its levels. */
@component("promote_skill_preview_window")
export class PromoteSkillPreviewWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/personal/role/promote_skill_preview_window";

  override mask = 204;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg("windowNode.frame:spr") frame: Sprite;
  @ncg("windowNode.icon:spr") icon: Sprite;
  @ncg("windowNode.skill_name:lab") nameLabel: Label;
  @ncg("windowNode.active:lab") kindLabel: Label;
  @ncg("windowNode.skill_detail_lock") lock: Node;
  @ncg({ path: "windowNode.list", type: "common_table_view" }) list: CommonTableView;

  override onShow({ gloopId, extraIndex, allOpen = false, skillLevel }: SkillPreviewOptions) {
    const isOwned = GameDataRole.getRoleOwnDataById(gloopId) !== undefined;
    const isOpen = (level: number) =>
      allOpen || (isOwned && GameDataRole.isSkillUnlock(gloopId, extraIndex, level));
    const level = skillLevel ?? (GameDataRole.getCurrentSkillLevel(gloopId, extraIndex) || 1);
    const skillId = GameDataRole.getSkillIdByLevel(gloopId, extraIndex, level);
    this.nameLabel.text = ConfigLoad.SkillData.getDataById(skillId)?.SkillName ?? "";
    this.kindLabel.node.active = extraIndex === 0;
    this.lock.active = !isOpen(1);
    GF.setTexture(this.frame, GameDataRole.getSkillLevelPath(gloopId, extraIndex, level));
    GF.setTexture(
      this.icon,
      GameDataConst.SkillIconPath + GameDataRole.getSelfOrExtraSkillId(gloopId, extraIndex),
    );

    const levels = GameDataRole.getSkillAllLevels(gloopId, extraIndex);
    const entries = (levels.length > 0 ? levels : [1]).map(
      (each): SkillLevelEntry => ({
        level: each,
        skillId: GameDataRole.getSkillIdByLevel(gloopId, extraIndex, each),
        star: GameDataRole.getSkillLevelUnlockStar(gloopId, extraIndex, each),
        gloopLevel: GameDataRole.getSelfSkillData(gloopId).unlockLevel,
        isOpen: isOpen(each),
      }),
    );
    this.list.createCellListByData(entries);
  }

  @ccg("windowNode.close:but")
  onClickClose() {
    this.close();
  }
}
