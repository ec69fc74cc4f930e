import { component } from "#engine/component";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { isOffered, sortClaimableTasksFirst } from "#scripts/commons/rewards/offered_tasks";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { TabsPageView } from "#scripts/global/lists/tabs_page_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import GameDataLinkageCard from "./gamedata_linkage_card";

/** Tasks that earn card coupons, and buttons for invitations. */
@component("linkage_card_page_task_view")
export class LinkageCardPageTaskView extends TabsPageView {
  static readonly resPath = "prefab/hall/activity/linkage_card/linkage_card_page_task_view";

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.LINKAGE_CARD_TASK, GameEventType.TASK_GETREWARD_UPDATE])
      Notifier.listen(event, this.onTaskChanged, this);
  }

  override onEnable() {
    super.onEnable();
    void GameDataLinkageCard.requestInviter();
    this.list.createCellListByData(getSortedTasks());
  }

  /** Shows the player's inviter, or asks for one. */
  @ccg("btm.btn_bind")
  async onClickBind() {
    const playerId = GameDataLinkageCard.getBindedpId();
    if (!playerId) return openWindow("linkage_card_bind_player_editor_window");
    const query = { playerId, scene: socialScene.LinkageCard };
    const card = await runExclusively("inviter", () =>
      GameDataSocial.getUserInfoById(query).catch(() => undefined),
    );
    if (card && this.isAlive) openWindow("linkage_card_bind_player_window", card);
  }

  @ccg("btm.btn_code")
  onClickCode() {
    openWindow("linkage_card_invite_code_window");
  }

  @ccg("btm.btn_friend")
  onClickFriends() {
    openWindow("linkage_card_friends_window");
  }

  /** Rebuilds the list only once for a server response, which may change many tasks. */
  private onTaskChanged() {
    this.scheduleOnce(this.rebuild);
  }

  private rebuild() {
    if (this.node.activeInHierarchy) this.list.createCellListByData(getSortedTasks(), true);
  }
}

/**
 * Claimable tasks first, claimed ones last. Within these groups, daily tasks come first, then weekly ones,
 * then those for the whole event.
 */
function getSortedTasks() {
  const { taskRewardList, weekTaskList, achTaskList } = GameDataLinkageCard.getTaskList();
  const tasks = [...taskRewardList, ...weekTaskList, ...achTaskList].flatMap((id) =>
    GameDataTask.getTask(id) ? (ConfigLoad.TaskConfigData.getOne(id) ?? []) : [],
  );
  return sortClaimableTasksFirst(tasks.filter(isOffered));
}
