import { DESIGN_SIZE, node } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { fill, fillScreen } from "#kit/windows";
import { countryside } from "./territory_ground";

export default () =>
  node("territory_other_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    // Show the countryside until the camp itself has loaded.
    node("background", { ...DESIGN_SIZE, components: [fill()] }, countryside),
    node("territory_view", { ...DESIGN_SIZE, components: [fill()] }),
    roundButton("close", "close", { x: 316, top: 14, pinned: true, width: 66 }),
  ]);
