import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameEntity } from "#scripts/entity/game_entity";
import type { Snapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "../gamedata_gvg";
import { formatWarCountdown, isMapOpen } from "./war_week";

/** The guilds that take part in this week's war, and the button to enter the map. */
@component("guild_gvg_details_window")
export class GuildGvgDetailsWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_gvg/guild_gvg_details_window";

  override mask = 205;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg({ path: "bg.top.timer.Layout.time", type: "Label" }) timeLabel: Label;
  @ncg({ path: "bg.centent.condiotn", type: "Label" }) warLabel: Label;
  @ncg({ path: "bg.centent.common_table_view", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    this.schedule(this.tick, 1);
    void getFeature("GuildManager").c2sGVGGetEnemy(({ Code, Data }) => {
      if (Code === 0 && Data && this.isAlive) this.showGuilds(Data);
    });
  }

  override onEnable() {
    super.onEnable();
    this.showTime();
  }

  /**
   * Updates the countdown. Closes the window when the war ends, because the map can't be entered any longer.
   */
  private tick() {
    if (isMapOpen() || GameDataGVG.GVG_DEBUG_MODEL) return this.showTime();
    GF.showTip("i18n_12416");
    this.close();
  }

  private showTime() {
    if (!GameDataGVG.GVG_DEBUG_MODEL) this.timeLabel.text = formatWarCountdown();
  }

  private showGuilds(snapshot: Snapshot) {
    const war = new GameEntity.GVGMain();
    war.MsgReadFromBuffer(snapshot);
    const shownWarId = ConfigLoad.GVGWarIdShowConfigData.getField(war.WarID, "WarIdShow") ?? war.WarID;
    this.warLabel.text = `i18n_12285i18n_12382(${shownWarId})`;
    this.list.createCellListByData([...war.GVGGuild.values()]);
  }

  @ccg("bg.btm.btn_enter")
  async onClickEnter() {
    const guild = getFeature("GuildManager");
    // Load the guild first, because the hall's icon can open this window before the guild has loaded.
    if (!guild.gameGuildInfo && !(await runExclusively("own guild", () => guild.c2sGetMyGuildData()))) return;
    if (!guild.isSelfGvgSignUpTimeValid()) return GF.showTip("i18n_11724");
    if (!this.isAlive || !isMapOpen()) return;
    void GameDataGVG.fetchEnterData(() => {
      closeAllWindows();
      openWindow("gvg_window");
    });
  }

  @ccg(["bg.top.btn_tip", "bg.btm.reward"])
  onClickRewards() {
    openWindow("guild_gvg_reward_window");
  }

  @ccg("bg.btm.btn_close")
  onClickClose() {
    this.close();
  }
}
