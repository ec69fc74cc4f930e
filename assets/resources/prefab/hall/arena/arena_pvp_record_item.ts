/*
 * Builds a row for one past fight: the opponent's head with a tag for the side, name, power, time
 * and score, and two stacked buttons on the right. The record window uses it as its list item and
 * takes its width from here.
 */
import { label, nineSlice, node } from "#kit/build";
import { button } from "#kit/buttons";
import { row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { outlined } from "#kit/text";

export const ROW_SIZE = { width: 612, height: 136 };
/**
 * Two buttons of height 56 fit in the 136 high row: one spans 8 to 64 from the top, the other 74
 * to 130.
 */
const BUTTON_OPTIONS = { width: 140, height: 56, size: 24 };

/**
 * Both tags get the same place across the head's lower edge, so one has to be hidden.
 */
const side = (name: string, text: string, color: string) =>
  nineSlice(name, `images/kit/fill_${color}`, { x: -248, y: -46, width: 96, height: 30 }, [
    label("text", text, outlined(18), { width: 86, height: 26 }),
  ]);

/** A past fight of the player. */
export default () =>
  node("arena_pvp_record_item", ROW_SIZE, [
    row("back", ROW_SIZE),
    node("head", { x: -248, y: 10, width: 90, height: 90 }),
    side("attack", "i18n_11197", "green"),
    side("defence", "i18n_11198", "blue"),
    label("name:lab", "", "strong", { left: 118, y: 36, width: 226, height: 34 }),
    ...iconWithNumber("fp:lab", "weapon", "quiet", { x: -188, y: -2, width: 180 }),
    label("time:lab", "", "label", { left: 118, y: -38, width: 200, height: 28 }),
    label("score:lab", "", outlined(36), { x: 92, width: 110, height: 50 }),
    button("btn_revenge", "red", "i18n_525", { right: 14, top: 8, ...BUTTON_OPTIONS, pays: true }),
    button("btn_details", "blue", "i18n_524", { right: 14, bottom: 6, ...BUTTON_OPTIONS }),
  ]);
