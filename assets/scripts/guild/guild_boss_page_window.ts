import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";

/** One of the bosses that the guild has met. */
@component("guild_boss_page_item")
export class GuildBossPageItem extends CommonTableCell {
  @ncg("name:lab") nameLabel: Label;
  @ncg("number.bossId:lab") bossNumberLabel: Label;
  @ncg("beaten") beatenMark: Node;
  private bossId = 0;

  override updateView(_index: number, bossId: number) {
    this.bossId = bossId;
    this.nameLabel.text = ConfigLoad.GuildBossConfigData.getField(bossId, "Name") ?? "";
    this.bossNumberLabel.text = `${bossId}`;
    this.beatenMark.active = bossId < GuildManager.getCurBossId();
  }

  /** Shows the boss in the window that is already open. */
  @ccg("")
  onClickBoss() {
    openWindow("guild_boss_main_window", { bossId: this.bossId });
  }
}

/** All bosses up to the current one. */
@component("guild_boss_page_window")
export class GuildBossPageWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_boss/guild_boss_page_window";

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.GUILD_INFO_INIT, GameEventType.GUILD_INFO_UPDATA])
      Notifier.listen(event, this.onShow, this);
  }

  /** Also called when the guild changes, because a new day may bring the next boss. */
  override onShow() {
    const current = GuildManager.getCurBossId();
    if (this.list.getCellDatalist()?.length === current) return;
    this.list.createCellListByData(Array.from({ length: current }, (_, index) => current - index));
  }
}
