import { node, sprite } from "#kit/build";

/** As high as the strip: the pictures take back the layer's own height. */
export default node("bg3", { width: 1440, height: 560 }, [
  sprite("bg3:spr", "images/fighting_bg/jungle/bg3", { y: 273 }),
]);
