import { play } from "../../tests/browser/play";
import { tellRatio } from "../ratio";

const MEGABYTE = 1_000_000;

const game = await play();
try {
  await game.see("nativeLoading");
  tellRatio("megabytes over the wire up to the first scene", (await game.firstBytes()) / MEGABYTE, 1);
} finally {
  await game.end();
}
