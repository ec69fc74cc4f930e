import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showItems } from "#scripts/commons/goods/show_items";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import type { GameGVGGuild } from "#scripts/entity/guild_war_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { parseItems } from "#scripts/game_data/tables/items";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataGVG } from "./gamedata_gvg";
import { getOwnId } from "./gvg_data_prop";
import { GvgRankType } from "./gvg_ranking";
import { getOwnGuildId } from "./map/war_sides";
import { showGuildName } from "./war_appearance";

/** `RewardType` of the prizes for guilds. */
const GUILD_PRIZE_TYPE = 1;
/** `RewardType` of the prizes for players. */
const PLAYER_PRIZE_TYPE = 2;

/** One of the three best guilds. */
@component("gvg_settlement_guild")
export class GvgSettlementGuild extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;
  @ncg("own") own: Node;

  show(guild: GameGVGGuild | undefined) {
    this.node.active = guild !== undefined;
    if (!guild) return;
    this.icon.frame = getGuildIconPath(guild.GuildIcon);
    showGuildName(this.nameLabel, guild.GuildName);
    this.scoreLabel.text = Util.formatNumber(guild.GuildScore);
    this.own.active = guild.GuildID === getOwnGuildId();
  }
}

/** Results of the war for the player and their guild. */
@component("gvg_settlement_window")
export class GvgSettlementWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/gvg_settlement_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ list: "window.guild[1-3]", comp: GvgSettlementGuild, type: GvgSettlementGuild })
  best: GvgSettlementGuild[];
  @ncg("window.guild:lab") guildLabel: Label;
  @ncg("window.place:lab") rankLabel: Label;
  @ncg("window.own.place:lab") ownRankLabel: Label;
  @ncg("window.own.score:lab") scoreLabel: Label;
  @ncg("window.own.teams:lab") teamsLabel: Label;
  @ncg("window.own.cities:lab") citiesLabel: Label;
  @ncg("window.prizes") prizes: Node;
  @ncg("window.prizes.items") items: Node;

  override onLoad() {
    super.onLoad();
    // Show the results again when they change, because this window may open before the final ones have
    // arrived.
    Notifier.listen(GameEventType.GVG_DATA_UPDATE, this.showResults, this);
  }

  override onShow() {
    AudioHelper.playEffect(Const.Music.Complete);
    this.showResults();
  }

  private showResults() {
    const guilds = GameDataGVG.getGuildRank();
    const players = GameDataGVG.getGuildPlayerRank();
    for (const [index, row] of this.best.entries()) row.show(guilds[index]);
    const guildRank = 1 + guilds.findIndex(({ GuildID }) => GuildID === getOwnGuildId());
    const ownRank = 1 + players.findIndex(({ PlayerId }) => PlayerId === getOwnId());
    const ownPlayer = players[ownRank - 1];
    showGuildName(this.guildLabel, guilds[guildRank - 1]?.GuildName ?? "");
    this.rankLabel.text = guildRank > 0 ? `i18n_31610051(${guildRank})` : "";
    this.ownRankLabel.text = ownPlayer ? `i18n_31610051(${ownRank})` : "";
    this.scoreLabel.text = Util.formatNumber(ownPlayer?.PlayerScore ?? 0);
    this.teamsLabel.text = ownPlayer?.KillPlayerNum ?? 0;
    this.citiesLabel.text = ownPlayer?.KillCityNum ?? 0;
    this.showPrizes(guildRank, ownRank);
  }

  @ccg("window.btn_rank")
  onClickRank() {
    openWindow("gvg_rank_window", {
      guildRank: GvgRankType.GvgSettlementRank,
      rank: [GameDataGVG.getGuildRank(), GameDataGVG.getGuildPlayerRank()],
    });
  }

  @ccg("window.btn_leave")
  onClickLeave() {
    Notifier.trigger(GameEventType.GVG_EXIT_GVG);
  }

  private showPrizes(guildRank: number, ownRank: number) {
    const warId = GameDataGVG.getGvgMainData()?.WarID ?? 0;
    const table = ConfigLoad.GVGAwardConfigData;
    const counts = new Map<number, number>();
    for (const prize of [
      table.findReward(GUILD_PRIZE_TYPE, warId, guildRank),
      table.findReward(PLAYER_PRIZE_TYPE, warId, ownRank),
    ])
      for (const { itemId, count } of parseItems(prize?.Items ?? []))
        counts.set(itemId, (counts.get(itemId) ?? 0) + count);
    this.prizes.active = counts.size > 0;
    const items = [...counts].map(([item, count]) => ({ item, count }));
    showItems(this.items, items, { scale: 0.9 });
  }
}
