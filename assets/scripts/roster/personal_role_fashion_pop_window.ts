import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { formatCostumeBonuses } from "#scripts/commons/goods/bonus_texts";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GloopNewsWindow } from "./gloop_news_window";

/** Shows a costume that the player has just received. */
@component("personal_role_fashion_pop_window")
export class PersonalRoleFashionPopWindow extends GloopNewsWindow {
  static readonly resPath: string = "prefab/hall/personal/role/personal_role_fashion_pop_window";

  @ncg("window.bonus:lab") bonusLabel: Label;

  override onShow({ RoleID, FashionName, OwnAttributes }: TableRow<"FashionConfigData">) {
    this.showRole(RoleID, FashionName);
    this.bonusLabel.text = formatCostumeBonuses(OwnAttributes);
  }
}
