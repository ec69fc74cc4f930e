import { node, sprite } from "#kit/build";

/**
 * A layer as high as the strip that shows the fight. The offset of the images cancels the layer's position in
 * `BgSkinConfig`.
 */
export default node("bg0", { width: 1440, height: 560 }, [
  sprite("bg0:spr", "images/fighting_bg/jungle/bg0", { y: -132 }),
  sprite("bg1:spr", "images/fighting_bg/jungle/bg1", { y: -132 }),
]);
