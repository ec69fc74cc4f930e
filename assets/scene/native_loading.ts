import { label, part } from "#kit/build";
import { texts } from "#kit/text";
import { stage } from "./launch_parts/stage";

/** The first scene that a player sees. */
export default () =>
  stage(part("nativeLoading"), [label("app_version:lab", "", texts.brightTiny, { left: 16, bottom: 10 })]);
