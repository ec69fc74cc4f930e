import { DESIGN_SIZE, label, nineSlice, node, skeleton, sprite } from "#kit/build";

export default () =>
  node("loading_window", DESIGN_SIZE, [
    nineSlice("content", "images/kit/toast", { width: 360, height: 310, active: false }, [
      sprite("spinner", "images/kit/spinner", { y: 38, width: 196, height: 196 }),
      skeleton("runner", "animation/gloop/dollop", { y: 4, scale: 0.5, animation: "run" }),
      sprite("wifi", "images/icon/no_network", { x: 132, y: 106, width: 60, height: 60, active: false }),
      label("title:lab", "i18n_375", "bright", { y: -106, width: 316, height: 72 }),
    ]),
  ]);
