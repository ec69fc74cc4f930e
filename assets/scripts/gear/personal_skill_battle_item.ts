import { component } from "#engine/component";
import { GameDataSkill } from "./gamedata_skill";
import { WornSlot } from "./worn_slot";

/** A slot for a skill book. */
@component("personal_skill_battle_item")
export class PersonalSkillBattleItem extends WornSlot {
  protected override readonly goods = GameDataSkill;
}
