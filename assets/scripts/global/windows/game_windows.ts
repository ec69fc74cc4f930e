import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { getGameTables, getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import type { StoreProduct } from "#scripts/client_core/phone/account_operations";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Const } from "#scripts/global/definitions/const2";
import { providers } from "#scripts/global/definitions/providers";
import { openWindow } from "./open_window";

export interface BoxButton {
  content: string;
  callback?: () => void;
}

export interface BoxOptions {
  title?: string;
  content?: string;
  /** Called with the player's answer, unless `btns` defines the buttons. */
  callback?: (answer: { confirm?: boolean; cancel?: boolean }) => void;
  showCancel?: boolean;
  buttons?: unknown;
  /** One or two buttons, from left to right. They replace the default ones. */
  btns?: BoxButton[];
  confirmText?: string;
  cancelText?: string;
  /** Whether the box has a checkbox, such as "Don't show again". */
  isCheckNex?: unknown;
  /** Whether the checkbox is checked at first. */
  CheckShowType?: unknown;
  /** Text beside the checkbox. */
  checkContent?: unknown;
  /** Called with the state of the checkbox when the player presses a button. */
  checkCallBack?: unknown;
  /** Whether the confirm button is red, for actions that can't be undone. */
  isRedSureBtn?: boolean;
  /** Called whenever the box closes, even without an answer. */
  closeCallback?(): void;
}

/** Fields of a product that a purchase needs. */
export interface Product extends StoreProduct {
  content: readonly string[];
}

/** Row of the table of ways to obtain something. */
export interface ObtainWay {
  good_id: number;
  desc: string;
  /** What the window's button opens, see `JumpKind` in obtain_window.ts. */
  jump_fun: number;
  icon: string;
  jump_desc: string;
  /** Packs that contain the item. The first available one is shown. */
  productgroup: string[];
}

const BOX_OPTIONS = [
  "title",
  "content",
  "callback",
  "showCancel",
  "buttons",
  "btns",
  "confirmText",
  "cancelText",
  "isCheckNex",
  "CheckShowType",
  "checkContent",
  "checkCallBack",
  "isRedSureBtn",
] as const;

/** Row of `GlobalConfigData` that enables the window with ways to obtain an item. */
const OBTAIN_WAYS_ROW_ID = 10029;

const privacyPages = ["terms", "privacy", "yy_18_policy"] as const;

/** Windows that any screen may open. */
export class GameWindowsAbility {
  showTipWindow(title: string, content: string) {
    openWindow("msg_tip_window", { title, content });
  }

  msgBox(options: BoxOptions) {
    const givenOptions = BOX_OPTIONS.filter((name) => options[name] !== undefined);
    openWindow("msg_box_window", Object.fromEntries(givenOptions.map((name) => [name, options[name]])));
  }

  openPrivacyUrl(index: number) {
    const url = SystemInfo.privacyUrl[privacyPages[index]];
    if (url) core.Device.openUrl({ url });
  }

  /** Whether a switch in `GlobalConfigData` is on. */
  bFuncOpen(id: number) {
    return Boolean(Number(getGlobalSetting(id)));
  }

  /** Shows where an item can be obtained, or only a tip that there isn't enough of it. */
  showObtainWay(itemId: number, tip = "i18n_729") {
    if (!this.openItemSource(itemId)) UIUtils.showTip(tip);
  }

  /**
   * Opens the window with ways to obtain an item. Returns false if none is known, or if the window is
   * disabled.
   */
  openItemSource(itemId: number) {
    const jumpTable = getGameTables()?.ResourceJumpConfigData;
    const jumpRow = jumpTable?.getCfgByItemId(itemId) ?? jumpTable?.getOne(itemId);
    if (!jumpRow || !this.bFuncOpen(OBTAIN_WAYS_ROW_ID)) return false;
    openWindow("obtain_window", jumpRow);
    return true;
  }

  showItemTips(itemId: number | undefined, node: Node | undefined) {
    if (itemId && node) openWindow("gift_item_tips", { itemId, pos: node.worldPosition });
  }

  getLocalItemPath(itemId: number) {
    const icon = getGameTables()?.ItemConfigData?.getItemInfo(itemId)?.itemIcon;
    return icon ? `images/item/${icon}` : `${Const.ItemsPath}item_${itemId}`;
  }

  /**
   * Buys a product, with token coins if the player has enough. The items arrive later, with
   * `RECHARGE_SUCCESS`, and are then shown automatically.
   */
  gamePay(product: Product, extra?: object, successCallback?: () => void) {
    if (core.UserInfo.showTokenPay && providers.hasCoinsFor(product))
      openWindow("token_coin_pay_window", { prodInfo: product, extra, successCallback });
    else core.SDK.createOrder(product, extra);
  }
}
