import type { GamePlayer } from "#scripts/entity/game_player";
import { AppConst } from "#scripts/protocol/app_const";
import { propValue } from "./properties";

/** The number that players compare themselves by, reckoned as on their own screens. */
export function fightingPower(record: GamePlayer) {
  const value = (name: string) => propValue(record, `${name}Prop`);
  const sum = (...names: string[]) => names.reduce((total, name) => total + value(name), 0);
  const both = (name: string) => 1 + sum(`Increased${name}`, `Decreased${name}`);

  const crit = sum("Crit", "AntiCrit") * value("CritDmg") + 1 - value("Crit");
  const damage = sum("BossDmg", "PartnerAtkSpeed", "PartnerDmg", "SkillDmg", "BaseAttack", "NormalDmg") - 4;
  const skills =
    sum("AdvancedBaseAttack", "BagSkillDmg", "PartnerNormalDmg") -
    2 +
    sum("GloopSkillCD", "GloopSkillDmgIn", "GloopSkillDmgDe");
  const resistance =
    1 + sum("AntiStun", "AntiFly", "AntiFrozen", "AntiBlinding", "AntiSilence", "AntiAllStateType");
  const control =
    1 +
    sum(
      "StunDurantion",
      "FlyDuration",
      "FrozenDuration",
      "BlindingDuration",
      "SilenceDuration",
      "AllStateTypeDuration",
    );
  const factors = [
    value("Attack") * value("AttackSpeed"),
    crit,
    1 + sum("DoubleShots", "TripleShots"),
    damage,
    skills,
    1 + sum("Miss", "HitRate"),
    1 + sum("Parry", "Accuracy"),
    1 + sum("LuckyCrit", "AntiLuckyCrit"),
    1 + sum("AbsorbHp", "AntiAbsorbHp"),
    1 + sum("FinalIncreasedDmg", "FinalDecreasedDmg"),
    both("DmgPVP"),
    resistance,
    control,
    0.5 + 0.5 / (value("SkillCD") || 1),
  ];
  const gloops = record.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.keys().length || 1;
  return (factors.reduce((product, factor) => product * factor, 1) + value("Hp")) * gloops;
}
