import { component } from "#engine/component";
import { GameDataSkill } from "./gamedata_skill";
import { WornItem } from "./worn_item";

/** A skill book in the list of all books. */
@component("personal_skill_item")
export class PersonalSkillItem extends WornItem {
  static readonly resPath = "prefab/hall/personal/skill/personal_skill_item";

  protected override readonly goods = GameDataSkill;
}
