import { node, sprite } from "#kit/build";

/** As high as the strip: the pictures take back the layer's own height. */
export default node("bg1", { width: 1440, height: 560 }, [
  sprite("bg1:spr", "images/fighting_bg/hell/bg1", { y: -48 }),
]);
