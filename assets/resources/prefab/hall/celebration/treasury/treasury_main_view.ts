import { type NodeData, Prefab } from "#engine/prefab";
import type { Clip } from "#engine/widgets/animation";
import { bar } from "#kit/bars";
import { label, node, part, richText, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner, panel, plate, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { tickBox } from "#kit/toggles";
import { partPage } from "../page_size";

const VAULT_SIZE = { width: 640, height: 420 };
const POOL_SIZE = { width: 708, height: 132 };
/** The vault's window, through which two or three slots of the belt are visible. */
const WINDOW_AREA = { y: 42, width: 464, height: 188 };
const BELT_SCALE = 1.46;
const TILE_WIDTH = 112;

/** Moves a node from the right over the center to the left. The node is small at both ends. */
const glideClip: Clip = {
  name: "glide",
  seconds: 1.1,
  tracks: [
    {
      property: "x",
      keys: [
        [0, 150],
        [0.55, 0],
        [1.1, -150],
      ],
    },
    {
      property: "y",
      keys: [
        [0, 20, "quadOut"],
        [0.55, 0, "quadIn"],
        [1.1, 20],
      ],
    },
    {
      property: "scale",
      keys: [
        [0, 0.5, "sineInOut"],
        [0.55, 1, "sineInOut"],
        [1.1, 0.5],
      ],
    },
    {
      property: "opacity",
      keys: [
        [0, 0],
        [0.16, 255],
        [0.94, 255],
        [1.1, 0],
      ],
    },
  ],
  events: [
    { at: 0.55, name: "center" },
    { at: 1.1, name: "hidden" },
  ],
};

const beltSlot = node(
  "treasury_reward_item",
  {
    width: TILE_WIDTH,
    height: TILE_WIDTH,
    opacity: 0,
    components: [part("Animation", { clips: [glideClip] })],
  },
  [
    sprite("glow", "images/kit/rays", { width: 190, height: 190, active: false }),
    node("reward", { width: TILE_WIDTH, height: TILE_WIDTH }),
  ],
);

const poolItem = node("treasury_pool_item", { width: 96, height: 110 }, [
  sprite("flash", "images/common/glow", { y: 10, width: 120, height: 120, active: false }),
  node("reward", { y: 10, width: 84, height: 84 }),
  label("left:lab", "", textStyles.label, { y: -43, width: 90, height: 24 }),
]);

const swapClips: Clip[] = [
  {
    name: "baoku_gaoji_scle_chuxian",
    seconds: 0.35,
    tracks: [
      {
        property: "scale",
        keys: [
          [0, 1.5, "backOut"],
          [0.35, 1],
        ],
      },
    ],
  },
  {
    name: "baoku_gaoji_scle_xiaoshi",
    seconds: 0.3,
    tracks: [
      {
        property: "scale",
        keys: [
          [0, 1, "backIn"],
          [0.3, 0],
        ],
      },
    ],
  },
];

const vault = (kind: "common" | "super", title: string, clips: Clip[] = []): NodeData =>
  node(kind, { ...VAULT_SIZE, components: [part("treasury_vault"), part("Animation", { clips })] }, [
    sprite("picture", `images/hall/celebration/treasury/vault_${kind}`, VAULT_SIZE),
    node("belt", { ...WINDOW_AREA, components: [part("Mask", { shape: "rounded", radius: 30 })] }, [
      node("area", { scale: BELT_SCALE }),
    ]),
    sprite("pointer", "images/icon/arrow_down", {
      y: WINDOW_AREA.y + WINDOW_AREA.height / 2 + 4,
      width: 46,
      height: 46,
    }),
    ribbon("name", title, {
      y: VAULT_SIZE.height / 2 - 8,
      width: 420,
      height: 68,
      size: 32,
      color: kind === "super" ? "purple" : "blue",
    }),
    bar("progress", {
      y: -98,
      width: 420,
      height: 40,
      color: kind === "super" ? "purple" : "yellow",
      progress: 0,
      text: "",
    }),
    label("next:lab", "", outlined(23), { y: -137, width: 440, height: 32 }),
  ]);

const guard = (name: string, x: number, scaleX: number) =>
  skeleton(name, `animation/gloop/${name}`, {
    x,
    y: -VAULT_SIZE.height / 2 - 22,
    scale: Math.abs(scaleX),
    scaleX,
    animation: "stand",
  });

/** A button that draws prizes. The page sets its price and the player's amount. */
const drawButton = (name: string, text: string, x: number) =>
  button(name, "orange", text, {
    x,
    bottom: 10,
    pinned: true,
    width: 344,
    height: 108,
    size: 32,
    cost: { icon: "", text: "", iconName: "icon:spr", labelName: "count:lab" },
  });

const pinToBottom = (bottom: number, height: number) => ({ bottom, pinned: true, height });

const pool = panel(
  "pool",
  {
    ...POOL_SIZE,
    top: -4,
    pinned: true,
    components: [part("treasury_pool_view", { itemPrefab: new Prefab(poolItem) })],
  },
  [
    inner("view", {
      left: 16,
      width: 676,
      height: 108,
      tone: "violet",
      components: [part("Mask", { shape: "rounded", radius: 20 })],
    }),
  ],
);

const grandPrize = plate("prize", { top: 135, pinned: true, width: 700, height: 46 }, [
  richText("text:ric", "brightSmall", { width: 680, height: 40, maxWidth: 680, align: "center" }),
]);

export default () =>
  partPage(
    "treasury_main_view",
    [
      node("vaults", { y: 8, ...VAULT_SIZE }, [
        vault("common", "i18n_11923"),
        vault("super", "i18n_11924", swapClips),
        guard("pockets", -256, 0.66),
        guard("sir_rollo", 262, -0.66),
      ]),
      pool,
      grandPrize,
      skeleton("change:ske", "animation/celebration/burst", { y: 40, scale: 1.7, active: false, speed: 2 }),
      plate("total", { ...pinToBottom(132, 52), width: 290 }, [
        label("draws:lab", "", textStyles.brightSmall, { width: 270, height: 36 }),
      ]),
      node("skip_row", { ...pinToBottom(132, 56), x: -256, width: 190 }, [
        tickBox("skip", { left: 0, width: 48 }),
        label("text", "i18n_14187", outlined(20), { left: 54, width: 140, height: 50, lineHeight: 23 }),
      ]),
      button("odds", "blue", "i18n_11927", { ...pinToBottom(130, 58), x: 204, width: 108, size: 22 }),
      button("shop", "orange", "i18n_388", {
        ...pinToBottom(130, 58),
        x: 302,
        width: 96,
        size: 22,
        pays: false,
      }),
      drawButton("one", "i18n_11968", -178),
      drawButton("ten", "i18n_11969", 178),
    ],
    [part("treasury_main_view", { rewardPrefab: new Prefab(beltSlot) })],
  );
