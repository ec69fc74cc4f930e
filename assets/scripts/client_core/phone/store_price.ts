import { core } from "#scripts/client_core/modules/core_module";
import type { StorePrice } from "./account_operations";

const PRODUCTS_KEY = "allProductDetail";

/** A product as offered by the store of the player's country. */
export interface ProductDetail {
  ourProductId: string;
  price: string;
}

export function storeProducts(list: ProductDetail[]) {
  core.Storage.setItem(PRODUCTS_KEY, JSON.stringify(list));
}

export function loadStoredProducts(): ProductDetail[] | undefined {
  try {
    const list = JSON.parse(core.Storage.getItem(PRODUCTS_KEY, ""));
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Reads a price as the store writes it for its country: "US$4.99", "1.234,50 €", "¥1,200". Undefined without
 * a number or a currency.
 */
export function readPrice(text: string): StorePrice | undefined {
  const number = text.match(/\d(?:[\d.,'’\s]*\d)?/)?.[0];
  if (!number) return undefined;
  // If three digits follow the last separator, it separates thousands, not decimals.
  const fractionPart = number.match(/[.,](\d{1,2}|\d{4,})$/)?.[1] ?? "";
  const wholePart = number.slice(0, number.length - fractionPart.length).replace(/\D/g, "");
  const currency = text.replace(number, "").replace(/[\s.,'’]/g, "");
  const symbol = currency.match(/[^\p{L}\d]/u)?.[0] ?? currency;
  return symbol ? { price: Number(`${wholePart}.${fractionPart}`), symbol } : undefined;
}
