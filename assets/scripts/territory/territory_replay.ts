import type { FieldLineupInfo } from "#scripts/battle/definitions/fight_info";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { TerritoryManager } from "./gamedata_territory";
import type { FoughtFight } from "./territory_const";
import { getOwnId } from "./territory_lands";

interface FightReport {
  PlayerInfo?: FieldLineupInfo;
  TargetInfo?: FieldLineupInfo;
}

/**
 * Shows a territory fight in the hall, and closes the camp's tab. After the fight, the player returns to the
 * camp.
 */
export function showFight(fight: FoughtFight, report: FightReport) {
  const ownSide = [report.PlayerInfo, report.TargetInfo].find((side) => side?.PlayerId === getOwnId());
  TerritoryManager.fight = { ...fight, hero: ownSide?.LineupGloopIds?.find(Boolean) };
  const { TERRITORY_MINE } = Const.BOTTOM_TOGGLE;
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, TERRITORY_MINE, { checkIndex: false, close: true });
  // Remove the error code, because a lost fight has one but is shown too.
  Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, { ...report, Code: 0 });
}
