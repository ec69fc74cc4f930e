import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GVGState } from "#scripts/entity/server_constants";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import type { GvgStateChange } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "../gamedata_gvg";
import { getOwnId } from "../gvg_data_prop";
import { gvg_player_data } from "../gvg_player_data";
import { GvgRankType } from "../gvg_ranking";
import { getWarNumber } from "../gvg_settings";
import { GVGUtil } from "../gvg_util";
import { HomeAlarm } from "./home_alarm";
import { confirmRebirth } from "./rebirth";
import { playActionSound } from "./war_sounds";

const { Preview, Safe, Scuffle, GVGEnd } = GVGTimeNodeType;
const { GvgRevivalPill } = Const.ITEMS;
/** Distance by which a counter's tip is shifted to the left of the counter. */
const TIP_SHIFT = 140;
const ZERO_TIME = "00:00:00";

const PHASE_NAMES: Partial<Record<GVGTimeNodeType, string>> = {
  [Preview]: "i18n_9925i18n_9928",
  [Safe]: "i18n_9926i18n_9928",
  [Scuffle]: "i18n_9927i18n_9928",
};

/** Icon and text of the zoom button, by the current zoom. 2 shows twice the width and height that 1 shows. */
const ZOOM_BUTTONS = {
  1: { icon: "narrow", text: "i18n_9935" },
  2: { icon: "zoom", text: "i18n_12414" },
} as const;

const label = (path: string) => ({ path, type: "Label" as const });

/** Overlay of the war map: the time, the player's resources, and the buttons. */
@component("gvg_main_view")
export class GvgMainView extends BaseView {
  static readonly resPath = "gvg/prefab/gvg_main_view";

  @ncg("alert") alert: Node;
  @ncg(label("TOP.time_countdown.timeName")) timeNameLabel: Label;
  @ncg(label("TOP.time_countdown.time")) time: Label;
  @ncg("BTM.set_line_up") setLineUp: Node;
  @ncg("BTM.relive") relive: Node;
  @ncg(label("BTM.relive.reliveTip.cd")) reliveTimeLabel: Label;
  @ncg(label("BTM.relive.reliveTip.reliveTip")) reliveTipLabel: Label;
  @ncg("BTM.relive.relive_btn.face.cost.cost:lab") reliveCostLabel: Label;
  @ncg("BTM.chat_gvg_entrance_view") chat: Node;
  @ncg("LEFT_0.mini_map_ui.arrow") miniMapArrow: Node;
  @ncg("LEFT_0.minimap") miniMap: Node;
  @ncg("LEFT_0.march_ui.arrow") marchArrow: Node;
  @ncg("LEFT_0.march") march: Node;
  @ncg("LEFT_1.btn_4") rebirthButton: Node;
  @ncg({ list: "RIGHT_0.info_view.node_item_[0-2]" }) counters: Node[];
  @ncg({ list: "RIGHT_0.info_view.node_item_[0-2].count:lab" }) counts: Label[];
  @ncg("RIGHT_1.btn_1") reportsButton: Node;
  @ncg("RIGHT_1.btn_2") ranksButton: Node;
  @ncg("RIGHT_1.btn_4") zoomButton: Node;
  @ncg("RIGHT_1.btn_4.icon:spr") zoomIcon: Sprite;
  @ncg("RIGHT_1.btn_4.name:lab") zoomText: Label;
  private _scale: keyof typeof ZOOM_BUTTONS = 1;
  private alarm: HomeAlarm;

  override onLoad() {
    super.onLoad();
    this.alarm = new HomeAlarm(this.alert);
    const on = Notifier.listen.bind(Notifier);
    on(GameEventType.GVG_PLAYER_DATA_UPDATE, this.onPlayerData, this);
    on(GameEventType.GVG_PLAYER_STATE_CHANGE, this.onStateChange, this);
    on(GameEventType.GVG_ACT_TIME_UPDATE, this.showPhase, this);
    on(GameEventType.GVG_MAP_SCALE, this.onClickZoom, this);
    // Update the counters after a reconnect, when all data arrives in one go.
    on(GameEventType.GVG_MAP_DATA_ONLOAD, this.showCounters, this);
    // Update the counters here, too: the game server deducts the costs of a speed-up or a revival, and
    // reports them separately.
    on(GameEventType.GAME_DATA_USER, this.showCounters, this);
    this.schedule(this.tick, 1);
    this.zoomButton.active = !core.Device.lowBenchMarkLevel();
    this.reliveCostLabel.text = getWarNumber(GVGParamEnum.REVIVE_COST);
    GF.addView("chat_gvg_entrance_view", this.chat, { channelType: emChatChannel.Guild });
    this.showCounters();
    this.showPhase();
    this.tick();
  }

  private onPlayerData(playerIds: readonly string[]) {
    if (!playerIds.includes(`${getOwnId()}`)) return;
    this.showCounters();
    this.showState();
  }

  private onStateChange({ pId, oldState, newState }: GvgStateChange) {
    this.alarm.onStateChange(pId);
    if (pId !== getOwnId()) return;
    playActionSound(oldState, newState);
    this.showState();
  }

  private showCounters() {
    const data = gvg_player_data.getSelfPlayer().getData();
    if (!data) return;
    const formatCount = (itemId: number) => Util.formatNumber(GameDataPlayer.getItemCount(itemId));
    const texts = [formatCount(GEM_ID), `${data.EnergyNum}%`, formatCount(GvgRevivalPill)];
    for (const [index, text] of texts.entries()) this.counts[index].text = text;
  }

