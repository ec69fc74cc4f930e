import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { askOnce } from "#scripts/protocol/ask_once";
import { closeWhenDone } from "./close_when_done";
import { GuildManager } from "./gamedata_guild";
import { GuildJoiningChoice } from "./guild_joining_choice";

/** Changes whom the guild takes in. */
@component("guild_condition_window")
export class GuildConditionWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_condition_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.con_layer", comp: GuildJoiningChoice, type: GuildJoiningChoice })
  choice: GuildJoiningChoice;

  override onShow() {
    const { JoinType = 1, JoinCondition = 1 } = GuildManager.gameGuildInfo ?? {};
    this.choice.show(JoinType, JoinCondition);
  }

  @ccg("window.save")
  async onClickSave() {
    const { type: JoinType, condition: JoinCondition } = this.choice;
    closeWhenDone(this, await askOnce("AlterGuideJoinType", { JoinType, JoinCondition }));
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
