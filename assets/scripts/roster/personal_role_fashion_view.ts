import { component } from "#engine/component";
import { BaseView } from "#scripts/client_core/base_view";
import type { TableRow } from "#scripts/game_data/tables/table_rows";

@component("personal_role_fashion_view")
export class PersonalRoleFashionView extends BaseView {
  initData(_rows: readonly TableRow<"FashionConfigData">[], _gloopId: number) {}
}
