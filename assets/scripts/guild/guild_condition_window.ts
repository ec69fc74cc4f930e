import { component } from "#engine/component";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { closeOnSuccess } from "./close_on_success";
import { GuildManager } from "./gamedata_guild";
import { GuildJoiningChoice } from "./guild_joining_choice";

/** Changes who can join the guild. */
@component("guild_condition_window")
export class GuildConditionWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_condition_window";

  @ncg({ path: "window.con_layer", comp: GuildJoiningChoice, type: GuildJoiningChoice })
  choice: GuildJoiningChoice;

  override onShow() {
    const { JoinType = 1, JoinCondition = 1 } = GuildManager.gameGuildInfo ?? {};
    this.choice.show(JoinType, JoinCondition);
  }

  @ccg("window.save")
  async onClickSave() {
    const { type: JoinType, condition: JoinCondition } = this.choice;
    closeOnSuccess(this, await sendRequestOnce("AlterGuideJoinType", { JoinType, JoinCondition }));
  }
}
