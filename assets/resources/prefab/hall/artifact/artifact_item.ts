/*
 * Puts an artifact's face, scaled to 0.82, in a 92 wide square.
 */
import { node } from "#kit/build";
import { artifactFace } from "./parts";

export default () =>
  node("artifact_item", { width: 92, height: 92 }, [artifactFace("face", { scale: 0.82 })]);
