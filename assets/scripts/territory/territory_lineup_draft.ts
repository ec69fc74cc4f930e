import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { getBBQFightType } from "#scripts/game_data/rules/territory_rules";
import { ArenaType } from "#scripts/global/definitions/game_enums";
import { AppConst } from "#scripts/protocol/app_const";
import { TerritoryManager } from "./gamedata_territory";

/** Number of slots in a line-up: fighters first, then helpers. */
export const SLOT_COUNT = 6;
const BARBECUE_TYPES = [1, 2, 3];

const isForBarbecue = (fightType: number) =>
  BARBECUE_TYPES.some((type) => getBBQFightType(type) === fightType);

/**
 * IDs of the gloops that can't join because they are used for a barbecue of another size, even if it is done
 * or was taken by another player.
 */
export function getBusyGloops(fightType: number): number[] {
  if (!isForBarbecue(fightType)) return [];
  const others = BARBECUE_TYPES.filter(
    (type) => getBBQFightType(type) !== fightType && TerritoryManager.bHaveBBQType(type),
  );
  return others.flatMap((type) => TerritoryManager.getLineInfo(getBBQFightType(type)));
}

/**
 * Returns the line-up saved for this kind of fight, without gaps. If none is saved, returns only the player's
 * first gloop. For the camp's defense, returns the main line's team instead, which defends the camp until
 * another line-up is saved.
 */
export function getInitialLineup(fightType: number, busyGloopIds: readonly number[], maxHelpers: number) {
  const isFree = (id: number) => id > 0 && !busyGloopIds.includes(id);
  const saved = TerritoryManager.getLineInfo(fightType);
  if (saved.length > 0) return saved.filter(isFree).slice(0, SLOT_COUNT);
  if (fightType !== AppConst.DomainFight) return [FIRST_GLOOP_ID].filter(isFree);
  const lineup: number[] = [];
  for (const id of GameDataLineup.getLineByType(AppConst.MainFieldType).filter(isFree))
    toggleGloop(lineup, id, maxHelpers);
  return lineup;
}

/** Adds a gloop to the line-up, or removes it. If it can't join, returns a text that says why. */
export function toggleGloop(lineup: number[], id: number, maxHelpers: number): string | undefined {
  const slot = lineup.indexOf(id);
  if (slot >= 0) {
    lineup.splice(slot, 1);
    return undefined;
  }
  if (lineup.length >= SLOT_COUNT) return `i18n_752(${SLOT_COUNT})`;
  if (lineup.length >= FIGHTER_COUNT) {
    if (lineup.length - FIGHTER_COUNT >= maxHelpers) return "i18n_1004";
    if (ConfigLoad.ArenaCommonData.getOne(ArenaType.PVP1)?.BanList.includes(id)) return "i18n_755";
    if (!GameDataRole.isSkillUnlock(id, 0, 1)) return "i18n_756";
  }
  lineup.push(id);
  return undefined;
}
