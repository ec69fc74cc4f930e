import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { StarUpWindow } from "#scripts/commons/stars/star_up_window";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataWing } from "./gamedata_wing";

/** Shows a senior wing that has just received a star. */
@component("personal_wing_senior_pop_window")
export class PersonalWingSeniorPopWindow extends StarUpWindow {
  static readonly resPath = "prefab/hall/wing/senior/personal_wing_senior_pop_window";

  @ncg({ path: "windowNode.wing", type: "Skeleton" }) wing: Skeleton;
  private seniorGroupId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.draw, this);
  }

  override onShow({ seniorGroupId }: { seniorGroupId: number }) {
    this.seniorGroupId = seniorGroupId;
    this.draw();
  }

  private draw() {
    const { seniorGroupId: group } = this;
    const row = GameDataWing.getSeniorCfgByGroupId(group);
    if (!row) return;
    const skill = ConfigLoad.SkillData.getDataById(row.Skill);
    GameDataWing.setSeniorWingSpineByGroupId(this.wing, group);
    this.nameLabel.text = GameDataWing.getWingName(group);
    this.showStar(GameDataWing.getSeniorDataByGroupId(group), row.StarLevel, skill?.SkillName ?? "");
  }
}
