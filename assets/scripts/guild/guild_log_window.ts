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
import { GameEventType } from "#scripts/global/facts/game_event";
import { nameInText } from "#scripts/global/widgets/write_name";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";
import { type GuildLogDay, GuildLogItem } from "./guild_log_item";

/** What has happened in the guild, day by day. */
@component("guild_log_window")
export class GuildLogWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_log_window";
  static override readonly values = ["dayPrefab"];

  @ncg("window.list.view.content") content: Node;
  @ncg("window.none") none: Node;
  declare dayPrefab: Prefab;
  /** The key of the latest news that is shown. */
  private latest: string | undefined = undefined;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.GUILD_INFO_INIT, GameEventType.GUILD_INFO_UPDATA])
      Notifier.listen(event, this.onGuildChanged, this);
  }

  override onShow() {
    this.latest = guildLog()?.keys().at(-1);
    const days = daysOf(guildLog()?.values() ?? []);
    this.none.active = days.length === 0;
    this.content.destroyAllChildren();
    for (const { date, entries } of days) {
      const node = this.content.addChild(UIUtils.instantiate(this.dayPrefab));
      node.addComponent(GuildLogItem).init(date, entries);
    }
  }

  /** Most of what changes in a guild is no news. */
  private onGuildChanged() {
    if (this.latest !== guildLog()?.keys().at(-1)) this.onShow();
  }
}

const guildLog = () => GuildManager.gameGuildInfo?.GuildLog;

/** The latest day first; within a day in the order in which things happened. */
function daysOf(log: readonly GameGuildLog[]): GuildLogDay[] {
  const days = new Map<string, { time: string; str: string }[]>();
  for (const { LogTime, Content } of [...log].sort((a, b) => a.LogTime - b.LogTime)) {
    const at = Timestamp.createWithS(LogTime);
    const date = ServerTime.formatTime("YYYY-MM-DD", at);
    const entries = days.get(date) ?? [];
    entries.push({ time: ServerTime.formatTime("hh:mm", at), str: newsText(Content) });
    days.set(date, entries);
  }
  return [...days].reverse().map(([date, entries]) => ({ date, entries }));
}

/** "key|name": the text has a place for the name, which stays as it was typed. */
function newsText(content: string) {
  const end = content.indexOf("|");
  const [key, name] = [content.slice(0, end), content.slice(end + 1)];
  return I18N.getCfgString(key).replace("%s", () => nameInText(name));
}
