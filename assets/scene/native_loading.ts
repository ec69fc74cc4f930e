import { label, part } from "#kit/build";
import { textStyles } from "#kit/text";
import { launchScreen } from "./launch_parts/launch_screen";

/** The first scene that a player sees. */
export default () =>
  launchScreen(part("nativeLoading"), [
    label("app_version:lab", "", textStyles.brightTiny, { left: 16, bottom: 10 }),
  ]);
