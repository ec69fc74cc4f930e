import { component } from "#engine/component";
import { HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";

/** Skill books. */
@component("handbook_skill")
export class HandbookSkill extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_skill";

  readonly kind = HandbookType.skill;
}
