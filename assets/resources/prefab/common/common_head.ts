import { node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { inner } from "#kit/panels";

const DECORATIONS_FOLDER = "images/hall/decorate/";
/**
 * Size of a frame. Larger than the avatar, because the images of frames have a margin for parts that extend
 * beyond the frame.
 */
const FRAME_SIZE = { width: 132, height: 132 };
const AVATAR_SIZE = { width: 64, height: 64 };

/** An avatar in its frame, 100 units wide. Scale it for another size. */
export default () =>
  node("common_head", { width: 100, height: 100 }, [
    inner("sky", { width: 74, height: 74, tone: "sky" }),
    sprite("defaultHead", `${DECORATIONS_FOLDER}head`, AVATAR_SIZE),
    sprite("head", `${DECORATIONS_FOLDER}head`, AVATAR_SIZE),
    sprite("defaultHeadBox", `${DECORATIONS_FOLDER}11141000`, FRAME_SIZE),
    sprite("head_box", `${DECORATIONS_FOLDER}11141000`, FRAME_SIZE),
    node("click", { width: 100, height: 100, components: [pressable()] }),
  ]);
