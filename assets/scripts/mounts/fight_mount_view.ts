import { component } from "#engine/component";
import { RoundFightView, type RoundRecord } from "#scripts/fight/round_fight_view";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataMount } from "./gamedata_mount";

interface TrialRecord extends RoundRecord {
  level?: number;
}

/** Screen around a fight in the mount trial. */
@component("fight_mount_view")
export class FightMountView extends RoundFightView<TrialRecord> {
  static readonly resPath = "fight/views/fight_mount_view";

  private trialLevel = 1;

  protected override showFight(record: TrialRecord) {
    super.showFight(record);
    this.trialLevel = record.level ?? 1;
  }

  protected override getLevel() {
    const row = ConfigLoad.DungeonMountConfigData.getOne(this.trialLevel);
    return {
      name: `i18n_12 ${this.trialLevel}`,
      first: row?.MountStartID ?? 0,
      last: row?.MountEndID ?? 0,
    };
  }

  protected override isWon() {
    return GameDataMount.fightWin;
  }

  protected override finish() {
    GameDataMount.fightEnd();
  }

  protected override leave() {
    GameDataMount.leaveFight();
  }
}
