import { label, node, sprite } from "#kit/build";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";
import { chosenFace, cover, SIZE } from "./parts";

const mark = { x: 36, y: -16, width: 36, height: 36, active: false };

export default () =>
  node("personal_artifact_item", SIZE, [
    ...chosenFace,
    label("count:lab", "", outlined(21), { x: 6, y: -20, width: 92, height: 28, align: "right" }),
    sprite("worn", "images/icon/check", mark),
    sprite("lent", "images/icon/gloops", mark),
    badge("redpoint", { x: 46, y: 46, width: 34, height: 34, active: false }),
    cover,
  ]);
