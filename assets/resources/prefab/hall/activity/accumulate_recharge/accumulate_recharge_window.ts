import { rechargePage } from "./recharge_page";

export default () => rechargePage("accumulate_recharge_window", "i18n_26000050", "accumulate_recharge_item");
