import { node } from "#kit/build";
import { artifactFace } from "./parts";

export default () =>
  node("artifact_simple_item", { width: 48, height: 48 }, [artifactFace("face", { scale: 0.43 })]);
