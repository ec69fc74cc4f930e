import { node } from "#kit/build";
import { button } from "#kit/buttons";

export default () =>
  node("ad_privilege_card_jump_view", { width: 520, height: 100 }, [
    button("jump:but", "purple", "i18n_31210004", { width: 500, height: 84, size: 26 }),
  ]);
