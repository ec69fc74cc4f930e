import { component } from "#engine/component";
import { StarSkillWindow } from "#scripts/commons/stars/star_skill_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataMount } from "./gamedata_mount";
import { MountSeniorSkillPreviewItem } from "./mount_senior_skill_preview_item";

interface MountSkill {
  mountId: number;
  /** Number of stars to mark; 0 for none. */
  mountStar: number;
  /** Whether this is only a preview. If so, no row is dimmed. */
  preview?: boolean;
}

/** The skill of a senior mount at each number of stars. */
@component("mount_senior_skill_preview_window")
export class MountSeniorSkillPreviewWindow extends StarSkillWindow {
  static readonly resPath = "prefab/hall/mount/mount_senior_skill_preview_window";

  protected readonly rowClass = MountSeniorSkillPreviewItem;
  mountId = 0;
  mountStar = 0;

  override onShow({ mountId = 0, mountStar = 0, preview = false }: Partial<MountSkill> = {}) {
    this.mountId = mountId;
    this.mountStar = mountStar;
    const stars = ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId);
    if (!stars) return;
    const currentLevel = GameDataMount.MountMgr.MountSkins.get(mountId)?.Level ?? 0;
    const level = (stars[currentLevel - 1] ?? stars[0]).Skill % 100;
    this.showStars(stars, { skillId: stars[0].Skill, level, curStar: mountStar, preview });
  }
}
