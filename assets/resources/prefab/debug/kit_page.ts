import { bar, countdown, field, pill, stars } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { type ButtonColor, button, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, card, inner, row } from "#kit/panels";
import { switchPair, tickBox } from "#kit/toggles";
import { popUp, tabs } from "#kit/windows";

const colors: ButtonColor[] = ["green", "blue", "orange", "grey"];

/** Shows examples of the kit's elements, for developers of screens. */
export default () =>
  popUp("kit_page", "The kit", { width: 688, height: 1180, y: -20 }, [
    ...colors.map((color, i) =>
      button(`${color}:but`, color, ["Claim", "Details", "250", "Locked"][i], {
        left: 24 + (i % 2) * 324,
        top: 60 + Math.floor(i / 2) * 104,
        width: 316,
        icon: i === 2 ? "images/item/item_11011001" : i === 3 ? "images/icon/lock" : undefined,
      }),
    ),
    button("levelUp:but", "green", "Level up", {
      left: 24,
      top: 268,
      width: 400,
      height: 108,
      size: 38,
      cost: { icon: "images/item/item_11011002", text: "12.4K" },
    }),
    roundButton("info:but", "info", { left: 448, top: 288 }),
    roundButton("back:but", "back", { left: 530, top: 288 }),
    bar("bar:pro", { left: 24, top: 400, width: 400, height: 44, text: "1,240 / 2,000", progress: 0.62 }),
    bar("small:pro", { left: 448, top: 410, width: 200, height: 26, color: "green", progress: 0.4 }),
    pill("coins", "images/item/item_11011002", "12.4M", { left: 40, top: 464, hasPlus: true }),
    pill("gems", "images/item/item_11011001", "3,250", { left: 250, top: 464 }),
    countdown("time", "02:14:09", { left: 448, top: 468 }),
    ...switchPair("on", "off", { left: 24, top: 530 }),
    tickBox("tick:tog", { left: 160, top: 531 }),
    stars("stars", 5, { left: 240, top: 540 }),
    badge("badge", { left: 460, top: 538 }),
    field("field:edi", "Find a guild", { left: 24, top: 606, width: 336 }),
    tabs("tabs", ["Gloops", "Pets"], { left: 384, top: 600, tabWidth: 130 }),
    inner("inner", { left: 24, top: 692, width: 640, height: 140 }, [
      row("row", { width: 612, height: 112 }, [
        sprite("tile", "images/item/quality_3", { left: 14, width: 88, height: 88 }, [
          sprite("icon", "images/item/item_11011001", { width: 60, height: 60, y: 3 }),
        ]),
        label("name:lab", "A gift from the cook", "heading", { left: 122, top: 14 }),
        label("left:lab", "2 days left", "quiet", { left: 122, top: 58 }),
        button("claim:but", "green", "Claim", { right: 14, width: 164, height: 76, size: 31 }),
      ]),
    ]),
    card("card", { left: 24, top: 856, width: 300, height: 120 }, [
      label("text:lab", "A longer text that breaks into lines where it has to.", "text", {
        width: 260,
        height: 100,
      }),
    ]),
    node("words", { left: 348, top: 856, width: 300, height: 120 }, [
      label("damage:lab", "1,284", "title", { color: palette.brightYellow, y: 30 }),
      label("heal:lab", "+320", "button", { color: palette.brightGreen, y: -24, x: -80 }),
      label("chinese:lab", "开始游戏", "button", { y: -24, x: 60 }),
    ]),
  ]);
