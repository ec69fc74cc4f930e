import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, sprite } from "#kit/build";
import { badgedButton, button } from "#kit/buttons";
import { inner, row } from "#kit/panels";

const HEIGHT = 132;
const BUTTON_AREA = { right: 14, width: 152, height: 76 };
const LEFT_MARGIN = 137;

const title = label("lbl:lab", "", "smallButton", { width: 128, height: 62, lineHeight: 30 });

/**
 * A task with its progress and its reward. It shows one of two buttons: the green one claims the reward, the
 * blue one does so for an ad, or shares the game. `extra` nodes are on the reward.
 */
export function dailyTaskCell(name: string, width: number, extra: NodeData[] = []) {
  const size = { width, height: HEIGHT };
  const middle = width - LEFT_MARGIN - BUTTON_AREA.width - 57;
  const progress = { left: LEFT_MARGIN, y: -34, width: middle, height: 30 };
  return node(name, size, [
    row("normal_bg", size),
    inner("complete_bg", { ...size, tone: "leaf" }),
    node("item", { left: 14, width: 96, height: 96 }, [
      sprite("slot", "images/kit/slot", { width: 96, height: 96 }),
      sprite("icon:spr", "", { y: 3, width: 76, height: 76 }),
      label("num:lab", "", "brightTiny", { y: -35, width: 90, height: 26 }),
    ]),
    ...extra,
    label("desc:lab", "", "strong", { left: LEFT_MARGIN, y: 20, width: middle, height: 64, lineHeight: 31 }),
    bar("progress_bar:pro", { ...progress, color: "yellow" }),
    bar("complete_progress_bar:pro", { ...progress, color: "green" }),
    badgedButton("get_reward:but", "green", "", { ...BUTTON_AREA, extra: [title] }),
    button("get_reward_ad:but", "blue", "", {
      ...BUTTON_AREA,
      pays: true,
      extra: [
        title,
        sprite("video", "images/kit/badge_video", { width: 52, height: 52 }),
        sprite("share", "images/icon/share", { width: 52, height: 52 }),
      ],
    }),
    node("mask_bg", { left: 14, width: 96, height: 96 }, [
      sprite("tick", "images/kit/check", { width: 58, height: 58 }),
    ]),
    nineSlice("week_task_tag", "images/kit/level_tag", { left: -4, top: -8, width: 110, height: 30 }, [
      label("text:lab", "", "brightTiny", { y: 1, width: 98, height: 24 }),
    ]),
  ]);
}
