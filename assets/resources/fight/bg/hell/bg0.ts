import { node, sprite } from "#kit/build";

/** As high as the strip: the pictures take back the layer's own height. */
export default node("bg0", { width: 1440, height: 560 }, [
  sprite("bg0:spr", "images/fighting_bg/hell/bg0", { y: -122 }),
]);
