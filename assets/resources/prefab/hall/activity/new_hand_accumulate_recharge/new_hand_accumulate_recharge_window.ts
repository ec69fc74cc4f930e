/*
 * Builds a recharge page from the shared template, with its own names.
 */
import { rechargePage } from "../accumulate_recharge/recharge_page";

export default () =>
  rechargePage("new_hand_accumulate_recharge_window", "i18n_11962", "new_hand_accumulate_recharge_item");
