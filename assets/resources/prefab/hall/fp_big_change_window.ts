import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { ribbon } from "#kit/panels";
import { outlined } from "#kit/text";

export default () =>
  node("fp_big_change_window", DESIGN_SIZE, [
    node("panel", { y: 236, width: 560, height: 340 }, [
      node("glow", { y: 70, width: 270, height: 270 }),
      node("stars", { y: 60, components: [part("Particles", { frame: "images/star/star_1" })] }),
      sprite("sword:spr", "images/icon/weapon", { y: 84, width: 150, height: 150 }),
      ribbon("ribbon", "i18n_31010012", { y: -18, width: 440, color: "orange" }),
      label("power:lab", "", outlined(56), { y: -96 }),
      sprite("arrow:spr", "images/icon/gain", { x: -66, y: -150, width: 42, height: 42 }),
      label("change:lab", "", "button", { x: -38, y: -150, anchorX: 0 }),
    ]),
  ]);
