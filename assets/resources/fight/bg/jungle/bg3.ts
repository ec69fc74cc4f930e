import { node, sprite } from "#kit/build";

/**
 * A layer as high as the strip that shows the fight. The offset of the image cancels the layer's position in
 * `BgSkinConfig`.
 */
export default node("bg3", { width: 1440, height: 560 }, [
  sprite("bg3:spr", "images/fighting_bg/jungle/bg3", { y: 273 }),
]);
