import type * as battle from "#scripts/battle/definitions/battle_types";
import { ArenaPvpFightUnit } from "#scripts/battle/modes/arena_pvp_fight_unit";
import { BuildingsFightUnit } from "#scripts/battle/modes/buildings_fight_unit";
import { ChampionFightUnit } from "#scripts/battle/modes/champion_fight_unit";
import { CoinFightUnit } from "#scripts/battle/modes/coin_fight_unit";
import { GuildBossFightUnit } from "#scripts/battle/modes/guild_boss_fight_unit";
import { GuildGvgFightUnit } from "#scripts/battle/modes/guild_gvg_fight_unit";
import { LampFightUnit } from "#scripts/battle/modes/lamp_fight_unit";
import { WestJourneyFightUnit } from "#scripts/battle/modes/west_journey_fight_unit";
import { WorldBossFightUnit } from "#scripts/battle/modes/world_boss_fight_unit";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { FightUnit } from "./fight_unit";

type UnitClass = new (field: battle.FightField) => battle.FightUnit;

interface UnitClasses {
  /** Class of a player's gloop. */
  gloop?: UnitClass;
  monster?: UnitClass;
}

/** Unit classes by fight ID. Where one is missing, the unit is a plain unit or a building. */
const classesByFightId: Readonly<Record<number, UnitClasses | undefined>> = {
  [AppConst.DungeonTypeLampId]: { monster: LampFightUnit },
  [AppConst.GuildBossType]: { monster: GuildBossFightUnit },
  [AppConst.TournamentType]: { gloop: ChampionFightUnit },
  [AppConst.DungeonTypeCoinId]: { gloop: CoinFightUnit },
  [AppConst.ArenaPVPType]: { gloop: ArenaPvpFightUnit },
  [AppConst.GuildGVGType]: { gloop: GuildGvgFightUnit },
  [AppConst.DomainFight]: { gloop: ArenaPvpFightUnit },
  [AppConst.DomainBBQSmall]: { gloop: ArenaPvpFightUnit },
  [AppConst.DomainBBQMiddle]: { gloop: ArenaPvpFightUnit },
  [AppConst.DomainBBQBig]: { gloop: ArenaPvpFightUnit },
  [AppConst.FriendPracticeType]: { gloop: ArenaPvpFightUnit },
  [AppConst.FarmStealType]: { gloop: ArenaPvpFightUnit },
  [AppConst.WestJourneyId]: { gloop: WestJourneyFightUnit, monster: WestJourneyFightUnit },
  [AppConst.DungeonMountId]: { gloop: WestJourneyFightUnit, monster: WestJourneyFightUnit },
  [AppConst.WorldBossType]: { gloop: WorldBossFightUnit, monster: LampFightUnit },
};

export function getUnitClass(fightId: number, unitSid: number, hasPlayer: boolean): UnitClass {
  const classes = classesByFightId[fightId];
  if (hasPlayer) return classes?.gloop ?? FightUnit;
  const isBuilding =
    ConfigLoad.NpcAttributeData.getDataById(unitSid)?.NPCType === AppConst.MonsterType.Buildings;
  // If a fight has its own monster class, buildings use it as well, except at the world boss.
  if (isBuilding && (!classes?.monster || fightId === AppConst.WorldBossType)) return BuildingsFightUnit;
  return classes?.monster ?? FightUnit;
}
