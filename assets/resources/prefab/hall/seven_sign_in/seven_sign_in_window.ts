import { label } from "#kit/build";
import { plate } from "#kit/panels";
import { sevenDaysWindow } from "../seven_days_login/parts";
import day from "./seven_sign_in_item";
import greatDay from "./seven_sign_in_item_big";

/** A text that announces the rewards of the coming days. */
const nextRewardText = plate("promise", { y: -450, width: 620, height: 50 }, [
  label("text:lab", "", "bright", { width: 590, height: 40 }),
]);

export default () => sevenDaysWindow("seven_sign_in_window", "i18n_366", day(), greatDay(), [nextRewardText]);
