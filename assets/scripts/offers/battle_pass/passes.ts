import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { BattlePassData } from "./battlepass_data";

export enum Pass {
  advanced = 1,
  senior = 2,
}

export const passNames = { [Pass.advanced]: "i18n_180", [Pass.senior]: "i18n_8000166" };

const BOUGHT_TEXT = "i18n_761";

export function isPassBought(pass: Pass) {
  return pass === Pass.senior ? BattlePassData.isBuySenior() : BattlePassData.isBuyAdvance();
}

export function getPassProduct(pass: Pass) {
  const theme = BattlePassData.getBpCurCfg();
  const id = pass === Pass.senior ? theme?.SeniorproductID : theme?.productID;
  return id ? ShopData.getProductInfo(id) : undefined;
}

export function getPassPriceText(pass: Pass) {
  const product = getPassProduct(pass);
  if (isPassBought(pass)) return BOUGHT_TEXT;
  return product ? ShopData.getProductShowPrice(product) : "";
}

/** Shows how much more a pass is worth than it costs, or hides the ribbon if that isn't known. */
export function showRebate(label: Label, pass: Pass) {
  const rebate = getPassProduct(pass)?.rebate ?? "";
  label.text = rebate;
  (label.node.parent as Node).active = rebate !== "";
}
