import { component } from "#engine/component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ShopCycleType, ShopData } from "#scripts/commons/shop/shop_data";
import type { DayOffer } from "#scripts/commons/shop/shop_day_item1";
import { ExchangeItems, GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { type Cell, CellPage } from "./cell_page";

/** Maximum number of rewards in an offer that fits half a row. */
const MAX_REWARDS_IN_HALF_ROW = 4;
const TEST_PRODUCT_ID = "H5_P20551_cs3";

const isSmall = ({ content }: DayOffer) => content.length <= MAX_REWARDS_IN_HALF_ROW;

/** Two small offers share a row. Large ones follow, one per row. */
function toCells(offers: readonly DayOffer[]): Cell[] {
  const small = offers.filter(isSmall);
  const pairs = small.flatMap((_offer, index) => (index % 2 === 0 ? [small.slice(index, index + 2)] : []));
  const large = offers.filter((offer) => !isSmall(offer));
  return [
    ...pairs.map((pair) => ["shop_day_item4", pair] as const),
    ...large.map((offer) => ["shop_day_item5", [offer]] as const),
  ];
}

/** Products that can be bought again each day or each week. */
@component("shop_day_view")
export class ShopSpreeView extends CellPage {
  static readonly resPath = "prefab/hall/shop/day/shop_day_view";

  protected override getCells(): Cell[] {
    const products = ShopData.getDayWeekShops().flatMap((id) => ShopData.getProductInfo(id) ?? []);
    const getProducts = (cycle: ShopCycleType) =>
      products.filter(({ cycle_typeId }) => cycle_typeId === cycle);
    const daily = [...getFreeOffers(), ...getTestOffers(), ...getProducts(ShopCycleType.perday)];
    return [
      ["shop_day_title"],
      ...toCells(daily),
      ["shop_week_title"],
      ...toCells(getProducts(ShopCycleType.perweek)),
    ];
  }
}

function getFreeOffers(): DayOffer[] {
  const offer = GameDataExchange.getExchangeConfig(ExchangeItems.everyFreeGem);
  return offer ? [{ ...offer, cycle_typeId: "free", displayName: offer.name }] : [];
}

function getTestOffers(): DayOffer[] {
  const isOn = DEBUG_MODEL && SystemInfo.sandboxShop;
  const product = isOn ? ShopData.getProductInfo(TEST_PRODUCT_ID) : undefined;
  return product ? [product] : [];
}
