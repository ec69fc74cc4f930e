import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { FASHION_LOCK, GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleSkillView } from "#scripts/commons/heroes/personal_role_skill_view";
import { ViewSlot } from "#scripts/commons/heroes/view_slot";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { PersonalRoleFashionView } from "./personal_role_fashion_view";

/** The center of the gloop window, which shows either skills or costumes. */
@component("gloop_center")
export class GloopCenter extends BaseComponent {
  @ncg({
    path: "sheet.center.personal_role_skill_view",
    comp: PersonalRoleSkillView,
    type: PersonalRoleSkillView,
  })
  skills: PersonalRoleSkillView;
  @ncg("sheet.center.fashions") costumeHolder: Node;
  @ncg("stage.fashion:spr") costumeButton: Sprite;
  @ncg("stage.fashion:spr.redpoint") redpoint: Node;
  private costumeView: ViewSlot<PersonalRoleFashionView>;
  private gloopId = 0;

  override onLoad() {
    super.onLoad();
    this.costumeView = new ViewSlot(this.costumeHolder, "personal_role_fashion_view");
    Notifier.listen(GameEventType.HIDE_FASHION, this.showSkills, this);
    Notifier.listen(GameEventType.ROLE_FASHION_UNLOCK, this.updateRedPoint, this);
  }

  showGloop(id: number, isOwned: boolean) {
    this.gloopId = id;
    this.skills.initData(id, isOwned);
    this.skills.updateBreak();
    const rows = ConfigLoad.FashionConfigData.getHeroFashion(id) ?? [];
    this.costumeButton.node.active = rows.length > 0 && core.SystemLock.isUnlock(FASHION_LOCK);
    this.updateRedPoint();
  }

  get showsCostumes() {
    return !this.skills.node.active;
  }

  showSkills() {
    this.skills.node.active = true;
    this.costumeView.show();
    this.setButtonImage("fashion");
    this.updateRedPoint();
  }

  @ccg("stage.fashion:spr")
  onClickFashion() {
    if (this.showsCostumes) return this.showSkills();
    const rows = ConfigLoad.FashionConfigData.getHeroFashion(this.gloopId) ?? [];
    this.skills.node.active = false;
    this.costumeView.show((view) => view.initData(rows, this.gloopId));
    this.setButtonImage("back");
    this.redpoint.active = false;
  }

  private setButtonImage(name: string) {
    GF.setTexture(this.costumeButton, GameDataConst.FashionPath + name);
  }

  private updateRedPoint() {
    this.redpoint.active = !this.showsCostumes && GameDataRole.isFashionUnlock(this.gloopId);
  }
}
