import { label, node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { textStyles } from "#kit/text";
import { launchScreen } from "./launch_parts/launch_screen";

/** The scene after the loading screen, in which the player signs in. */
export default () =>
  launchScreen(part("LoginScene"), [
    button("login:but", "green", "i18n_31040009", {
      y: -22,
      width: 380,
      height: 116,
      size: 54,
      active: false,
    }),
    label("uid:lab", "", textStyles.brightTiny, { left: 16, bottom: 10 }),
    node("clear_cache", { y: -53, width: 660, height: 132, active: false }, [
      card("card", { width: 660, height: 132 }),
      label("title:lab", "", textStyles.heading, { left: 20, y: 30, width: 400, height: 42 }),
      label("text:lab", "", textStyles.quiet, { left: 20, y: -24, width: 400, height: 62 }),
      button("button:but", "blue", "i18n_12699", { x: 206, width: 210, height: 84, size: 30 }),
    ]),
  ]);
