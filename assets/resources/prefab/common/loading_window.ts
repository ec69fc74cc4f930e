import { label, node, part, sprite } from "#kit/build";
import { plate } from "#kit/panels";

export default () =>
  node("loading_window", { width: 720, height: 1280 }, [
    plate("content", { width: 360, height: 300, active: false }, [
      sprite("spinner", "images/kit/spinner", { y: 40, width: 176, height: 176 }),
      node("runner", {
        y: 4,
        scale: 0.62,
        components: [part("Skeleton", { path: "animation/gloop/dollop", animation: "run" })],
      }),
      sprite("wifi", "images/icon/no_network", { x: 116, y: 96, width: 64, height: 64, active: false }),
      label("title:lab", "i18n_375", "bright", { y: -100, width: 316, height: 72 }),
    ]),
  ]);
