import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { formatGuildName } from "#scripts/global/widgets/name_text";
import { GameDataGVG } from "../gamedata_gvg";
import { gvg_city_data } from "../gvg_city_data";
import { getOwnGuildId } from "../map/war_sides";
import { CityOwners } from "./city_owners";

/** Speed of the text in units per second. */
const SCROLL_SPEED = 130;
/** Maximum number of waiting texts; older ones are dropped. */
const MAX_QUEUED_TEXTS = 3;

/** News about the other guilds, scrolling below the clock. */
@component("gvg_marquee_ctrl")
export class GvgMarqueeCtrl extends BaseComponent {
  @ncg("marquee") band: Node;
  @ncg("marquee.view.text:lab") text: Label;
  private readonly waiting: string[] = [];
  private readonly owners = new CityOwners();
  private readonly beatenGuildIds = new Set<number>();

  override onLoad() {
    super.onLoad();
    this.band.active = false;
    // The text contains guild names, which must not be translated.
    this.text.notI18n$ = true;
    // Contrary to its name, `Alive` is 1 for a defeated guild.
    for (const { GuildID, Alive } of GameDataGVG.getGvgMainData()?.GVGGuild.values() ?? [])
      if (Alive) this.beatenGuildIds.add(GuildID);
    Notifier.listen(GameEventType.GVG_CITY_GUILD_CHANGE, this.onCityChange, this);
    Notifier.listen(GameEventType.GVG_GUILD_DATA_UPDATE, this.onGuilds, this);
  }

  private onCityChange(cityId: number) {
    const { before, after } = this.owners.update(cityId);
    if (after && after !== before && after !== getOwnGuildId())
      this.showNews(after, `i18n_31610042(${gvg_city_data.getCity(cityId)?.CityName})`);
  }

  private onGuilds(guildIds: readonly string[]) {
    for (const id of guildIds.map(Number)) {
      if (!GameDataGVG.getGuildData(id)?.Alive || this.beatenGuildIds.has(id)) continue;
      this.beatenGuildIds.add(id);
      this.showNews(id, "i18n_31610043");
    }
  }

  private showNews(guildId: number, event: string) {
    const guild = GameDataGVG.getGuildData(guildId);
    if (!guild) return;
    this.waiting.push(formatGuildName(guild.GuildName) + I18N.getCfgString(event));
    this.waiting.splice(0, this.waiting.length - MAX_QUEUED_TEXTS);
    if (!this.band.active) this.showNextText();
  }

  private showNextText() {
    const next = this.waiting.shift();
    this.band.active = next !== undefined;
    if (next === undefined) return;
    const { node } = this.text;
    this.text.text = next;
    node.x = this.band.width / 2;
    // Wait a frame, because the width of the text isn't known earlier.
    this.scheduleOnce(() => {
      const distance = this.band.width + node.width;
      tween(node)
        .by(distance / SCROLL_SPEED, { x: -distance })
        .call(() => this.showNextText())
        .start();
    });
  }
}
