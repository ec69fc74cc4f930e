import type * as battle from "#scripts/battle/definitions/battle_types";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";

/** Critical damage of monsters, the same as for a new player's gloop. */
const CRITICAL_DAMAGE = 1.5;

type Factors = readonly [attack: number, hp: number];

/**
 * Returns the factors for the level of a dungeon, the Heavenly Palace or the mount trial, in addition to
 * those of the stage.
 */
function getLevelFactors(fightId: number, level: number): Factors {
  if (fightId === AppConst.WestJourneyId) {
    const row = ConfigLoad.WestJourneyRewardsConfigData.getOne(level);
    return [row?.DNTGATKPower ?? 1, row?.DNTGHPPower ?? 1];
  }
  if (fightId === AppConst.DungeonMountId) {
    const row = ConfigLoad.DungeonMountConfigData.getOne(level);
    return [row?.MountATKPower ?? 1, row?.MountHPPower ?? 1];
  }
  const attackColumn = AppConst.ZonesAttPowerAttackMap[fightId];
  const hpColumn = AppConst.ZonesAttPowerHpMap[fightId];
  const row = ConfigLoad.ZonesAttPowerConfigData.getOne(level) as Record<string, unknown> | undefined;
  if (!row || !attackColumn || !hpColumn) return [1, 1];
  return [Number(row[attackColumn]), Number(row[hpColumn])];
}

/** Returns the properties of a monster on the field's current stage, as `initFightProp` expects them. */
export function getMonsterProps(field: battle.FightField, unitSid: number): Readonly<Record<string, number>> {
  const npc = ConfigLoad.NpcAttributeData.getDataById(unitSid);
  if (!npc) return {};
  const stage = field._fight_controller?.getFieldStateData();
  const [attack, hp] = getLevelFactors(field._fight_id, field._fight_level);
  // In the Lamp Trial, the boss has one health bar per level and refills itself, so start with the first.
  const isLamp = field._fight_id === AppConst.DungeonTypeLampId;
  return {
    attack: npc.Attack * (stage?.ATKPower ?? 1) * attack,
    hp: isLamp ? (field.getLampHp(1) ?? 0) : npc.Hp * (stage?.HPPower ?? 1) * hp,
    moveSpeed: npc.Speed,
    // Monsters need critical damage, too, because some stages give all units critical hits.
    critDmg: CRITICAL_DAMAGE,
    CritExtProp: 1,
  };
}
