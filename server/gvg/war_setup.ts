import { GameEntity } from "#scripts/entity/game_entity";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import { getCityType, WarRoads } from "#scripts/game_data/rules/guild_war_rules";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { AppConst } from "#scripts/protocol/app_const";
import { getLineup } from "#server/game/fights/lineups";
import type { Person } from "#server/game/inhabitants/player_directory";
import { tables } from "#server/game/tables";
import type { Party } from "./participants";
import { warSetting } from "./settings";
import { FULL_PERCENT, lineUp, type Troop, type WarRules } from "./war";

export const warRules: WarRules = {
  roads: new WarRoads(tables.GVGMapPathConfigData ?? []),
  cityKind: (cityId) => getCityType(tables, cityId) ?? { CityHp: 0, CityScore: 0 },
  secondsPerTile: warSetting("MARCH_UNIT_TIME"),
  reviveSeconds: warSetting("REVIVE_CD"),
  fightEnergy: warSetting("PVP_ENERGY_COST"),
  siegeEnergy: warSetting("PVC_ENERGY_COST"),
};

/** Returns a line-up as it goes to war, with only the gloops that the player has. */
export const troopsOf = ({ record }: Pick<Person, "record">, gloopIds: readonly number[]): Troop[] =>
  gloopIds.flatMap((id, index) => {
    const gloop = record.GloopManager.get(id);
    return gloop ? { id, isHelper: index >= FIGHTER_COUNT, level: gloop.Level, star: gloop.Star } : [];
  });

/** Returns a new map with all armies at home. */
export function newWar(warId: number, parties: readonly Party[], now: number): GVGMain {
  const main = new GameEntity.GVGMain();
  Object.assign(main, { GVGId: 1, WarID: warId });
  for (const id of Object.keys(tables.GVGMapRelationConfigData.getAll()).map(Number))
    main.GVGCity.getOrCreate(id, { CityId: id, CityHP: warRules.cityKind(id).CityHp });
  const maps = Object.values(tables.GVGCityRandomConfigData.getAll());
  const { HomeCity } = maps[warId % maps.length];
  for (const [index, party] of parties.entries())
    settleParty(main, party, HomeCity[index % HomeCity.length], now);
  return main;
}

function settleParty(main: GVGMain, party: Party, HomeId: number, now: number) {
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
  for (const member of party.members) main.GVGPlayer.add(member.id, armyOf(member, party, HomeId));
}

function armyOf(person: Person, party: Party, home: number) {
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
    RevivalTimes: warSetting("REVIVE_FREE_TIMES"),
  });
  lineUp(army, troopsOf(person, getLineup(record, AppConst.GuildGVGType)));
  return army;
}
