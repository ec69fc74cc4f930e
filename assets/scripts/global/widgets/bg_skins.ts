type LayerOffset = [x: number, y: number];

/**
 * The scenery behind a fight: a strip of images that scrolls sideways and repeats. A position is the center
 * of an image, measured from the center of the strip, with y pointing up.
 */
export interface BgSkin {
  /** Whether the strip returns to its initial position each time it is shown. */
  resetX?: boolean;
  /** Layers as wide as the strip, by index. Layers without a position are left out. */
  bg: {
    pos: (LayerOffset | null)[];
    /** Type of each layer. 1: a prefab in "fight/bg/", otherwise an image. */
    type: number[];
    /** Scrolling speed of each layer, relative to the ground, which has 5. */
    rate: number[];
    zIndex: number[];
  };
  /**
   * Groups of small images (pieces), with `count` in each. Without a list of positions, the pieces are spread
   * over the strip. A number instead of the list has no effect.
   */
  part: {
    pos: (LayerOffset[] | number | null)[];
    rate: number[];
    zIndex: number[];
    count: (number | null)[];
  };
}

/**
 * Returns the most common scenery: several layers, with three groups of three pieces between and in front of
 * them.
 */
const createHills = (
  far: LayerOffset[],
  middle: LayerOffset[],
  near: LayerOffset[],
  rate = [3.5, 5, 6.5],
): BgSkin => ({
  bg: { pos: [[0, 0], [0, 0], null, [0, 0]], type: [0, 0, 0, 0], rate: [1, 2.5, 0, 5], zIndex: [1, 2, 3, 5] },
  part: { pos: [far, middle, near], rate, zIndex: [4, 6, 20], count: [3, 3, 3] },
});

/** Scenery behind fights, by the name of the folder with its images. */
// biome-ignore format: one line for each layer and group
export const BgSkinConfig: Record<string, BgSkin> = {
  hell: {
    resetX: true,
    bg: { pos: [[0, 122], [0, 48], [0, -300], null], type: [1, 1, 1, 1], rate: [0, 0, 0, 0], zIndex: [1, 2, 6, 3] },
    part: {
      pos: [
        [[-470, -62], [10, -86], [470, -53]],
        [[-550, -130], [-80, -113], [391, -122], [614, -123]],
        [[-391, -243], [147, -249], [590, -257]],
      ],
      rate: [0, 0, 0], zIndex: [4, 7, 20], count: [3, 4, 3],
    },
  },
  seabed: { resetX: true, ...createHills(
    [[-470, -33], [21, -64], [477, -74]],
    [[-550, -125], [-80, -114], [390, -108]],
    [[-393, -242], [150, -246], [609, -247]],
  ) },
  heaven: { resetX: true, ...createHills(
    [[-470, -75], [20, -82], [470, -10]],
    [[-550, -114], [-80, -115], [390, -114]],
    [[-411, -242], [158, -256], [595, -245]],
  ) },
  jungle: {
    bg: { pos: [[0, 132], null, null, [0, -273]], type: [1, 0, 0, 1], rate: [1, 2, 3, 5], zIndex: [1, 3, 5, 7] },
    part: {
      pos: [
        null,
        -116,
        -116,
      ],
      rate: [3.5, 5, 5], zIndex: [4, 8, 9], count: [null, 3, 3],
    },
  },
  desert: createHills(
    [[-471, -69], [6, -80], [473, -87]],
    [[-549, -122], [-80, -114], [401, -113]],
    [[-399, -251], [134, -244], [589, -250]],
  ),
  grass: createHills(
    [[-470, -42], [-4, -90], [474, -66]],
    [[-547, -113], [-80, -116], [398, -122]],
    [[-390, -255], [139, -262], [589, -268]],
    [2.5, 3.5, 4],
  ),
  palace: createHills(
    [[-470, -37], [10, -79], [483, -88]],
    [[-541, -111], [-74, -115], [390, -122]],
    [[-379, -244], [151, -255], [584, -244]],
  ),
  mine: createHills(
    [[-463, -71], [0, -89], [487, -72]],
    [[-549, -122], [-80, -121], [394, -121]],
    [[-394, -245], [151, -242], [598, -242]],
  ),
  lava: createHills(
    [[-470, -82], [4, -68], [470, -83]],
    [[-548, -124], [-80, -118], [390, -118]],
    [[-382, -250], [138, -241], [596, -244]],
  ),
  gallery: createHills(
    [[-466, -62], [16, -83], [472, -65]],
    [[-549, -122], [-80, -107], [391, -111]],
    [[-388, -243], [140, -267], [582, -244]],
  ),
  graveyard: createHills(
    [[-444, -45], [1, -69], [471, -29]],
    [[-549, -104], [-75, -126], [390, -122]],
    [[-385, -244], [160, -241], [575, -247]],
  ),
  valley: createHills(
    [[-455, -85], [-1, -50], [470, -44]],
    [[-549, -105], [-79, -115], [398, -115]],
    [[-391, -245], [146, -256], [580, -249]],
  ),
  guild_boss: createHills(
    [[-463, -71], [0, -67], [470, -63]],
    [[-550, -123], [-80, -110], [390, -113]],
    [[-390, -242], [138, -242], [587, -242]],
  ),
  arena: { resetX: true, ...createHills(
    [[-442, -23], [6, -75], [470, -50]],
    [[-550, -123], [-80, -120], [391, -128]],
    [[-390, -248], [137, -242], [590, -242]],
  ) },
  worldboss: createHills(
    [[-463, -71], [0, -89], [487, -72]],
    [[-549, -122], [-80, -121], [394, -121]],
    [[-394, -245], [151, -242], [598, -242]],
  ),
  mount: { resetX: true, ...createHills(
    [[-470, -51], [-13, -84], [470, -34]],
    [[-552, -119], [-80, -119], [390, -119]],
    [[-418, -242], [140, -254], [619, -242]],
  ) },
};
