import { clock } from "#engine/clock";
import {
  BBQ_state,
  DomainDataUpdateType,
  type DomainReportType,
} from "#scripts/game_data/rules/territory_rules";
import type { Duel } from "../fights/arranged_fights";
import type { Player } from "../player";
import { getWaitingTribute } from "./territory_bonds";
import { getOwnBarbecueState } from "./territory_grills";
import { editHome, readHome } from "./territory_homes";
import { storeReplay } from "./territory_replays";

const MAX_REPORTS = 50;

/**
 * Adds a report about another person's action that affects the player, and notifies the player if they are
 * online.
 */
export function addReport(
  player: Player,
  type: DomainReportType,
  other: number,
  { at = clock.now(), fight }: { at?: number; fight?: Duel } = {},
) {
  const home = editHome(player);
  home.lastReport++;
  if (fight) storeReplay(player, home.lastReport, fight);
  home.reports = [...home.reports, { id: home.lastReport, type, at, other, isRead: false }].slice(
    -MAX_REPORTS,
  );
  notifyTerritory(player, [DomainDataUpdateType.Report, DomainDataUpdateType.BBQ]);
}

export const notifyTerritory = (player: Player, kinds: readonly DomainDataUpdateType[]) =>
  player.push("DomainPush", { Data: [...kinds] });

/** Notifies the owner of a grill that a guest has come or left, because they may be looking at it. */
export function notifyGrillOwner({ players, id }: Player, owner: number) {
  const grillOwner = owner === id ? undefined : players.findInMemory(owner);
  if (grillOwner) notifyTerritory(grillOwner, [DomainDataUpdateType.BBQ]);
}

/** Returns the notification for the most important event in the player's camp, except on the farm. */
export function getPendingNews({ players, id }: Player): DomainDataUpdateType {
  const home = readHome(players, id);
  if (!home) return DomainDataUpdateType.None;
  if (home.reports.some(({ isRead }) => !isRead)) return DomainDataUpdateType.Report;
  const stakes = Object.values(home.stakes);
  if (stakes.some((stake) => getOwnBarbecueState(stake) === BBQ_state.unclaimed))
    return DomainDataUpdateType.BBQ;
  return getWaitingTribute(players, id) > 0 ? DomainDataUpdateType.Tribute : DomainDataUpdateType.None;
}
