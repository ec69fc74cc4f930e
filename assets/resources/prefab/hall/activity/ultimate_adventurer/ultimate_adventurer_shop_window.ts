import { listWindow } from "./lists";
import offer from "./ultimate_adventurer_shop_item";

export default () => listWindow("ultimate_adventurer_shop_window", "i18n_13955", offer);
