import { label } from "#kit/build";
import { gloopNewsWindow } from "./personal_role_activate_window";

export default () =>
  gloopNewsWindow("personal_role_fashion_pop_window", "i18n_31060002", [
    label("bonus:lab", "", "gold", { y: -20, width: 600 }),
  ]);
