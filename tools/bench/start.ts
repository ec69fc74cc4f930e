import { play } from "../../tests/browser/play";
import { reportRatio } from "../ratio";

const MEGABYTE = 1_000_000;

const game = await play();
try {
  await game.waitForNode("nativeLoading");
  const { bytes } = await game.firstLoad();
  reportRatio("megabytes transferred until the first scene", bytes / MEGABYTE, 0.6);
} finally {
  await game.end();
}
