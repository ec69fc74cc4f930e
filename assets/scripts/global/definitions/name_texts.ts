import "#scripts/client_core/modules/js_extents";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { Util } from "./util";

/** Returns the width of a character. Wide ones, such as Chinese ones, count twice. */
const getCharacterWidth = (character: string) => ((character.codePointAt(0) ?? 0) > 255 ? 2 : 1);

export class NameTextsAbility {
  /**
   * Truncates a long text and appends the suffix. In the mode "number", the limit is a number of characters.
   * Otherwise it is a width, which the last character may exceed.
   */
  limitString(mode: string, text: string, limit: number, suffix: string) {
    if (mode === "number") return text.vk_cut(limit, suffix);
    let width = 0;
    let shortened = "";
    for (const character of text) {
      if (width >= limit) return shortened + suffix;
      width += getCharacterWidth(character);
      shortened += character;
    }
    return text;
  }

  /** Returns the text of a key as rich text, with its numbers in yellow. */
  formatSkillStr(key: string) {
    return Util.formatSkillStr(I18N.getCfgString(key));
  }

  getServerNameById(id: number | string) {
    return SystemInfo.serverNames?.[id] ?? `S${id}`;
  }
}
