import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type Label, textStyle } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RoleWingMountComp } from "#scripts/commons/heroes/role_wing_mount_comp";
import {
  GameDataRankList,
  type GuildEntry,
  type ProgressEntry,
} from "#scripts/commons/ranks/gamedata_rank_list";
import { getGuildIconPath } from "#scripts/commons/ranks/guild_icon";
import { getShownTitle, showTitle } from "#scripts/commons/ranks/player_title";
import {
  describeProgress,
  getMaxGuildNameLength,
  setText,
  showEntryAvatar,
} from "#scripts/commons/ranks/rank_display";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { setNameText } from "#scripts/global/widgets/name_text";

const NAME_SIZE = { player: 20, guild: 22 };

/** One of the top three players or guilds. A guild is shown with its president's appearance. */
@component("rank_list_top_player")
export class RankListTopPlayer extends BaseComponent {
  @ncg({ path: "head", type: "Sprite" }) head: Sprite;
  @ncg("head.player") playerHead: Node;
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "title", type: "Sprite" }) title: Sprite;
  @ncg({ path: "layout.colorProgress", type: "Label" }) colorProgress: Label;
  @ncg({ path: "layout.progress", type: "Label" }) progress: Label;
  @ncg({ path: "rolebase.role", comp: RoleWingMountComp, type: RoleWingMountComp }) role: RoleWingMountComp;
  @ncg("icon") icon: Node;
  @ncg({ path: "icon.head_level.level", type: "Label" }) levelLabel: Label;
  @ncg("none") none: Node;
  private guildId = 0;

  initData(_place: number, entry?: ProgressEntry) {
    this.showSlot(entry !== undefined, false);
    if (!entry) return;
    GF.setSpriteFrame(this.head, undefined);
    showEntryAvatar(this.playerHead, entry, 0.62);
    this.showName(entry.Name, Const.NameLimitLength, NAME_SIZE.player);
    const { title, color, levels } = describeProgress(entry.Progress);
    setText(this.colorProgress, title, color);
    this.progress.text = levels;
    showTitle(this.title, getShownTitle({ playerId: entry.Uid, title: entry.UsingTitle }), this.node.width);
    const { BlopId, UsingFashion, MountId, WingGroupId, SeniorWingId } = entry;
    const appearance = { fashion: UsingFashion, mountId: MountId, WingGroupId, SeniorWingId };
    this.role.setComp({ roleId: BlopId || FIRST_GLOOP_ID, ...appearance });
  }

  initFpData(_place: number, guild?: GuildEntry & { PresidentSeniorWingId?: number }) {
    this.showSlot(guild !== undefined, true);
    if (!guild) return;
    this.guildId = guild.GuildId;
    GF.setTexture(this.head, getGuildIconPath(guild.GuildIcon));
    this.levelLabel.text = guild.GuildLevel;
    this.showName(guild.GuildName, getMaxGuildNameLength(), NAME_SIZE.guild);
    setText(this.colorProgress, Util.formatNumber(guild.GuildFp));
    this.progress.text = "";
    showTitle(this.title, guild.PresidentUsingTitle, this.node.width);
    this.role.setComp({
      roleId: guild.PresidentBlopId || FIRST_GLOOP_ID,
      fashion: guild.PresidentFashionId,
      mountId: guild.PresidentMountId,
      WingGroupId: guild.PresidentWingId,
      SeniorWingId: guild.PresidentSeniorWingId,
    });
  }

  @ccg("icon.btn_detail")
  onClickDetail() {
    void GameDataRankList.openOtherGuild(this.guildId);
  }

  private showSlot(isTaken: boolean, isGuild: boolean) {
    this.none.active = !isTaken;
    this.head.node.active = isTaken;
    this.playerHead.active = !isGuild;
    this.icon.active = isTaken && isGuild;
    const parts = [this.nameLabel, this.title, this.colorProgress, this.progress].map(({ node }) => node);
    for (const node of [...parts, this.role.node]) node.opacity = isTaken ? 255 : 0;
  }

  private showName(name: string, maxLength: number, size: number) {
    this.nameLabel.style = textStyle({ size }, this.nameLabel.style);
    setNameText(this.nameLabel, name, maxLength);
  }
}
