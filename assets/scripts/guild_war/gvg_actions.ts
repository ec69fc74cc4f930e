import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGState } from "#scripts/entity/server_constants";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  canAttackCity,
  GVGParamEnum,
  GVGTimeNodeType,
  getMarchDuration,
} from "#scripts/game_data/rules/guild_war_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import type { BattleConnection } from "./battle_connection";
import { getCurrentState, getWar } from "./gvg_data_prop";
import type { WarPhase } from "./gvg_phase";
import { gvg_player_data } from "./gvg_player_data";
import { getWarNumber, getWarSetting } from "./gvg_settings";

const TAG = "[GVG]";
const { STAY, March, PVC, PVP, Relive, Embattle } = GVGState;

/** Text that says why a team can't set out, by its state. */
const BUSY_TEXTS: Partial<Record<GVGState, string>> = {
  [March]: "i18n_12444",
  [PVC]: "i18n_12445",
  [PVP]: "i18n_12446",
};

const getOwnPlayer = () => gvg_player_data.getSelfPlayer();

/** The player's actions on the map. */
export class WarActions {
  constructor(
    private readonly phase: WarPhase,
    private readonly connection: BattleConnection,
  ) {}

  /**
   * Sends an order for the player's team. If the connection is lost, asks the player to try again, because
   * orders aren't repeated automatically. Shows no tip if the player has left the map.
   */
  private readonly sendOrder: BattleConnection["sendRequest"] = async (name, fields) => {
    const response = await this.connection.sendRequest(name, fields);
    if (response.Code === CONNECTION_LOST && getOwnPlayer().getData()) GF.showTip("i18n_11185");
    return response;
  };

  async c2sGVGMarch(cityId: number) {
    if (this.phase.isOver) return;
    const obstacle = this.findMarchObstacle(cityId);
    if (obstacle) return GF.showTip(obstacle);
    const path = getOwnPlayer().getMoveToCityPath(cityId);
    const TimeLong = getMarchDuration(path, getWarNumber(GVGParamEnum.MARCH_UNIT_TIME));
    const { Code } = await this.sendOrder("GVGMarch", { TargetId: cityId, TimeLong });
    // After a refusal, look for an obstacle again: the team may have begun another attack, or an enemy may
    // have closed the road.
    const outcome = Code === 0 ? "i18n_12448" : getOwnPlayer().getData() && this.findMarchObstacle(cityId);
    if (outcome) GF.showTip(outcome);
  }

  /** Text that says why the team can't march to a city; undefined if it can. */
  private findMarchObstacle(cityId: number) {
    const { State } = getOwnPlayer();
    if (this.phase.current === GVGTimeNodeType.Preview) return "i18n_12442";
    if (State >= Relive) return "i18n_12443";
    return (
      BUSY_TEXTS[State] ?? (getOwnPlayer().getMoveToCityPath(cityId).length === 0 ? "i18n_12447" : undefined)
    );
  }

  async c2sGVGSpeedUpMarch() {
    const cost = String(getWarSetting(GVGParamEnum.MARCH_SPEED_UP_COST) ?? "");
    if (parseItems(cost).some(({ itemId, count }) => GameDataPlayer.getItemCount(itemId) < count)) return;
    // No tip if the response is lost, because the speed-up may have been paid for and a second attempt would
    // cost again.
    const { Code } = await this.connection.sendRequest("GVGSpeedUpMarch");
    if (Code === 0) getOwnPlayer().onSpedUp();
  }

  isCanAttackCity(cityId: number) {
    const map = getWar().getGvgMainData();
    const city = map?.GVGCity.get(cityId);
    const army = getOwnPlayer().getData();
    return Boolean(map && city && army && canAttackCity(map, army, city, getCurrentState));
  }

  /**
   * Attacks a city. With `isAutomatic`, no tip is shown if the connection is lost, because the caller tries
   * again.
   */
  async c2sGVGFightCity(cityId: number, isAutomatic = false) {
    if (!this.isCanAttackCity(cityId)) return undefined;
    const target = { TargetId: cityId };
    const { Code } = await (isAutomatic
      ? this.connection.sendRequest("GVGFightCity", target)
      : this.sendOrder("GVGFightCity", target));
    if (Code === 0) GF.showTip("i18n_12449");
    return Code;
  }

  isCanAttackPlayer(playerId: number) {
    return gvg_player_data.getPlayer(playerId).State === STAY && getOwnPlayer().State === STAY;
  }

  async c2sGVGFightPlayer(
    playerId: number,
    callback: (response: ResponseFields<typeof ClientProtocols.GVGFightPlayer>) => void,
  ) {
    if (!this.isCanAttackPlayer(playerId)) return;
    const response = await this.sendOrder("GVGFightPlayer", { TargetId: playerId });
    callback(response);
  }

  /** Gives up the team's position and starts again at home. */
  async c2sGVGReborn() {
    const { Code } = await this.sendOrder("GVGReborn");
    if (Code !== 0) Log.e(TAG, "重生失败 ！", Code);
  }

  async c2sGVGRelive() {
    const { Code } = await this.sendOrder("GVGRelive");
    if (Code !== 0) Log.e(TAG, "复活失败 ！", Code);
  }

  /** Sends the player's line-up for the war. Returns 1 if it is empty. */
  c2sGVGSetLineup(gloopIds: readonly number[]) {
    if (gloopIds.length === 0) return 1;
    void this.sendOrder("GVGSetLineup", { BlopIds: gloopIds.join(",") }).then(() =>
      Notifier.trigger(GameEventType.GAME_DATA_ROLE_BATTLE, AppConst.GuildGVGType),
    );
    return undefined;
  }

  getCanSetLineUp() {
    const { State } = getOwnPlayer();
    const { StateEndTime = 0 } = getOwnPlayer().getData() ?? {};
    return State === Embattle || (State === Relive && ServerTime.getServerTimeMS() > StateEndTime);
  }
}
