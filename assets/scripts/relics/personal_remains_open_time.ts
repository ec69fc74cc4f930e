import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { PersonalRemainsOpenTimeItem } from "./personal_remains_open_time_item";

/** Shows when each type of relics unlocks. */
@component("personal_remains_open_time")
export class PersonalRemainsOpenTime extends BaseComponent {
  @ncg({ list: "item[1-7]", comp: PersonalRemainsOpenTimeItem, type: PersonalRemainsOpenTimeItem })
  items: PersonalRemainsOpenTimeItem[];

  override onLoad() {
    super.onLoad();
    for (const [position, item] of this.items.entries()) item.initData(position + 1);
  }
}
