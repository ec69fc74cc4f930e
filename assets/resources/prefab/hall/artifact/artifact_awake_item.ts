/*
 * Builds a selectable tile with a right-aligned number, and puts the tap area last so that it lies
 * over the rest.
 */
import { label, node } from "#kit/build";
import { TILE_SIZE } from "#kit/items";
import { outlined } from "#kit/text";
import { selectableFace, tapArea } from "./parts";

export default () =>
  node("artifact_awake_item", TILE_SIZE, [
    ...selectableFace,
    label("exp:lab", "", outlined(20), { x: 6, y: -20, width: 92, height: 28, align: "right" }),
    tapArea,
  ]);
