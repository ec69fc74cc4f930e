import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type Label, textStyle } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { BossGuild, BossPlayer } from "./boss_entries";
import { MAX_GUILD_NAME_LENGTH, showAvatar } from "./boss_looks";

const NAME_FONT_SIZES = { player: 20, guild: 22 };

/** Space for the figure, below the title and beside the other two. */
const MAX_FIGURE_SIZE = { width: 210, height: 128 };

interface Figure {
  gloopId: number;
  fashion: number;
  WingGroupId: number;
  SeniorWingId?: number;
}

/** One of the three best players or guilds, with its figure. */
@component("worldboss_rank_top_item")
export class WorldbossRankTopItem extends BaseComponent {
  @ncg({ path: "wing", type: "Skeleton" }) wing: Skeleton;
  @ncg({ path: "role", type: "Skeleton" }) role: Skeleton;
  @ncg("title:spr") title: Sprite;
  @ncg("none") none: Node;
  @ncg("btm") btm: Node;
  @ncg("btm.layout") progressGroup: Node;
  @ncg("btm.layout.colorProgress:lab") colorProgressLabel: Label;
  @ncg("btm.layout.progress:lab") progressLabel: Label;
  @ncg({ path: "btm.head", type: "Sprite" }) avatar: Sprite;
  @ncg("btm.name:lab") nameLabel: Label;
  @ncg("btm.icon") guildGroup: Node;
  @ncg("btm.icon.head_level.level:lab") levelLabel: Label;
  @ncg("btm.fbNd") powerGroup: Node;
  @ncg("btm.fbNd.fb:lab") powerLabel: Label;
  @ncg("btm.damageNode") damageGroup: Node;
  @ncg("btm.damageNode.bg.damage:lab") damageLabel: Label;
  private guild: BossGuild | undefined = undefined;

  initWbPlayerData(entry?: BossPlayer) {
    this.hideNumbers();
    this.guild = undefined;
    if (!entry) return this.clearAll();
    this.resetAll();
    GF.setSpriteFrame(this.avatar, undefined);
    this.guildGroup.active = false;
    showAvatar(this.avatar.node, entry, 0.54);
    this.showName(entry.Name, Const.NameLimitLength, NAME_FONT_SIZES.player);
    showTitle(this.title, entry.UsingTitle, this.node.width);
    this.damageGroup.active = true;
    this.damageLabel.text = Util.formatNumber(entry.BossDamage);
    this.powerGroup.active = true;
    this.powerLabel.text = Util.formatNumber(entry.FightProp);
    this.showGloop({ ...entry, gloopId: entry.BlopId, fashion: entry.UsingFashion });
  }

  initWbGuildData(guild?: BossGuild) {
    this.hideNumbers();
    this.guild = guild;
    if (!guild) return this.clearAll();
    this.resetAll();
    this.guildGroup.active = true;
    this.avatar.node.destroyAllChildren();
    GF.setTexture(this.avatar, getGuildIconPath(guild.GuildIcon));
    this.levelLabel.text = guild.GuildLevel;
    this.showName(guild.GuildName, MAX_GUILD_NAME_LENGTH, NAME_FONT_SIZES.guild);
    showTitle(this.title, guild.PresidentUsingTitle, this.node.width);
    this.damageGroup.active = true;
    this.damageLabel.text = Util.formatNumber(guild.BossTotalDamage);
    this.progressGroup.active = true;
    this.colorProgressLabel.text = "";
    this.progressLabel.text = `ID:${guild.GuildId}`;
    this.showGloop({ ...guild, gloopId: guild.PresidentBlopId, fashion: guild.UsingFashion });
  }

  setBtmPosition(position: { x: number; y: number }) {
    this.btm.setPosition(position.x, position.y);
  }

  clearAll() {
    this.showSlot(false);
  }

  resetAll() {
    this.showSlot(true);
  }

  @ccg("btm.icon.btn_detail")
  onClickDetail() {
    if (this.guild) void GameDataRankList.openOtherGuild(this.guild.GuildId);
  }

  private showSlot(isTaken: boolean) {
    this.avatar.node.active = isTaken;
    this.guildGroup.active = isTaken;
    this.none.active = !isTaken;
    const parts = [this.nameLabel, this.title, this.colorProgressLabel, this.progressLabel, this.role];
    for (const { node } of parts) node.opacity = isTaken ? 255 : 0;
    this.showWing(0);
  }

  private hideNumbers() {
    this.damageLabel.text = "";
    this.progressLabel.text = "";
    for (const group of [this.progressGroup, this.powerGroup, this.damageGroup]) group.active = false;
  }

  private showName(name: string, maxLength: number, size: number) {
    this.nameLabel.style = textStyle({ size }, this.nameLabel.style);
    setNameText(this.nameLabel, name, maxLength);
  }

  private showGloop({ gloopId, fashion, WingGroupId, SeniorWingId = 0 }: Figure) {
    fitFigure(this.role, GameDataRole.getViewRoleId(gloopId || FIRST_GLOOP_ID, fashion), MAX_FIGURE_SIZE, 1);
    if (WingGroupId) this.showWing(WingGroupId, SeniorWingId);
  }

  /** Shows wings. Group 0 removes them, even if they are still loading. */
  private showWing(group: number, seniorWingId = 0) {
    getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, group, seniorWingId);
  }
}
