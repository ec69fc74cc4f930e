import { node, part } from "#kit/build";

/** Debris that an explosion throws up. */
export default () =>
  node("zhafei_xiaoren", {
    components: [
      part("gravity_comp", {
        pictures: ["fight/effect/smoke", "fight/effect/hit_star", "hall/mine/tile_stone_cracked"].map(
          (name) => `images/${name}`,
        ),
        flight: { size: [22, 58], speed: [260, 820], life: [0.6, 1.2], spread: 220, spin: [-300, 300] },
      }),
    ],
  });
