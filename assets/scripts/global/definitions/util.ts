import { ComUtilsAbility } from "#scripts/client_core/modules/com_utils";
import { game } from "#scripts/client_core/modules/game_manager";
import { withOutline } from "./with_outline";

const IMAGE_EXTENSION_PATTERN = /\.(png|jpe?g|gif)$/i;
/** Image size at the end of an avatar's URL. 0 is the original size. */
const AVATAR_SIZE_PATTERN = /\/(0|46|64|96|132)$/;
/** A tag of a rich text, or a number. */
const NUMBER_OR_TAG_PATTERN = /<[^<>]*>|\d+(?:\.\d+)?%?/g;

/** Threshold for `formatNumber()` where numbers with four digits are shown in full. */
export const ABBREVIATE_FROM = 10_000;

/** Small helpers for values and numbers. */
export class UtilClass extends ComUtilsAbility {
  private static instance: UtilClass | undefined;

  static getInstance() {
    UtilClass.instance ??= new UtilClass();
    return UtilClass.instance;
  }

  readonly _TAG = "Util";
  private readonly units = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

  /** Returns a random number, not rounded, from `low` up to but excluding `high` + 1. */
  getRandomNum(low: number, high: number) {
    return low + Math.random() * (high - low + 1);
  }

  /** Returns a deep copy. Only works for data that JSON supports. */
  copy<Value>(value: Value): Value {
    return JSON.parse(JSON.stringify(value));
  }

  isUrl(value: unknown): value is string {
    return typeof value === "string" && /^https?:\/\//.test(value);
  }

  /**
   * Returns the URL of an avatar and its file type. If the URL ends with a size, replaces it with the given
   * one.
   */
  dealHeadIconUrl(url: string, size = "/132") {
    const type = IMAGE_EXTENSION_PATTERN.exec(url)?.[1];
    if (type) return { url, type: type.toLowerCase() };
    if (AVATAR_SIZE_PATTERN.test(url))
      return { url: url.replace(AVATAR_SIZE_PATTERN, () => size), type: "jpeg" };
    return { url, type: "jpg" };
  }

  /**
   * Shortens numbers at or above the threshold: "1.23A" is 1230, "B" stands for millions. "Z" is followed by
   * "AA", "AB".
   */
  formatNumber(value: number | string, threshold = 1000) {
    const number = Number(value);
    const absolute = Math.abs(number);
    // An infinite number isn't expected here, but must not cause an error.
    if (absolute < threshold || !Number.isFinite(absolute)) return String(Number(number.toFixed(2)));
    // Cut the digits of the number's text instead of calculating. Rounding errors would turn 1130 into 1.12A.
    const [digits, exponent] = absolute.toExponential().replace(".", "").split("e");
    const integerLength = (Number(exponent) % 3) + 1;
    const unitIndex = Math.floor(Number(exponent) / 3) - 1;
    const decimals = `${digits}000`;
    const hasOneLetter = unitIndex < this.units.length;
    const mantissa = `${decimals.slice(0, integerLength)}.${decimals.slice(integerLength, hasOneLetter ? integerLength + 2 : undefined)}`;
    const shortNumber = hasOneLetter ? Number(mantissa) : Number(Number(mantissa).toFixed(1));
    return `${number < 0 ? "-" : ""}${shortNumber}${this.getUnit(unitIndex)}`;
  }

  /** Returns a rich text with its numbers in yellow. */
  formatSkillStr(text: string) {
    const marked = text.replace(NUMBER_OR_TAG_PATTERN, (found) =>
      found.startsWith("<") ? found : `<color=#ffde26>${found}</color>`,
    );
    return withOutline(marked, "#ffffff");
  }

  private getUnit(index: number): string {
    const { length } = this.units;
    if (index < length) return this.units.charAt(index);
    return this.units.charAt(Math.floor(index / length) - 1) + this.units.charAt(index % length);
  }
}

export const Util = UtilClass.getInstance();

game.setModule("Util", Util);

declare module "#scripts/client_core/modules/game_manager" {
  interface GameModules {
    Util: UtilClass;
  }
}
