import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";
import { getConditionText, getJoinTypeText } from "./guild_display";

/** Applications to join the guild, and its join rules. */
@component("guild_application_window")
export class GuildApplicationWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_application_window";

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("window.none") none: Node;
  @ncg("window.rules.type:lab") type: Label;
  @ncg("window.rules.condition:lab") condition: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.showApplicants, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.showApplicants, this);
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.close, this);
  }

  override onShow() {
    this.showApplicants();
  }

  private showApplicants() {
    const guild = GuildManager.gameGuildInfo;
    if (!guild) return;
    const applicants = guild.ApplyMembers.values().filter(Boolean);
    this.none.active = applicants.length === 0;
    this.list.createCellListByData(applicants, true);
    this.type.text = getJoinTypeText(guild.JoinType);
    this.condition.text = getConditionText(guild.JoinCondition);
  }

  @ccg("window.rules")
  onClickRules() {
    if (GuildManager.isAuthority()) openWindow("guild_condition_window");
    else GF.showTip("i18n_881");
  }
}
