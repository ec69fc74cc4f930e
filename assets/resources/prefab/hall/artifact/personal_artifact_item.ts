import { label, node, sprite } from "#kit/build";
import { TILE_SIZE } from "#kit/items";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";
import { selectableFace, tapArea } from "./parts";

const markOptions = { x: 36, y: -16, width: 36, height: 36, active: false };

export default () =>
  node("personal_artifact_item", TILE_SIZE, [
    ...selectableFace,
    label("count:lab", "", outlined(21), { x: 6, y: -20, width: 92, height: 28, align: "right" }),
    sprite("worn", "images/icon/check", markOptions),
    sprite("lent", "images/icon/gloops", markOptions),
    badge("redpoint", { x: 46, y: 46, width: 34, height: 34, active: false }),
    tapArea,
  ]);
