import { node, part, sprite } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { fillScreen } from "#kit/windows";

const SIZE = { width: 720, height: 1280 };

export default () =>
  node("territory_other_window", { ...SIZE, components: [fillScreen()] }, [
    // Until the land itself is there.
    sprite("background", "images/background/farm", { ...SIZE, components: [part("Align", { cover: true })] }),
    node("territory_view", {
      ...SIZE,
      components: [part("Align", { left: 0, right: 0, top: 0, bottom: 0 })],
    }),
    roundButton("close", "close", { x: 316, y: 588, width: 66, components: [part("Align", { top: 14 })] }),
  ]);
