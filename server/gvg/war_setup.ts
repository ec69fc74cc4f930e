import { GameEntity } from "#scripts/entity/game_entity";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import { getCityType, WarRoads } from "#scripts/game_data/rules/guild_war_rules";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "#server/game/fights/lineups";
import type { Person } from "#server/game/inhabitants/player_directory";
import { tables } from "#server/game/tables";
import type { Party } from "./participants";
import { getWarSetting } from "./settings";
import { FULL_PERCENT, setArmyLineup, type Troop, type WarRules } from "./war";

export const warRules: WarRules = {
  roads: new WarRoads(tables.GVGMapPathConfigData ?? []),
  getCityType: (cityId) => getCityType(tables, cityId) ?? { CityHp: 0, CityScore: 0 },
  secondsPerTile: getWarSetting("MARCH_UNIT_TIME"),
  reviveSeconds: getWarSetting("REVIVE_CD"),
  fightEnergy: getWarSetting("PVP_ENERGY_COST"),
  siegeEnergy: getWarSetting("PVC_ENERGY_COST"),
};

/**
 * Converts a line-up to the form in which the war stores it. Leaves out gloops that the player doesn't own.
 */
export const createTroops = ({ record }: Pick<Person, "record">, gloopIds: readonly number[]): Troop[] =>
  gloopIds.flatMap((id, index) => {
    const gloop = record.GloopManager.get(id);
    return gloop ? { id, isHelper: index >= FIGHTER_COUNT, level: gloop.Level, star: gloop.Star } : [];
  });

/** Returns a new map with all armies at home. */
export function createMap(warId: number, parties: readonly Party[], now: number): GVGMain {
  const main = new GameEntity.GVGMain();
  Object.assign(main, { GVGId: 1, WarID: warId });
  for (const id of Object.keys(tables.GVGMapRelationConfigData.getAll()).map(Number))
    main.GVGCity.getOrCreate(id, { CityId: id, CityHP: warRules.getCityType(id).CityHp });
  const maps = Object.values(tables.GVGCityRandomConfigData.getAll());
  const { HomeCity } = maps[warId % maps.length];
  for (const [index, party] of parties.entries())
    addParty(main, party, HomeCity[index % HomeCity.length], now);
  return main;
}

function addParty(main: GVGMain, party: Party, HomeId: number, now: number) {
  main.GVGGuild.getOrCreate(party.id, {
    GuildID: party.id,
    ServerId: party.serverId,
    GuildName: party.name,
    GuildIcon: party.icon,
    GuildLevel: party.level,
    HomeId,
    SignupTime: now,
  });
  const home = main.GVGCity.get(HomeId);
  if (home && !home.GuildId) home.GuildId = party.id;
  for (const member of party.members) main.GVGPlayer.add(member.id, createArmy(member, party, HomeId));
}

function createArmy(person: Person, party: Party, home: number) {
  const { record } = person;
  const army = new GameEntity.GameGVGPlayer();
  Object.assign(army, {
    PlayerId: person.id,
    ServerId: record.ServerId,
    GuildId: party.id,
    image_url: record.StringPropMgr.image_url,
    gloop_image: record.StringPropMgr.gloop_image,
    Name: person.name,
    StayCityId: home,
    FromCityId: home,
    EnergyNum: FULL_PERCENT,
    PlayerFp: person.power,
    RevivalTimes: getWarSetting("REVIVE_FREE_TIMES"),
  });
  setArmyLineup(army, createTroops(person, getLineup(record, AppConst.GuildGVGType)));
  return army;
}
