import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import type { GameGuildRecommendObj } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getGrowthRow } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildManager } from "./gamedata_guild";
import { getConditionText } from "./guild_display";

/** Response `Code` if the guild is full. Others may have joined since the list was loaded. */
const GUILD_FULL_CODE = 1768;

/** A guild that the player could join. */
@component("guild_list_item")
export class GuildListItem extends CommonTableCell {
  @ncg("icon:spr") icon: Sprite;
  @ncg("level.text:lab") levelLabel: Label;
  @ncg("name:lab") nameLabel: Label;
  @ncg("condition:lab") conditionLabel: Label;
  @ncg("count:lab") countLabel: Label;
  @ncg("join") joinButton: Node;
  @ncg("applied") applied: Node;
  private guild: GameGuildRecommendObj;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.showState, this);
  }

  override updateView(_index: number, guild: GameGuildRecommendObj) {
    this.guild = guild;
    showGuildIcon(this.icon, guild.GuildIcon);
    setNameText(this.nameLabel, guild.Name);
    this.levelLabel.text = `${guild.GuildLevel}`;
    // Show no text without a condition, because "None" alone wouldn't say what it refers to.
    this.conditionLabel.text = guild.JoinCondition > 1 ? getConditionText(guild.JoinCondition) : "";
    this.countLabel.text = `${guild.MemberCount}/${this.memberLimit}`;
    this.showState();
  }

  private get memberLimit() {
    return getGrowthRow(ConfigLoad.GuildGrowConfigData, this.guild.GuildLevel)?.Count ?? 0;
  }

  private showState() {
    const { guild, memberLimit } = this;
    const { ApplyGuildIds, GuildId } = GameDataPlayer.getGamePlayer().GuildManager;
    const hasApplied = ApplyGuildIds.get(guild.GuildId) !== undefined;
    this.applied.active = hasApplied;
    this.joinButton.active = !hasApplied && GuildId !== guild.GuildId && guild.MemberCount < memberLimit;
  }

  /** Joins the guild, or applies if it requires approval. The player's record shows which of the two. */
  @ccg("join")
  async onClickJoin() {
    const { guild } = this;
    const response = await sendRequestOnce("GuildJoin", { GuildId: guild.GuildId });
    if (response?.Code === GUILD_FULL_CODE) {
      guild.MemberCount = this.memberLimit;
      this.updateView(0, this.guild);
    }
    if (response?.Code !== 0) return;
    if (GuildManager.isJoinGuild()) Notifier.trigger(GameEventType.GUILD_JOIN_SUCCESS);
    else GF.showTip("i18n_1114");
  }
}
