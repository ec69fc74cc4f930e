import { sevenDaysWindow } from "./parts";
import day from "./seven_days_login_item";
import greatDay from "./seven_days_login_item_big";

export default () => sevenDaysWindow("seven_days_login_window", "i18n_366", day(), greatDay());
