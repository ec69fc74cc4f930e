import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import type { GameGuild } from "#scripts/entity/guild_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getGrowthRow } from "#scripts/game_data/rules/guild_rules";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setNameText } from "#scripts/global/widgets/name_text";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Base of the windows that show a guild with its notice and its members. */
export abstract class GuildInfoWindow extends PopUp {
  @ncg("window.head.icon:spr") icon: Sprite;
  @ncg("window.head.level.text:lab") levelLabel: Label;
  @ncg("window.head.name:lab") nameLabel: Label;
  @ncg("window.head.id:lab") idLabel: Label;
  @ncg("window.head.count:lab") countLabel: Label;
  @ncg("window.head.exp:pro") exp: ProgressBar;
  @ncg("window.head.exp:pro.text:lab") expText: Label;
  @ncg("window.notice.text:lab") noticeLabel: Label;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  protected showGuild(guild: GameGuild) {
    const { GuildLevel, Exp, Members } = guild;
    const { Count = 0, ExpCount = 0 } = getGrowthRow(ConfigLoad.GuildGrowConfigData, GuildLevel) ?? {};
    const isMaxLevel = !ConfigLoad.GuildGrowConfigData.getOne(GuildLevel + 1);
    showGuildIcon(this.icon, guild.GuildIcon);
    setNameText(this.nameLabel, guild.GuildName);
    this.levelLabel.text = `${GuildLevel}`;
    this.idLabel.text = `ID:${guild.GuildId}`;
    // Don't use `MemberCount`: it leaves out an inhabitant who would make room for a new member.
    this.countLabel.text = `${Members.size}/${Count}`;
    this.exp.progress = isMaxLevel ? 1 : Math.min(1, Exp / ExpCount);
    this.expText.text = `${Exp}/${isMaxLevel ? "MAX" : ExpCount}`;
    this.noticeLabel.notI18n$ = Boolean(guild.Notice);
    this.noticeLabel.text = guild.Notice || "i18n_665";
    const members = [...Members.values()].sort((a, b) => a.Position - b.Position || b.Fp - a.Fp);
    this.list.createCellListByData(members, true);
  }
}
