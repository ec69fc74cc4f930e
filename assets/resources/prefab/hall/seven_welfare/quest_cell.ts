import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";

export const QUEST_CELL_SIZE = { width: 664, height: 122 };
const BUTTON_BOX = { right: 14, width: 158, height: 74 };
const REWARD_WIDTH = 104;

/** A quest of the new players' seven-day event, with its reward before or after the text. */
export function questCell(name: string, isRewardFirst: boolean) {
  const claim = button("get_reward:but", "green", "i18n_267", {
    ...BUTTON_BOX,
    size: 24,
    lines: 2,
    fixed: [badge("redpoint", { x: 68, y: 28, width: 34, height: 34 })],
  });
  const textBox = { left: isRewardFirst ? REWARD_WIDTH + 30 : 22, width: 330 };
  return node(name, QUEST_CELL_SIZE, [
    row("normal_bg", QUEST_CELL_SIZE),
    inner("complete_bg", { ...QUEST_CELL_SIZE, tone: "leaf" }),
    node("rewards", {
      left: isRewardFirst ? 14 : 22 + textBox.width + 8,
      width: REWARD_WIDTH,
      height: REWARD_WIDTH,
      components: [part("Layout", { type: "row", spacing: 6, countsScale: true })],
    }),
    label("desc:lab", "", "strong", { ...textBox, top: 12, height: 56 }),
    bar("bar:pro", { ...textBox, bottom: 16, height: 30, color: "green" }),
    label("progress:lab", "", "brightTiny", { ...textBox, bottom: 16, height: 30, align: "center" }),
    claim,
    goButton("goto:but", BUTTON_BOX),
    node("received", BUTTON_BOX, [
      sprite("check", "images/kit/check", { y: 12, width: 54, height: 54 }),
      label("text:lab", "i18n_210", "gain", { y: -28, width: 150, height: 30 }),
    ]),
  ]);
}
