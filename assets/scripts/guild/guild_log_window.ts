import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import type { GameGuildLog } from "#scripts/entity/guild_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { getNameForSentence } from "#scripts/global/widgets/name_text";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";
import { type GuildLogDay, GuildLogItem } from "./guild_log_item";

/** The guild's log, by day. */
@component("guild_log_window")
export class GuildLogWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_log_window";
  static override readonly values = ["dayPrefab"];

  @ncg("window.list.view.content") content: Node;
  @ncg("window.none") none: Node;
  declare dayPrefab: Prefab;
  /** Key of the latest log entry that is shown. */
  private latestKey: string | undefined = undefined;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.GUILD_INFO_INIT, GameEventType.GUILD_INFO_UPDATA])
      Notifier.listen(event, this.onGuildChanged, this);
  }

  override onShow() {
    this.latestKey = getGuildLog()?.keys().at(-1);
    const days = groupByDay(getGuildLog()?.values() ?? []);
    this.none.active = days.length === 0;
    this.content.destroyAllChildren();
    for (const { date, entries } of days) {
      const node = this.content.addChild(UIUtils.instantiate(this.dayPrefab));
      node.addComponent(GuildLogItem).init(date, entries);
    }
  }

  /** Redraws only for a new log entry, because most changes to a guild don't add one. */
  private onGuildChanged() {
    if (this.latestKey !== getGuildLog()?.keys().at(-1)) this.onShow();
  }
}

const getGuildLog = () => GuildManager.gameGuildInfo?.GuildLog;

/** Groups log entries by day, latest day first. The entries of a day are in chronological order. */
function groupByDay(log: readonly GameGuildLog[]): GuildLogDay[] {
  const days = new Map<string, { time: string; str: string }[]>();
  for (const { LogTime, Content } of [...log].sort((a, b) => a.LogTime - b.LogTime)) {
    const at = Timestamp.createWithS(LogTime);
    const date = ServerTime.formatTime("YYYY-MM-DD", at);
    const entries = days.get(date) ?? [];
    entries.push({ time: ServerTime.formatTime("hh:mm", at), str: formatLogEntry(Content) });
    days.set(date, entries);
  }
  return [...days].reverse().map(([date, entries]) => ({ date, entries }));
}

/** Returns the text of a log entry "key|name". The name replaces the text's %s and isn't translated. */
function formatLogEntry(content: string) {
  const end = content.indexOf("|");
  const key = content.slice(0, end);
  const name = content.slice(end + 1);
  return I18N.getCfgString(key).replace("%s", () => getNameForSentence(name));
}
