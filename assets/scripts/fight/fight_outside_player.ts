import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { RoleUpdate, ViewId } from "./fight_messages";
import { FightPlayerClass } from "./fight_player_interface";

/**
 * Effects on the hero that are loaded for all kinds of fights. The first two are shown when the player buys
 * an upgrade.
 */
export const FightOutsideSkills = ["ui_shengji1", "ui_shengji2", "buff_ty_hudun_lan", "hudun_hongchibang"];

const UPGRADE_SKILLS = FightOutsideSkills.slice(0, 2);

interface HeroModel {
  heroId: ViewId | undefined;
  onMsgRoleUpdate(update: RoleUpdate): void;
}

class FightOutsidePlayerClass extends FightPlayerClass {
  private model: HeroModel | undefined;

  constructor() {
    super();
    Notifier.listen(GameEventType.FIGHT_UI_EVENT, this.onUiEvent, this);
  }

  setFightModel(model: HeroModel | undefined) {
    this.model = model;
  }

  private onUiEvent({ evt }: { evt: string }) {
    const id = this.model?.heroId;
    if (evt !== "upgrade" || id === undefined) return;
    for (const skinId of UPGRADE_SKILLS)
      this.model?.onMsgRoleUpdate({ id, evt: "Skill", skinId, time: 0, target: id as number });
  }
}

export const FightOutsidePlayer = new FightOutsidePlayerClass();
