import { DESIGN_SIZE, label, nineSlice, node } from "#kit/build";

export default () =>
  node("msg_box_tip", DESIGN_SIZE, [
    nineSlice("panel", "images/kit/toast", { y: 160, width: 400, height: 70 }, [
      label("text:lab", "i18n_3", "bright"),
    ]),
  ]);
