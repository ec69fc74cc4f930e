import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CommonCountdown } from "#scripts/global/widgets/common_countdown";

/** Countdown to the next reset of the player's daily tasks. It starts again after each reset. */
@component("day_countdown")
export class DayCountdown extends CommonCountdown {
  private label: Label;

  follow(label: Label) {
    this.label = label;
    this.begin();
  }

  private begin() {
    const end = Math.floor(GameDataPlayer.getGamePlayer().timeManger.dailyTaskResetTime / 1000);
    this.init(end, (secondsLeft) => {
      this.label.text = TimeUtils.getFormatTime(Math.max(0, secondsLeft));
      // Wait for a second, because the server sends the next reset time shortly after the reset.
      if (secondsLeft <= 0) this.scheduleOnce(this.begin, 1);
    });
  }
}
