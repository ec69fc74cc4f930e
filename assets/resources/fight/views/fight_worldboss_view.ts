import { DESIGN_SIZE, label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { alignOnBoard, BOARD_HEIGHT, fightBoard, WATCHED_FIGHT_HEIGHT } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";
import pvpBar from "#prefab/fight/pvp_bar";
import playerItem, { ROW_SIZE } from "#prefab/hall/worldboss/worldboss_rank_list_item";

/** Distance from the panel's upper edge to the three rows with the player's neighbors in the ranking. */
const RANKING_TOP = 24;
/** Distance from the panel's upper edge to the player's team, which is below the ranking. */
const TEAM_TOP = RANKING_TOP + 3 * (ROW_SIZE.height + 6) + 10;

const rankedPlayer = (_: unknown, i: number) => ({
  ...playerItem(),
  name: `runner${i + 1}`,
  y: BOARD_HEIGHT / 2 - RANKING_TOP - ROW_SIZE.height / 2 - i * (ROW_SIZE.height + 6),
  components: [alignOnBoard(RANKING_TOP + i * (ROW_SIZE.height + 6))],
});

/** A gloop of the team. Fighting ones are on the left, supporting ones on the right. */
const gloopBar = (_: unknown, i: number) => ({
  ...pvpBar(),
  name: `gloop${i + 1}`,
  x: i < 3 ? -172 : 172,
  y: 98 * (1 - (i % 3)),
});

/** Screen for the fight with the world boss. The fight is visible in its upper part. */
export default () =>
  node("fight_worldboss_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    plate("sign", { top: 12, pinned: true, width: 440, height: 84 }, [
      sprite("head:spr", "", { x: -176, width: 76, height: 76 }),
      label("name:lab", "", outlined(26), { x: 36, y: 16, width: 320, height: 34 }),
      node("line", { x: 36, y: -18, width: 200, height: 32, components: [rowLayout(6)] }, [
        sprite("clock", "images/icon/clock", { width: 28, height: 28 }),
      ]),
      label("time:lab", "", textStyles.brightSmall, { x: 76, y: -18, width: 120, height: 30 }),
    ]),
    node("damage", { top: 108, pinned: true, width: 500, height: 100 }, [
      label("text", "i18n_11739", textStyles.brightSmall, { y: 34, width: 300, height: 30 }),
      label("value:lab", "0", outlined(54, palette.brightYellow), { y: -10, width: 500, height: 70 }),
    ]),
    fightBoard(WATCHED_FIGHT_HEIGHT, [
      ...Array.from({ length: 3 }, rankedPlayer),
      node(
        "team",
        {
          y: BOARD_HEIGHT / 2 - TEAM_TOP - 144,
          width: ROW_SIZE.width,
          height: 288,
          components: [alignOnBoard(TEAM_TOP)],
        },
        Array.from({ length: 6 }, gloopBar),
      ),
      button("skip:but", "orange", "i18n_1", { bottom: 30, pinned: true, width: 280, height: 92 }),
    ]),
    node("over", { top: 225, pinned: true, width: 600, height: 110, active: false }, [
      label("text", "i18n_31520007", outlined(64, palette.brightYellow), { width: 600, height: 100 }),
    ]),
  ]);
