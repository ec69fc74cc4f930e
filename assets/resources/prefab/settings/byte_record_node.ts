import { label, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { outlined } from "#kit/text";

/** The button of the screen recorder, for the hall's main view. */
export default () =>
  node("byte_record_node", { width: 84, height: 100, components: [part("ByteRecorderBtnComp")] }, [
    sprite("record_btn", "images/kit/round_blue", {
      y: 12,
      width: 68,
      height: 68,
      components: [pressable()],
    }),
    sprite("record", "images/icon/play", { y: 16, width: 56, height: 56 }),
    sprite("record_ing", "images/icon/pause", { y: 16, width: 56, height: 56, active: false }),
    label("startLab", "i18n_15", outlined(20), { y: -40, width: 100, height: 42, lineHeight: 20 }),
    label("ingLab", "i18n_16", outlined(20), { y: -32, width: 100, height: 26, active: false }),
    label("time", "00:00", outlined(22), { y: 58, active: false }),
  ]);
