import { label, node } from "#kit/build";
import { outlined } from "#kit/text";
import { selectableFace, TILE_BOX, tapArea } from "./parts";

export default () =>
  node("artifact_awake_item", TILE_BOX, [
    ...selectableFace,
    label("exp:lab", "", outlined(20), { x: 6, y: -20, width: 92, height: 28, align: "right" }),
    tapArea,
  ]);
