import { component } from "#engine/component";
import { GameDataLineup } from "./gamedata_lineup";
import { PersonalRoleItem } from "./personal_role_item";

/** A gloop to choose for a line-up. What a tap does is up to the list. */
@component("select_heroes_item")
export class SelectHeroesItem extends PersonalRoleItem {
  override onClickSelect() {
    this.clickcb?.(this.roleId);
  }

  /** Whether the gloop is chosen has changed. */
  showChosen() {
    this.onSelected();
    this.battle.active = this.isInLine();
  }

  protected override onSelected() {
    this.select.active = this.isInLine();
  }

  protected override isInLine() {
    return GameDataLineup.selectList.includes(this.roleId);
  }
}
