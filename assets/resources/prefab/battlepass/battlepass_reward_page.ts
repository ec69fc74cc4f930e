import { Prefab, ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";
import { rewardSlot } from "./battlepass_reward_item";
import { PAGE_SIZE, pageList, passPage } from "./parts";

const ROW_HEIGHT = 134;
const LEVEL_WIDTH = 96;
const TRACK_GAP = 8;
const HEADER_HEIGHT = 44;

/**
 * Returns the width and the positions of the tracks, which are columns of free or paid rewards. They share
 * the space beside the levels.
 */
function getTrackLayout(count: number) {
  const width = (PAGE_SIZE.width - 16 - LEVEL_WIDTH - count * TRACK_GAP) / count;
  const left = -PAGE_SIZE.width / 2 + LEVEL_WIDTH + TRACK_GAP + 8;
  return {
    width,
    centers: Array.from({ length: count }, (_, i) => left + width / 2 + i * (width + TRACK_GAP)),
  };
}

/** A level's part of the progress bar. The parts of all levels form a single bar through the list. */
const levelBar = nineSlice(
  "ProgressBar:pro",
  "images/kit/white",
  {
    left: LEVEL_WIDTH / 2 - 3,
    width: 22,
    height: ROW_HEIGHT,
    color: palette.wood,
    components: [
      part("ProgressBar", {
        bar: ref("filling", "Sprite"),
        upright: true,
        totalLength: ROW_HEIGHT,
        progress: 0,
      }),
    ],
  },
  [
    sprite("filling", "images/kit/white", {
      y: ROW_HEIGHT / 2,
      anchorY: 1,
      width: 12,
      height: ROW_HEIGHT,
      color: palette.green,
    }),
  ],
);

function levelRow(count: number) {
  const { width, centers } = getTrackLayout(count);
  const values = { pfb_reward: new Prefab(rewardSlot(width)) };
  return new Prefab(
    node(
      "battlepass_reward_item_panel",
      {
        width: PAGE_SIZE.width,
        height: ROW_HEIGHT,
        components: [part("battlepass_reward_item_panel", values)],
      },
      [
        levelBar,
        sprite("lv_bg", "images/kit/round_blue", { left: 14, width: 68, height: 68 }, [
          label("name:lab", "", outlined(28), { y: 3, width: 56, height: 38 }),
        ]),
        ...centers.map((x, track) => node(`reward${track}`, { x })),
      ],
    ),
  );
}

const extraRewardPanel = new Prefab(
  node(
    "battlepass_reward_extar_panel",
    { width: PAGE_SIZE.width, height: ROW_HEIGHT, components: [part("battlepass_reward_extar_panel")] },
    [
      row("ground", { width: PAGE_SIZE.width - 12, height: ROW_HEIGHT - 8 }),
      sprite("icon:spr", "", { left: 18, top: 8, width: 88, height: 88 }),
      label("propCount:lab", "", outlined(22), {
        left: 14,
        bottom: 8,
        width: 96,
        height: 30,
        align: "center",
      }),
      label("ttiel:lab", "i18n_195", "strong", { left: 122, top: 10, width: 370, height: 32 }),
      label("txt:lab", "i18n_196", "label", { left: 122, top: 42, width: 380, height: 78, lineHeight: 24 }),
      button("claim:but", "green", "i18n_201", { right: 18, top: 10, width: 160, height: 72, size: 28 }),
      bar("pro_bar:pro", {
        right: 18,
        bottom: 12,
        width: 160,
        height: 32,
        text: "",
        labelName: "pro:lab",
        progress: 0,
      }),
    ],
  ),
);

const cell = node("battlepass_reward_cell", {
  width: PAGE_SIZE.width,
  height: ROW_HEIGHT,
  components: [
    part("battlepass_reward_cell", {
      extraPanel: extraRewardPanel,
      twoSlots: levelRow(2),
      threeSlots: levelRow(3),
    }),
  ],
});

const TRACK_TITLES = ["i18n_179", "i18n_180", "i18n_8000166"];

/** Names of the tracks, each above its column. */
function trackTitles(count: number) {
  const { width, centers } = getTrackLayout(count);
  const title = (x: number, track: number) =>
    label(`track${track}`, TRACK_TITLES[track], "strong", { x, width, height: 34 });
  return node(`tracks${count}`, { width: PAGE_SIZE.width, height: HEADER_HEIGHT }, centers.map(title));
}

export default () =>
  passPage("battlepass_reward_page", [
    node("titles", { top: 0, pinned: true, width: PAGE_SIZE.width, height: HEADER_HEIGHT }, [
      trackTitles(2),
      trackTitles(3),
    ]),
    pageList(cell, HEADER_HEIGHT, 0),
  ]);
