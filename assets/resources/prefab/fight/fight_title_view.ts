import { ref } from "#engine/prefab";
import { label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined, textStyles } from "#kit/text";

const HUD = "images/fight/hud/";
const LOOP_BAR_WIDTH = 226;
const GUILD_BAR_WIDTH = 380;
const GUILD_FILL_WIDTH = GUILD_BAR_WIDTH - 12;

/** A small dark capsule with an icon and a number. */
const counter = (name: string, icon: string, iconName: string, labelName: string) =>
  nineSlice(name, "images/kit/pill", { width: 130, height: 46 }, [
    sprite(iconName, icon, { left: -4, width: 48, height: 48 }),
    label(labelName, "", textStyles.brightSmall, { x: 16, width: 80, height: 34 }),
  ]);

const sign = nineSlice("sign", `${HUD}sign`, { width: 276, height: 66 }, [
  node("name", { y: 12, width: 256, height: 32, components: [rowLayout(6)] }, [
    richText("title:ric", outlined(24)),
    label("white:lab", "", outlined(24)),
  ]),
  nineSlice(
    "loop",
    "images/kit/hp_back",
    {
      y: -15,
      width: LOOP_BAR_WIDTH,
      height: 17,
      components: [
        part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: LOOP_BAR_WIDTH - 8, progress: 0.6 }),
      ],
    },
    [
      nineSlice("value", "images/kit/hp_yellow", {
        x: 4 - LOOP_BAR_WIDTH / 2,
        anchorX: 0,
        width: LOOP_BAR_WIDTH - 8,
        height: 9,
      }),
      sprite("boss", `${HUD}boss`, { x: LOOP_BAR_WIDTH / 2, y: 3, width: 44, height: 46 }),
    ],
  ),
  node("timer", { y: -16, width: 200, height: 28, components: [rowLayout(4)] }, [
    sprite("clock", "images/icon/clock", { width: 28, height: 28 }),
    label("time:lab", "00:30", textStyles.brightSmall),
  ]),
]);

const filling = (name: string, color: string) =>
  nineSlice(name, `${HUD}fill`, {
    x: -GUILD_FILL_WIDTH / 2,
    anchorX: 0,
    width: GUILD_FILL_WIDTH,
    height: 18,
    color,
  });

/** A boss that a whole guild fights: its current health bar, and the number of depleted ones. */
const guildBar = node("guild_bar", { y: -76, width: GUILD_BAR_WIDTH, height: 72 }, [
  label("name", "", textStyles.brightSmall, { left: 34, top: 0, width: 250 }),
  nineSlice(
    "progressBar",
    `${HUD}trough`,
    {
      y: -14,
      width: GUILD_BAR_WIDTH,
      height: 32,
      components: [
        part("ProgressBar", { bar: ref("bar", "Sprite"), totalLength: GUILD_FILL_WIDTH, progress: 1 }),
      ],
    },
    [filling("bar_bg", palette.cream), filling("bar", palette.red)],
  ),
  sprite("tag", "images/kit/level_tag", { x: -GUILD_BAR_WIDTH / 2 + 6, y: 4, width: 48, height: 48 }),
  label("level", "1", textStyles.brightTiny, { x: -GUILD_BAR_WIDTH / 2 + 6, y: 4, width: 40, height: 26 }),
  node("count", { x: GUILD_BAR_WIDTH / 2 - 40, y: 20, width: 90, height: 30, components: [rowLayout(2)] }, [
    label("times", "x", textStyles.brightSmall),
    label("num", "0", textStyles.gold),
  ]),
]);

/** The HUD above a fight: stage name, progress or time left, counters, and the health of a guild boss. */
export default () =>
  node("fight_title_view", { width: 300, height: 70, components: [part("FightTitleView")] }, [
    sign,
    node("layout", { y: -62, width: 300, height: 48, components: [rowLayout(12)] }, [
      counter("dungeon", "fight/view_img/dunge_2", "icon", "pro"),
      counter("coin", "images/item/item_11011002", "icon", "count:lab"),
    ]),
    guildBar,
  ]);
