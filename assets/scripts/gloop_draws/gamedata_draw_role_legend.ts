import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { TimedDraw } from "#scripts/commons/draws/timed_draw";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

@regEvent("GamedataDrawRoleLegend")
class LegendDrawEvents {
  /** Another legend has been chosen. */
  DrawRoleLegendRewardChange: EventName;
  /** The number of draws for the chosen legend has changed. */
  DrawRoleLegendRewardDrawCnt: EventName;
  /** A legend was selected, but not yet confirmed. */
  DrawRoleLegendRewardSelect: EventName<[choice: { itemId: number }]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends LegendDrawEvents {}
}

const getLegendDrawRecord = () => GameDataPlayer.getGamePlayer()?.LegendGloopDrawManager;
const getItemQuality = (itemId: number) => ConfigLoad.ItemConfigData.getItemInfo(itemId)?.quality ?? 0;

/**
 * The Legend Summon. The player chooses a legendary gloop, and gets it after a certain number of draws at the
 * latest.
 */
class DrawRoleLegend extends TimedDraw {
  readonly gOpenId = 8000010;
  readonly lock = SystemTargetType.LEGENDGLOOPDRAW;
  /** Item ID of the legend that is selected in the window; null for none. */
  selectedItem: number | null = null;

  override init() {
    super.init();
    const watchField = (
      field: "GuaranteeItem" | "ChooseGuaranteeCount" | "NextFreeTime",
      notify: () => void,
    ) => register_handler("GameLegendGloopDrawManager", field, notify);
    watchField("GuaranteeItem", () => Notifier.trigger(FrameEvent.DrawRoleLegendRewardChange));
    watchField("ChooseGuaranteeCount", () => Notifier.trigger(FrameEvent.DrawRoleLegendRewardDrawCnt));
    watchField("NextFreeTime", () => this.updateRedDotState());
  }

  getNextFreeTime() {
    return getLegendDrawRecord()?.NextFreeTime ?? 0;
  }

  getEquipRewardId() {
    return getLegendDrawRecord()?.GuaranteeItem || undefined;
  }

  getLegendDrawCfgByItemId(itemId: number) {
    return ConfigLoad.LegendDrawCardData.getOne(itemId);
  }

  getGuaranteeCnt(itemId: number) {
    return this.getLegendDrawCfgByItemId(itemId)?.guarantee ?? 0;
  }

  /**
   * Number of draws until the chosen legend is guaranteed; null if none is chosen, or if it is never
   * guaranteed.
   */
  getNextDrawCnt() {
    const neededCount = this.getGuaranteeCnt(this.getEquipRewardId() ?? 0);
    return neededCount ? neededCount - (getLegendDrawRecord()?.ChooseGuaranteeCount ?? 0) : null;
  }

  /** Returns the table rows of all legendary gloops, best quality first. */
  getLegendDrawCfgs() {
    const rows = Object.values(ConfigLoad.LegendDrawCardData.getAll());
    return rows.sort((a, b) => getItemQuality(b.itemId) - getItemQuality(a.itemId) || a.itemId - b.itemId);
  }

  requestLegendBlopDraw(DrawCount: number) {
    return sendRequest("LegendBlopDraw", { DrawCount });
  }

  requestSetLegendReward(ItemId: number) {
    return sendRequestOnce("LegendBlopDrawChoose", { ItemId });
  }
}

const gamedata_draw_role_legend = new DrawRoleLegend();
export default gamedata_draw_role_legend;

bus.setModule("gamedata_draw_role_legend", gamedata_draw_role_legend);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_draw_role_legend: DrawRoleLegend;
  }
}
