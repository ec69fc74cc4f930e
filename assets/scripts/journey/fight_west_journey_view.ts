import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { RoundFightView, type RoundRecord } from "#scripts/fight/round_fight_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import journey from "./tiangong_data";

interface JourneyRecord extends RoundRecord {
  buffCfg?: readonly number[];
}

/** Screen around a fight on the journey to the Heavenly Palace. */
@component("fight_west_journey_view")
export class FightWestJourneyView extends RoundFightView<JourneyRecord> {
  static readonly resPath = "fight/views/fight_west_journey_view";

  @ncg("board.rewards.buff:but") buffButton: Button;
  private buffs: readonly number[] = [];

  @ccg("board.rewards.buff:but")
  onClickBuff() {
    for (const kind of this.buffs) journey.getBuffDes(kind);
  }

  protected override showFight(record: JourneyRecord) {
    super.showFight(record);
    this.buffs = record.buffCfg ?? [];
    this.buffButton.node.active = this.buffs.length > 0;
  }

  protected override getLevel() {
    const row = ConfigLoad.WestJourneyRewardsConfigData.getOne(journey.shownLevel);
    return { name: row?.DNTGName ?? "", first: row?.DNTGStartID ?? 0, last: row?.DNTGEndID ?? 0 };
  }

  protected override isWon() {
    return journey.fightWin;
  }

  protected override finish() {
    journey.fightEnd();
  }

  protected override leave() {
    journey.leaveFight();
  }
}
