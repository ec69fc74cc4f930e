import { node, part, sliced, sprite } from "#kit/build";

const SLOT = { width: 88, height: 88 };

/** Where a treasure is missing, and then lies. */
export default (name = "dig_treasure_top_gem") =>
  node(name, { ...SLOT, components: [part("dig_treasure_top_gem")] }, [
    sliced("plate", "images/kit/inner_sand", { width: 90, height: 90, opacity: 200 }),
    sprite("hole:spr", "", SLOT),
    sprite("gem:spr", "", { ...SLOT, active: false }),
  ]);
