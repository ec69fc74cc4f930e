import type { FieldLineupInfo } from "#scripts/battle/facts/fight_info";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Const } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { TerritoryManager } from "./gamedata_territory";
import type { FoughtFight } from "./territory_const";
import { ownId } from "./territory_lands";

interface FightReport {
  PlayerInfo?: FieldLineupInfo;
  TargetInfo?: FieldLineupInfo;
}

/** Shows a fight for a land in the hall, whose tab gives way to it. Its end leads back to the land. */
export function showFight(fight: FoughtFight, report: FightReport) {
  const own = [report.PlayerInfo, report.TargetInfo].find((side) => side?.PlayerId === ownId());
  TerritoryManager.fight = { ...fight, hero: own?.LineupGloopIds?.find(Boolean) };
  const { TERRITORY_MINE } = Const.BOTTOM_TOGGLE;
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, TERRITORY_MINE, { checkIndex: false, close: true });
  // A lost fight has a code, and is to be seen all the same.
  Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, { ...report, Code: 0 });
}
