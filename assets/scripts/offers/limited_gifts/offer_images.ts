import { type Color, toColor } from "#engine/color";
import { Log } from "#scripts/client_core/reports/log";
import type { Product } from "#scripts/commons/shop/shop_data";
import type { OfferRow } from "./gamedata_time_limit";

export const IMAGE_FOLDER = "images/hall/time_limit/";

/** Offer types whose image also depends on the item. */
export const OfferKind = { Fragments: 8, Items: 9 } as const;

const violet = toColor(243, 175, 255);
const yellow = toColor(255, 232, 151);
const cyan = toColor(195, 255, 249);

const glowColors: Record<string, Color | undefined> = {
  bg_1: violet,
  bg_2: violet,
  bg_6: violet,
  bg_3: yellow,
  bg_4: yellow,
  bg_5: cyan,
  bg_7: cyan,
  bg_10: toColor(154, 115, 154),
};

export const getGlowColor = ({ pic }: Pick<Product, "pic">) => glowColors[pic] ?? toColor(255, 255, 255);

/** ID of the item that an offer is about: the first one in its condition. */
export const getOfferItemId = ({ condition }: Pick<OfferRow, "condition">) =>
  Number.parseInt(condition.split(",")[0].split("|")[0], 10) || 0;

export function getOfferImagePath({ spineID }: Pick<Product, "spineID">, row: OfferRow | undefined) {
  if (spineID) return IMAGE_FOLDER + spineID;
  if (row?.type !== OfferKind.Items) return `${IMAGE_FOLDER}type_${row?.type ?? 1}`;
  const item = getOfferItemId(row);
  if (item) return `${IMAGE_FOLDER}type_${row.type}_${item}`;
  Log.e(`timelimit cfg is error id : ${row.ID}`);
  return `${IMAGE_FOLDER}type_1`;
}
