import { nineSlice, node, skeleton, sprite } from "#kit/build";

export default () =>
  node("waiting_sign", { width: 110, height: 110 }, [
    nineSlice("bubble", "images/kit/toast", { width: 110, height: 110 }),
    sprite("spinner", "images/kit/spinner", { width: 88, height: 88 }),
    skeleton("runner", "animation/gloop/dollop", { y: -18, scale: 0.27, animation: "run" }),
  ]);
