import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FIRST_GLOOP } from "#scripts/game_data/rules/first_gloop";
import { bbqFightType } from "#scripts/game_data/rules/territory_rules";
import { ArenaType } from "#scripts/global/facts/game_enums";
import { TerritoryManager } from "./gamedata_territory";

/** Fighters, then helpers. */
export const SLOTS = 6;
export const FIGHTERS = 3;
const BARBECUES = [1, 2, 3];

/** Gloops that guard a barbecue of another size cannot come along. */
export function busyGloops(fightType: number): number[] {
  if (!BARBECUES.some((type) => bbqFightType(type) === fightType)) return [];
  const others = BARBECUES.filter(
    (type) => bbqFightType(type) !== fightType && TerritoryManager.bHaveBBQType(type),
  );
  return others.flatMap((type) => TerritoryManager.getLineInfo(bbqFightType(type)));
}

/** The line-up that was saved for such a fight, without gaps. */
export function savedLineup(fightType: number, busy: readonly number[]) {
  const saved = TerritoryManager.getLineInfo(fightType);
  return (saved.length > 0 ? saved : [FIRST_GLOOP]).filter((id) => id && !busy.includes(id)).slice(0, SLOTS);
}

/** Takes a gloop out of the line-up, or lets it join. Tells why it can't. */
export function toggleGloop(list: number[], id: number, helpers: number): string | undefined {
  const place = list.indexOf(id);
  if (place >= 0) {
    list.splice(place, 1);
    return undefined;
  }
  if (list.length >= SLOTS) return `i18n_752(${SLOTS})`;
  if (list.length >= FIGHTERS) {
    if (list.length - FIGHTERS >= helpers) return "i18n_1004";
    if (ConfigLoad.ArenaCommonData.getOne(ArenaType.PVP1)?.BanList.includes(id)) return "i18n_755";
    if (!GameDataRole.isSkillUnlock(id, 0, 1)) return "i18n_756";
  }
  list.push(id);
  return undefined;
}
