import { node, part, sprite } from "#kit/build";

const SKY = "images/fighting_bg/palace/";

/** The clouds that the palace stands on, as wide as two screens. */
export const heaven = () =>
  node(
    "heaven",
    { y: 360, width: 1440, height: 560, components: [part("Align", { top: 0 })] },
    ["bg0", "bg1", "bg3"].map((layer) => sprite(layer, SKY + layer, { width: 1440, height: 560 })),
  );

/** The gloop that the journey lends everybody. */
export const FRIEND = "animation/gloop/nimbo";
