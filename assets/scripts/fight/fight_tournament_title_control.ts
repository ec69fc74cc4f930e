import { component } from "#engine/component";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "./fight_events";
import { TitleControl } from "./fight_title_view";

/** Scale of the championship's name, which is longer than the names of locations. */
const NAME_SCALE = 0.8;

/**
 * Fills the HUD in a race of the championship. It shows the health of the running gloop, because a race has
 * no time limit.
 */
@component("fight_tournament_title_control")
export class FightTournamentTitleControl extends TitleControl {
  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.TOURNAMENT_HP_CHANGE, this.onHpChange, this);
  }

  override onBegin({ Title }: FieldStateConfig) {
    const { whiteLabel, loop } = this.view;
    whiteLabel.text = Title;
    whiteLabel.node.scale = NAME_SCALE;
    loop.node.active = true;
    loop.progress = 1;
  }

  override onEnd() {
    super.onEnd();
    this.view.whiteLabel.node.scale = 1;
  }

  private onHpChange({ hp, maxHp }: { hp: number; maxHp: number }) {
    this.view.loop.progress = maxHp > 0 ? hp / maxHp : 0;
  }
}
