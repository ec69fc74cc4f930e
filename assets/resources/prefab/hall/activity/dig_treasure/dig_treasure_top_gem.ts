import { node, part, sprite } from "#kit/build";
import { inner } from "#kit/panels";

const SLOT_SIZE = { width: 88, height: 88 };

/** The slot of a treasure, which is empty until the treasure has been found. */
export default (name = "dig_treasure_top_gem") =>
  node(name, { ...SLOT_SIZE, components: [part("dig_treasure_top_gem")] }, [
    inner("plate", { tone: "sand", width: 90, height: 90, opacity: 200 }),
    sprite("hole:spr", "", SLOT_SIZE),
    sprite("gem:spr", "", { ...SLOT_SIZE, active: false }),
  ]);
