import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { formatCostumeBonuses } from "#scripts/commons/goods/bonus_texts";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { PopUp } from "#scripts/global/windows/pop_up";

/** An enlarged view of a costume, with its bonuses. */
@component("personal_role_fashion_info_window")
export class PersonalRoleFashionInfoWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/role/personal_role_fashion_info_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;
  override clickHide = true;

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.role:ske") role: Skeleton;
  @ncg("window.hero:lab") hero: Label;
  @ncg("window.des:lab") descriptionLabel: Label;
  @ncg("window.bonus.value:lab") bonusLabel: Label;

  override onShow({ ID, HeroID, RoleID, FashionName, OwnAttributes }: TableRow<"FashionConfigData">) {
    this.title.text = FashionName;
    this.hero.text = GameDataRole.getRoleCfgDataById(HeroID)?.roleName ?? "";
    this.descriptionLabel.text = ConfigLoad.ItemConfigData.getItemInfo(ID)?.desc ?? "";
    this.bonusLabel.text = formatCostumeBonuses(OwnAttributes);
    showFigure(this.role, RoleID);
  }
}
