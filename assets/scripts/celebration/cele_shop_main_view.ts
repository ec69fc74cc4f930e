import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { fitBoard } from "./board_height";
import { GetCeleShopData } from "./cele_shop_data";
import type { ShopEntry } from "./cele_shop_item";
import { CelebrationViewBase } from "./celebration_view_base";

/** Part of the panel's height that the list doesn't use. */
const LIST_MARGINS = 20;
const ITEMS_PER_ROW = 3;

/** A shop of the celebration. */
@component("cele_shop_main_view")
export class CeleShopMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/cele_shop/cele_shop_main_view";

  @ncg("bg") board: Node;
  @ncg({ path: "bg.scenery.figure2", type: "Sprite" }) shopImage: Sprite;
  @ncg({ path: "table_list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    fitBoard(this.node, this.board, this.list, LIST_MARGINS);
    // Reload after a login, because only the server knows of purchases made just before the connection was
    // lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.loadPurchases, this);
  }

  override initComplete() {
    GF.setTexture(this.shopImage, `images/hall/celebration/icon/${this.data.ActType}`);
    this.loadPurchases();
  }

  private loadPurchases() {
    void GetCeleShopData(this.data.ID)?.reqGameShopRecord(this.safeCall(() => this.updateUI()));
  }

  updateUI() {
    const celeShopData = GetCeleShopData(this.data.ID);
    if (!celeShopData) return;
    const records = celeShopData.getGameShopMap().values();
    const goods = records
      .sort((a, b) => a.GoodsId - b.GoodsId)
      .map((data): ShopEntry => ({ data, celeShopData }));
    this.list.createCellListByData(GF.getTableViewList(goods, ITEMS_PER_ROW), true);
  }
}
