import { bus } from "#scripts/client_core/modules/business";
import { TimedDraw } from "#scripts/commons/draws/timed_draw";
import { register_handler } from "#scripts/entity/watchers";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

/** The Trace Summon, which draws gloops from a permanent pool. */
class DrawRoleForever extends TimedDraw {
  readonly gOpenId = 17;
  readonly lock = SystemTargetType.GLOOPDRAW;

  override init() {
    super.init();
    register_handler("GameRoleDrawManager", "NextFreeTime", () => this.updateRedDotState());
  }

  getNextFreeTime() {
    return GameDataPlayer.getGamePlayer()?.RoleDrawManager?.NextFreeTime ?? 0;
  }
}

const gamedata_draw_role_forever = new DrawRoleForever();
export default gamedata_draw_role_forever;

bus.setModule("gamedata_draw_role_forever", gamedata_draw_role_forever);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw_role_forever: DrawRoleForever;
  }
}
