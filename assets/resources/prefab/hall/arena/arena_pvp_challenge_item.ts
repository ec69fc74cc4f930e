/*
 * Builds one row of the opponent list: a pressable background, a frame for the chosen state, a
 * head slot, the name, two numbers with icons and a green button that pays. Texts such as the name
 * start empty. Several nodes lie on the same spot and are alternatives, such as the three marks,
 * or the "free" text and the ticket cost in the button.
 */
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { payable, rowLayout } from "#kit/buttons";
import { row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { outlined } from "#kit/text";

/**
 * Exported because the challenge window derives the widths of its list and scenery from it.
 */
export const ROW_SIZE = { width: 612, height: 112 };
const BUTTON_SIZE = { width: 172, height: 84 };

/**
 * Angle 180 turns the icon upside down, which separates the arrow's direction from its color. The
 * marks share one position between the two numbers, so showing two at once would overlap them.
 */
const mark = (name: string, icon: string, angle = 0) =>
  sprite(name, `images/icon/${icon}`, { x: -56, y: -22, width: 30, height: 30, angle });

/** An opponent to choose. */
export default () =>
  node("arena_challenge_item", ROW_SIZE, [
    row("row", { ...ROW_SIZE, components: [part("Button")] }),
    nineSlice("chosen", "images/kit/chosen", { width: ROW_SIZE.width + 4, height: ROW_SIZE.height + 4 }),
    node("head", { x: -248, width: 80, height: 80 }),
    label("name:lab", "", "strong", { left: 114, y: 22, width: 290, height: 34 }),
    ...iconWithNumber("fp:lab", "weapon", "quiet", { x: -192, y: -22, width: 116 }),
    ...iconWithNumber("score:lab", "arena", "quiet", { x: -30, y: -22, width: 110 }),
    // The arrow says whether the opponent is stronger, and its color whether that is good for the player.
    mark("heigh_icon", "gain", 180),
    mark("low_icon", "loss", 180),
    mark("eq_icon", "equal"),
    nineSlice("btn", "images/kit/button_green", { right: 14, ...BUTTON_SIZE, components: [payable()] }, [
      label("title", "i18n_513", outlined(28), { y: 18, width: 146, height: 36 }),
      label("free", "i18n_325", outlined(21), { y: -15, width: 146, height: 28 }),
      node("layout", { y: -15, width: 146, height: 30, components: [rowLayout(4)] }, [
        sprite("ticket", "images/item/item_11021006", { width: 34, height: 34 }),
        label("expend:lab", "1", outlined(21)),
      ]),
    ]),
  ]);
