/*
 * Types of the battle's classes, which all depend on one another. To avoid circular imports, import a class
 * itself only to create instances.
 */

import type { FightUnit } from "#scripts/battle/unit/fight_unit";

export type { FieldController } from "#scripts/battle/field/field_controller";
export type { FightField } from "#scripts/battle/field/fight_field";
export type { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
export type { SkillHandlerContainer } from "#scripts/battle/skill_script/skill_handler_container";
export type { DamageHandler } from "#scripts/battle/unit/damage_handler";
export type { DamageInfo } from "#scripts/battle/unit/damage_info";
export type { FightUnit } from "#scripts/battle/unit/fight_unit";
export type { SkillEventMarker } from "#scripts/battle/unit/skill_event_marker";
export type { SkillState } from "#scripts/battle/unit/skill_state";
export type { UnitAttack } from "#scripts/battle/unit/unit_attack";
export type { UnitController } from "#scripts/battle/unit/unit_controller";
export type { UnitSkill } from "#scripts/battle/unit/unit_skill";
export type { GamePlayer } from "#scripts/entity/game_player";

/** Numbers that an attack or event passes to the script that it runs. */
export type RunParams = readonly number[] | null;

/** Unit that a script runs for. */
export type ActingUnit = FightUnit | null | undefined;
