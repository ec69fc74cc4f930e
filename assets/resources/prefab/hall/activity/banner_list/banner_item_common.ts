import { countdown } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { badgedButton, roundButton } from "#kit/buttons";
import { row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";

export const BANNER_SIZE = { width: 620, height: 232 };

/** An event's banner in the list of events. The left half of its image is free for the text. */
export default () =>
  node("banner_item_common", BANNER_SIZE, [
    row("back", BANNER_SIZE),
    sprite("banner:spr", "", BANNER_SIZE),
    label("bannerTitle:lab", "", outlined(32), { left: 26, top: 20, width: 420, height: 44 }),
    label("bannerDes:lab", "", textStyles.brightSmall, {
      left: 26,
      top: 70,
      width: 310,
      height: 62,
      lineHeight: 29,
      alignY: "top",
    }),
    countdown("time", "", { left: 22, bottom: 30, width: 210, height: 44, labelName: "txt:lab" }),
    badgedButton("goto:but", "green", "i18n_339", {
      right: 16,
      bottom: 14,
      width: 164,
      height: 72,
      labelName: "txt:lab",
    }),
    roundButton("help:but", "info", { right: 14, top: 12, width: 52 }),
  ]);
