import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { TimedDraw } from "#scripts/commons/draws/timed_draw";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { WING_GUARANTEE_ROW } from "#scripts/game_data/rules/draw_rules";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/**
 * The draw for wings. From time to time a draw is free. After a number of draws without wings, the next one
 * is guaranteed to contain some.
 */
class DrawWing extends TimedDraw {
  readonly gOpenId = GlobalCfgId.WINGS;
  readonly lock = SystemTargetType.Wing;

  override init() {
    super.init();
    register_handler("GameWingsManager", "WingsDraw", () => this.updateRedDotState());
  }

  getNextFreeTime() {
    return GameDataPlayer.getGamePlayer().WingsManager.WingsDraw.NextFreeTime;
  }

  /** Number of draws within which at least one contains wings. */
  getWingMinimum() {
    return ConfigLoad.GlobalConfigData.getInt(WING_GUARANTEE_ROW);
  }

  protected override notifyFreeDraw() {
    Notifier.trigger(GameEventType.DRAW_WING_FREE);
  }
}

const gamedata_draw_wing = new DrawWing();
export default gamedata_draw_wing;

bus.setModule("gamedata_draw_wing", gamedata_draw_wing);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw_wing: DrawWing;
  }
}
