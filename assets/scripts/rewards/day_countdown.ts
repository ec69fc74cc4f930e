import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";

/** Counts down to the player's next day of tasks. */
@component("day_countdown")
export class DayCountdown extends CommonCountdown {
  follow(label: Label) {
    const end = Math.floor(GameDataPlayer.getGamePlayer().timeManger.dailyTaskResetTime / 1000);
    this.init(end, (left) => {
      label.text = TimeUtils.getFormatTime(Math.max(0, left));
    });
  }
}
