import { node, SCREEN } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { fill, fillScreen } from "#kit/windows";
import { countryside } from "./territory_ground";

export default () =>
  node("territory_other_window", { ...SCREEN, components: [fillScreen()] }, [
    // Shown until the land itself has loaded.
    node("background", { ...SCREEN, components: [fill()] }, countryside),
    node("territory_view", { ...SCREEN, components: [fill()] }),
    roundButton("close", "close", { x: 316, top: 14, stays: true, width: 66 }),
  ]);
