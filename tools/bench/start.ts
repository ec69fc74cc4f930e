import { startGame } from "../../tests/browser/running_game";
import { reportRatio } from "../ratio";

const MEGABYTE = 1_000_000;

const game = await startGame();
try {
  await game.waitForNode("nativeLoading");
  const { bytes } = await game.measureFirstLoad();
  reportRatio("megabytes transferred until the first scene", bytes / MEGABYTE, 0.6);
} finally {
  await game.end();
}
