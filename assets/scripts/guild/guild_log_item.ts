import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

export interface GuildLogEntry {
  time: string;
  str: string;
}

export interface GuildLogDay {
  date: string;
  entries: readonly GuildLogEntry[];
}

/** One day of the guild's log, latest entry first. */
@component("guild_log_item")
export class GuildLogItem extends CommonTableCell {
  @ncg("con") con: Node;
  @ncg("con.log:lab") log: Label;
  @ncg("time:lab") time: Label;

  override updateView(_index: number, { date, entries }: GuildLogDay) {
    this.init(date, entries);
  }

  init(date: string, entries: readonly GuildLogEntry[]) {
    this.initParse();
    this.time.text = date;
    // The log contains names, which must not be translated.
    this.log.notI18n$ = true;
    this.log.text = [...entries]
      .reverse()
      .map(({ time, str }) => `${time}   ${str}`)
      .join("\n");
  }

  /** Returns the length of a text. Chinese characters and symbols such as ★ count as 1, all others as 0.5. */
  getStrLen(text: string) {
    const isWide = (unit: string) => /[\u4e00-\u9fa5\u2600-\u2b55]/.test(unit);
    return text.split("").reduce((sum, unit) => sum + (isWide(unit) ? 1 : 0.5), 0);
  }
}

export { GuildLogItem as guildApplicationItem };