  private showState() {
    this.setLineUp.active = this.relive.active = false;
    if ([Preview, GVGEnd].includes(GameDataGVG.GvgTimeNodeType)) return;
    const ownPlayer = gvg_player_data.getSelfPlayer();
    this.setLineUp.active = ownPlayer.State === GVGState.Embattle;
    this.relive.active = ownPlayer.State === GVGState.Relive;
    const isFree = (ownPlayer.getData()?.RevivalTimes ?? 0) > 0;
    this.reliveTipLabel.text = isFree ? "i18n_9911" : "i18n_12415";
    if (isFree) this.showRevivalTime();
    else this.reliveTimeLabel.text = "i18n_11818";
  }

  private showPhase() {
    const phase = GameDataGVG.GvgTimeNodeType;
    for (const button of [this.ranksButton, this.rebirthButton, this.reportsButton])
      button.active = phase !== Preview;
    this.showState();
    if (phase === GVGEnd) openWindow("gvg_settlement_window");
  }

  private tick() {
    this.alarm.refresh();
    this.showRevivalTime();
    const phase = GameDataGVG.GvgTimeNodeType;
    const { endTs = 0 } = GameDataGVG.convertTimeNode2ActTime(phase) ?? {};
    const secondsLeft = endTs - ServerTime.getServerTime();
    this.timeNameLabel.text = PHASE_NAMES[phase] ?? "i18n_12416";
    this.time.text =
      phase === GVGEnd
        ? ZERO_TIME
        : TimeUtils.getFormatTime(phase === Scuffle ? Math.abs(secondsLeft) : secondsLeft);
  }

  private showRevivalTime() {
    const ownPlayer = gvg_player_data.getSelfPlayer();
    if (ownPlayer.State !== GVGState.Relive || !ownPlayer.getData()?.RevivalTimes) return;
    const secondsLeft = (ownPlayer.getRevivalStateEndTime() ?? 0) / 1000 - ServerTime.getServerTime();
    this.reliveTimeLabel.text = secondsLeft > 0 ? TimeUtils.getFormatTime(secondsLeft) : ZERO_TIME;
  }

  // Buttons

  @ccg("btn_back")
  onClickBack() {
    Notifier.trigger(GameEventType.GVG_EXIT_GVG);
  }

  @ccg("TOP.time_countdown.tip")
  onClickTimes() {
    openWindow("welfares_help_window", { title: "i18n_813", name: "GVGTime" });
  }

  @ccg("RIGHT_1.btn_3")
  onClickHelp() {
    openWindow("gvg_help_window");
  }

  @ccg("BTM.set_line_up")
  onClickLineUp() {
    if (!GameDataGVG.getCanSetLineUp()) return;
    openWindow("gvg_setlineup_window", {
      aidCount: 3,
      lineup: gvg_player_data.getSelfPlayer().getLineupGloops(),
      onConfirm: (gloopIds) => GameDataGVG.c2sGVGSetLineup(gloopIds),
    });
  }

  @ccg("BTM.relive.relive_btn")
  onClickRelive() {
    if (gvg_player_data.getSelfPlayer().State !== GVGState.Relive) return;
    if (getWarNumber(GVGParamEnum.REVIVE_COST) > GameDataPlayer.getItemCount(GvgRevivalPill)) {
      const name = ConfigLoad.ItemConfigData.getItemInfo(GvgRevivalPill)?.name ?? "i18n_4415";
      return GF.showTip(`i18n_12417(${name})`);
    }
    void runExclusively("gvg relive", () => GameDataGVG.c2sGVGRelive());
  }

  @ccg("LEFT_0.mini_map_ui")
  onClickMiniMap() {
    toggle(this.miniMap, this.miniMapArrow);
  }

  @ccg("LEFT_0.march_ui")
  onClickMarch() {
    toggle(this.march, this.marchArrow);
  }

  @ccg("LEFT_1.btn_5")
  onClickResetPos() {
    Notifier.trigger(GameEventType.GVG_RESET_POS);
  }

  @ccg("LEFT_1.btn_4")
  onClickRebirth() {
    confirmRebirth();
  }

  @ccg("RIGHT_1.btn_4")
  onClickZoom() {
    this._scale = this._scale === 1 ? 2 : 1;
    const { icon, text } = ZOOM_BUTTONS[this._scale];
    this.zoomText.text = text;
    GF.setTexture(this.zoomIcon, `gvg/images/ui/${icon}`);
    GVGUtil.map?.setCamScale(this._scale);
  }

  @ccg("RIGHT_1.btn_2")
  onClickRanks() {
    openWindow("gvg_rank_window", { guildRank: GvgRankType.GvgBattleFieldRank });
  }

  @ccg("RIGHT_1.btn_1")
  onClickReports() {
    openWindow("gvg_pvp_report_window");
  }

  @ccg([0, 1, 2].map((k) => ({ node: `RIGHT_0.info_view.node_item_${k}`, customEventData: k })))
  onClickCounter(_event: unknown, itemIdx: number) {
    const { x, y } = this.counters[itemIdx].worldPosition;
    openWindow("gvg_item_tip", { pos: { x: x - TIP_SHIFT, y }, itemIdx });
  }
}

function toggle(panel: Node, arrow: Node) {
  panel.active = !panel.active;
  arrow.scaleX *= -1;
}
