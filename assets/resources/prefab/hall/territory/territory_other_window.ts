import { node } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { fill, fillScreen } from "#kit/windows";
import { countryside } from "./territory_ground";

const SIZE = { width: 720, height: 1280 };

export default () =>
  node("territory_other_window", { ...SIZE, components: [fillScreen()] }, [
    // Until the land itself is there.
    node("background", { ...SIZE, components: [fill()] }, countryside),
    node("territory_view", { ...SIZE, components: [fill()] }),
    roundButton("close", "close", { x: 316, top: 14, stays: true, width: 66 }),
  ]);
