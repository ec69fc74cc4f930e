import { component } from "#engine/component";
import { GameDataLineup } from "./gamedata_lineup";
import { PersonalRoleItem } from "./personal_role_item";

/** A gloop that can be chosen for a line-up. The list decides what a tap does. */
@component("select_heroes_item")
export class SelectHeroesItem extends PersonalRoleItem {
  override onClickSelect() {
    this.clickcb?.(this.roleId);
  }

  /** Marks the gloop if it is in the current selection. Called for all cards when the selection changes. */
  markIfChosen() {
    this.onSelected();
    this.battle.active = this.isInLineup();
  }

  protected override onSelected() {
    this.select.active = this.isInLineup();
  }

  protected override isInLineup() {
    return GameDataLineup.selectList.includes(this.roleId);
  }
}
