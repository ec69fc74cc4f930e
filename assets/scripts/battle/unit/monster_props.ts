import type * as battle from "#scripts/battle/facts/battle_types";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";

/** What a newcomer's gloop has as well. */
const CRITICAL_DAMAGE = 1.5;

type Factors = readonly [attack: number, hp: number];

/** What the level of a dungeon, journey or trial does to its monsters, on top of the stage. */
function levelFactors(fightId: number, level: number): Factors {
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

/** The numbers that a monster fights with on the field's stage, as `initFightProp` takes them. */
export function monsterProps(field: battle.FightField, unitSid: number): Readonly<Record<string, number>> {
  const npc = ConfigLoad.NpcAttributeData.getDataById(unitSid);
  if (!npc) return {};
  const stage = field._fight_controller?.getFieldStateData();
  const [attack, hp] = levelFactors(field._fight_id, field._fight_level);
  // The lamp's boss has a bar for each level, and brings in the next one by itself.
  const isLamp = field._fight_id === AppConst.DungeonTypeLampId;
  return {
    attack: npc.Attack * (stage?.ATKPower ?? 1) * attack,
    hp: isLamp ? (field.getLampHp(1) ?? 0) : npc.Hp * (stage?.HPPower ?? 1) * hp,
    moveSpeed: npc.Speed,
    // Some stages give everybody critical hits.
    critDmg: CRITICAL_DAMAGE,
    CritExtProp: 1,
  };
}
