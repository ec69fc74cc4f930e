/*
 * Builds the pop-up with the arena's rules: six leagues stacked from the top, and a box with four
 * rules at the bottom. The league texts and rule texts start empty. A league has two backgrounds
 * of the same size, of which "selfBg" lies above and covers "otherBg" while it is visible.
 */
import { label, node, sprite } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 676;
const HEIGHT = 990;
const LEAGUE_SIZE = { width: 612, height: 80 };
/**
 * The box is 4 * 78 + 20 = 332 high and starts at 990 - 38 - 332 = 620, below the last league,
 * which ends at 499 + 80 = 579.
 */
const RULE_SIZE = { width: 612, height: 78 };

/** A league in the list. The highest one is at the top. */
const league = (level: number) =>
  node(`league${level}`, { top: 64 + (6 - level) * 87, ...LEAGUE_SIZE }, [
    row("otherBg", LEAGUE_SIZE),
    inner("selfBg", { ...LEAGUE_SIZE, tone: "leaf" }),
    sprite("icon", `images/icon/league_${level}`, { left: 14, width: 70, height: 70 }),
    label("name:lab", "", "strong", { left: 100, width: 226, height: 36 }),
    label("up:lab", "", "gain", { left: 336, y: 15, width: 264, height: 30 }),
    label("down:lab", "", "loss", { left: 336, y: -16, width: 264, height: 30 }),
  ]);

/**
 * The position in this list decides which rule gets the icon. The box's height counts on four
 * entries.
 */
const icons = ["arena", "gift", "clock", "mail"];

const rule = (icon: string, index: number) =>
  node(`rule${index + 1}`, { top: 10 + index * RULE_SIZE.height, ...RULE_SIZE }, [
    sprite("icon", `images/icon/${icon}`, { left: 16, width: 52, height: 52 }),
    label("text:lab", "", "quiet", { left: 84, width: 510, height: 70, lineHeight: 30 }),
  ]);

export default () =>
  popUp("arena_pvp_rule_window", "i18n_15885", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    ...[6, 5, 4, 3, 2, 1].map(league),
    inner("rules", { bottom: 38, width: 624, height: 4 * RULE_SIZE.height + 20 }, icons.map(rule)),
  ]);
