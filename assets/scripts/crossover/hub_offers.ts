import { core } from "#scripts/client_core/modules/core_module";
import { type Gift, getClaimCount } from "#scripts/commons/shop/gifts";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { waitUntilInGame } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { CrossoverPart } from "#scripts/game_data/rules/crossover_rules";
import { GF } from "#scripts/global/definitions/global_functions";

const CLAIM_TEXT = "i18n_201";
const CLAIMED_TEXT = "i18n_210";
const SOLD_OUT_TEXT = "i18n_988";
/** Key of the shared message in the operators' share settings. */
const SHARE_KEY = "crossover";

/** Shares the event with friends, which earns a gift. Where sharing isn't possible, the gift is free. */
export function shareForGift(exchangeId: number) {
  if (!core.Frame.canShare2SNS()) return void GameDataExchange.exchangeIem(exchangeId);
  const success = async () => {
    await waitUntilInGame();
    GameDataExchange.exchangeIem(exchangeId);
  };
  core.Share.start({ shareKey: SHARE_KEY, success });
}

/** An offer on the gift page: free for sharing, or for money. */
export interface HubOffer {
  title: string;
  content: readonly string[];
  claimedCount: number;
  /** Maximum number of times that the player can take the offer; negative if there is no limit. */
  maxCount: number;
  price: string;
  canTake: boolean;
  take(): void;
}

/** Returns the offers on the gift page, with free ones first and sold-out ones last. */
export function getHubOffers(): HubOffer[] {
  const gifts = Object.values(ConfigLoad.ExchangeItemsConfigData.getAll());
  const offers = [
    ...gifts.filter(({ subActId }) => subActId === CrossoverPart.Gifts).map(createGiftOffer),
    ...getProducts().map(createProductOffer),
  ];
  return offers.sort((a, b) => Number(b.canTake) - Number(a.canTake));
}

function getProducts() {
  const storeId = ConfigLoad.ActivitySubConfigData.getField(CrossoverPart.Gifts, "storeID");
  if (!storeId) return [];
  return ShopData.getCanBuyShopsByStoreId(storeId).flatMap((id) => ShopData.getProductInfo(id) ?? []);
}

function createGiftOffer({ ID, name, content, num }: Gift): HubOffer {
  const claimedCount = getClaimCount(ID);
  const canTake = claimedCount < num;
  return {
    title: name,
    content,
    claimedCount,
    maxCount: num,
    canTake,
    price: canTake ? CLAIM_TEXT : CLAIMED_TEXT,
    take: () => shareForGift(ID),
  };
}

function createProductOffer(product: Product): HubOffer {
  const { productId, displayName: title, content, cycle_count: purchaseLimit } = product;
  const canTake = ShopData.canBuyProduct(productId, true);
  return {
    title,
    content,
    maxCount: purchaseLimit,
    canTake,
    claimedCount: ShopData.getProductBuyCount(productId),
    price: canTake ? ShopData.getProductShowPrice(product) : SOLD_OUT_TEXT,
    take: () => GF.gamePay(product),
  };
}
