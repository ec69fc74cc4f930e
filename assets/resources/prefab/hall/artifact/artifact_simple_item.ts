import { label, node } from "#kit/build";
import { outlined } from "#kit/text";
import { artifactFace } from "./parts";

const SCALE = 0.43;

/** The level, in letters as large as on any other tile, because smaller ones can't be read. */
const levelTag = node("tag", { x: 30, y: 36, active: false }, [
  label("level:lab", "", outlined(19 / SCALE), { width: 120, height: 60 }),
]);

export default () =>
  node("artifact_simple_item", { width: 48, height: 48 }, [artifactFace("face", { scale: SCALE }, levelTag)]);
