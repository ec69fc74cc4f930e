import { node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner } from "#kit/panels";

const DECORATIONS = "images/hall/decorate/";
/**
 * Size of a frame. Larger than the avatar, because the images of frames have a margin for parts that extend
 * beyond the frame.
 */
const frame = { width: 132, height: 132 };
const face = { width: 64, height: 64 };

/** An avatar in its frame, 100 units wide. Scale it for another size. */
export default () =>
  node("common_head", { width: 100, height: 100 }, [
    inner("sky", { width: 74, height: 74, tone: "sky" }),
    sprite("defaultHead", `${DECORATIONS}head`, face),
    sprite("head", `${DECORATIONS}head`, face),
    sprite("defaultHeadBox", `${DECORATIONS}11141000`, frame),
    sprite("head_box", `${DECORATIONS}11141000`, frame),
    node("click", { width: 100, height: 100, components: [pressable()] }),
  ]);
