import { ref } from "#engine/prefab";
import { label, node, part, richText, sliced, sprite } from "#kit/build";
import { inLine } from "#kit/buttons";
import { palette } from "#kit/palette";
import { outlined, texts } from "#kit/text";

const HUD = "images/fight/hud/";
const LOOP = 226;
const GUILD = 380;
const GUILD_FILL = GUILD - 12;

/** A small dark capsule with an icon and a number. */
const count = (name: string, icon: string, iconName: string, labelName: string) =>
  sliced(name, "images/kit/pill", { width: 130, height: 46 }, [
    sprite(iconName, icon, { left: -4, width: 48, height: 48 }),
    label(labelName, "", texts.brightSmall, { x: 16, width: 80, height: 34 }),
  ]);

const sign = sliced("sign", `${HUD}sign`, { width: 276, height: 66 }, [
  node("name", { y: 12, width: 256, height: 32, components: [inLine(6)] }, [
    richText("title:ric", outlined(24)),
    label("white:lab", "", outlined(24)),
  ]),
  sliced(
    "loop",
    "images/kit/hp_back",
    {
      y: -15,
      width: LOOP,
      height: 17,
      components: [
        part("ProgressBar", { bar: ref("value", "Sprite"), totalLength: LOOP - 8, progress: 0.6 }),
      ],
    },
    [
      sliced("value", "images/kit/hp_yellow", { x: 4 - LOOP / 2, anchorX: 0, width: LOOP - 8, height: 9 }),
      sprite("boss", `${HUD}boss`, { x: LOOP / 2, y: 3, width: 44, height: 46 }),
    ],
  ),
  node("timer", { y: -16, width: 200, height: 28, components: [inLine(4)] }, [
    sprite("clock", "images/icon/clock", { width: 28, height: 28 }),
    label("time:lab", "00:30", texts.brightSmall),
  ]),
]);

const filling = (name: string, color: string) =>
  sliced(name, `${HUD}fill`, { x: -GUILD_FILL / 2, anchorX: 0, width: GUILD_FILL, height: 18, color });

/** A boss that a whole guild fights: its current health bar, and the number of depleted ones. */
const guildBar = node("guild_bar", { y: -76, width: GUILD, height: 72 }, [
  label("name", "", texts.brightSmall, { left: 34, top: 0, width: 250 }),
  sliced(
    "progressBar",
    `${HUD}trough`,
    {
      y: -14,
      width: GUILD,
      height: 32,
      components: [part("ProgressBar", { bar: ref("bar", "Sprite"), totalLength: GUILD_FILL, progress: 1 })],
    },
    [filling("bar_bg", palette.cream), filling("bar", palette.red)],
  ),
  sprite("tag", "images/kit/level_tag", { x: -GUILD / 2 + 6, y: 4, width: 48, height: 48 }),
  label("level", "1", texts.brightTiny, { x: -GUILD / 2 + 6, y: 4, width: 40, height: 26 }),
  node("count", { x: GUILD / 2 - 40, y: 20, width: 90, height: 30, components: [inLine(2)] }, [
    label("times", "x", texts.brightSmall),
    label("num", "0", texts.gold),
  ]),
]);

/** The sign over the battle. */
export default () =>
  node("fight_title_view", { width: 300, height: 70, components: [part("FightTitleView")] }, [
    sign,
    node("layout", { y: -62, width: 300, height: 48, components: [inLine(12)] }, [
      count("dungeon", "fight/view_img/dunge_2", "icon", "pro"),
      count("coin", "images/item/item_11011002", "icon", "count:lab"),
    ]),
    guildBar,
  ]);
