import { bar } from "#kit/bars";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, card, inner } from "#kit/panels";
import { textStyles } from "#kit/text";
import { TAB_PADDING } from "#kit/windows";
import { PAGE_SIZE } from "./parts";

const TAB_SIZE = { width: 170, height: 70 };

export const chapterTab = () =>
  node("fund_tab", { ...TAB_SIZE, components: [part("fund_tab")] }, [
    nineSlice("tab:but", "images/kit/tab_off", { ...TAB_SIZE, components: [part("Button")] }, [
      nineSlice("chosen", "images/kit/tab_on", TAB_SIZE),
      label("title:lab", "", textStyles.smallButton, {
        y: -4,
        width: TAB_SIZE.width - TAB_PADDING,
        height: 38,
      }),
      badge("redpoint", { x: TAB_SIZE.width / 2 - 16, y: TAB_SIZE.height / 2 - 16, width: 32, height: 32 }),
    ]),
  ]);

const ROW_SIZE = { width: PAGE_SIZE.width, height: 138 };
const REWARD_SIZE = { width: 112, height: 112 };
const TEXT_AREA = { left: 112, width: 400 };

const reward = inner("reward:but", { right: 22, ...REWARD_SIZE, tone: "peach", components: [pressable()] }, [
  node("rewards", REWARD_SIZE),
  nineSlice("taken", "images/kit/dark", { ...REWARD_SIZE, opacity: 190 }, [
    sprite("check", "images/kit/check", { width: 64, height: 64 }),
  ]),
  sprite("itemLock", "images/icon/lock", { x: 38, y: 38, width: 38, height: 38 }),
  sprite("seniorLock", "images/icon/lock", { x: 38, y: 38, width: 38, height: 38 }),
  badge("redpoint", { x: 46, y: 46, width: 36, height: 36 }),
]);

/** A step of a fund: its number, its condition and its reward. */
export const fundItem = () =>
  card("fund_item", { ...ROW_SIZE, components: [part("fund_item")] }, [
    inner("senior", { width: ROW_SIZE.width - 16, height: ROW_SIZE.height - 18, y: 1, tone: "violet" }, [
      sprite("crown", "images/icon/crown", { right: 146, top: 10, width: 46, height: 46 }),
    ]),
    nineSlice("current", "images/kit/chosen", { width: ROW_SIZE.width, height: ROW_SIZE.height }),
    sprite("badge", "images/kit/round_blue", { left: 24, width: 68, height: 68 }, [
      label("step:lab", "", textStyles.smallButton, { y: 3, width: 54, height: 38 }),
    ]),
    label("level:lab", "", "strong", { ...TEXT_AREA, top: 14, width: 350, height: 34 }),
    label("system:lab", "", "gain", { ...TEXT_AREA, top: 48, width: 350, height: 30 }),
    bar("progress", {
      ...TEXT_AREA,
      bottom: 18,
      height: 34,
      color: "green",
      text: "",
      labelName: "step:lab",
    }),
    reward,
    nineSlice("lock", "images/kit/dark", {
      width: ROW_SIZE.width - 8,
      height: ROW_SIZE.height - 8,
      opacity: 70,
    }),
  ]);
