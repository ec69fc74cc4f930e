import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGState } from "#scripts/entity/wire_rules";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType, marchTime } from "#scripts/game_data/rules/guild_war_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { AnswerFields } from "#scripts/protocol/message_fields";
import { gvg_city_data } from "./gvg_city_data";
import { warNumber } from "./gvg_data_prop";
import { WarMap } from "./gvg_map";
import { gvg_player_data } from "./gvg_player_data";

const TAG = "[GVG]";
const { STAY, March, PVC, PVP, Relive, Embattle } = GVGState;

/** Why a team cannot set out. */
const BUSY: Partial<Record<GVGState, string>> = {
  [March]: "i18n_12444",
  [PVC]: "i18n_12445",
  [PVP]: "i18n_12446",
};

const own = () => gvg_player_data.getSelfPlayer();

/** What the player does on the map. */
export abstract class WarActions extends WarMap {
  async c2sGVGMarch(cityId: number) {
    const phase = this.GvgTimeNodeType;
    if (phase === GVGTimeNodeType.GVGEnd) return;
    const state = own().State;
    const refusal =
      phase === GVGTimeNodeType.Preview ? "i18n_12442" : state >= Relive ? "i18n_12443" : BUSY[state];
    if (refusal) return GF.showTip(refusal);
    const path = own().getMoveToCityPath(cityId);
    if (path.length === 0) return GF.showTip("i18n_12447");
    const TimeLong = marchTime(path, warNumber(GVGParamEnum.MARCH_UNIT_TIME));
    const { Code } = await this.askWar("GVGMarch", { TargetId: cityId, TimeLong });
    if (Code === 0) GF.showTip("i18n_12448");
  }

  async c2sGVGSpeedUpMarch() {
    const cost = String(this.getGvgParamValue(GVGParamEnum.MARCH_SPEED_UP_COST) ?? "");
    if (parseItems(cost).some(({ itemId, count }) => GameDataPlayer.getItemCount(itemId) < count)) return;
    const { Code } = await this.askWar("GVGSpeedUpMarch");
    if (Code === 0) own().onSpedUp();
  }

  isCanAttackCity(cityId: number) {
    const city = gvg_city_data.getCity(cityId);
    return Boolean(
      city?.getData() && city.isPlayerInCity() && !city.isHaveDefendPlayer() && own().State === STAY,
    );
  }

  async c2sGVGFightCity(cityId: number) {
    if (!this.isCanAttackCity(cityId)) return;
    const { Code } = await this.askWar("GVGFightCity", { TargetId: cityId });
    if (Code === 0) GF.showTip("i18n_12449");
  }

  isCanAttackPlayer(playerId: number) {
    return gvg_player_data.getPlayer(playerId).State === STAY && own().State === STAY;
  }

  async c2sGVGFightPlayer(
    playerId: number,
    callback: (answer: AnswerFields<typeof ClientProtocols.GVGFightPlayer>) => void,
  ) {
    if (!this.isCanAttackPlayer(playerId)) return;
    const answer = await this.askWar("GVGFightPlayer", { TargetId: playerId });
    callback(answer);
  }

  /** Gives the place up and begins anew at home. */
  async c2sGVGReborn() {
    const { Code } = await this.askWar("GVGReborn");
    if (Code !== 0) Log.e(TAG, "重生失败 ！", Code);
  }

  async c2sGVGRelive() {
    const { Code } = await this.askWar("GVGRelive");
    if (Code !== 0) Log.e(TAG, "复活失败 ！", Code);
  }

  /** 1 for a team of nobody. */
  c2sGVGSetLineup(gloopIds: readonly number[]) {
    if (gloopIds.length === 0) return 1;
    void this.askWar("GVGSetLineup", { BlopIds: gloopIds.join(",") }).then(() =>
      Notifier.trigger(GameEventType.GAME_DATA_ROLE_BATTLE, AppConst.GuildGVGType),
    );
    return undefined;
  }

  getCanSetLineUp() {
    const { State } = own();
    const { StateEndTime = 0 } = own().getData() ?? {};
    return State === Embattle || (State === Relive && ServerTime.getServerTimeMS() > StateEndTime);
  }
}
