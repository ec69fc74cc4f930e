import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { parseReward } from "#scripts/global/items/reward_entry";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import { type PassTheme, TAG } from "./battlepass_season";
import { BattlePassTrack } from "./battlepass_track";

/** Parameters of the window that presents a season's featured reward. */
export interface FeaturedRewardParams {
  /** Track of the reward: 1 for the advanced one, 2 for the senior one. */
  index: number;
  cfg: PassTheme;
  viewname: typeof ROLE_WINDOW;
  itemId: number;
  bg: string;
  spine: string;
}

const ROLE_WINDOW = "battlepass_role_pop_window";
const BUY_WINDOW = "battlepass_buy_pop_window";
/**
 * `GlobalConfigData` row with the days of a season on which a pass is offered when the player opens the
 * season pass.
 */
const OFFER_DAYS_ROW = 8000000;

/** Decides when to present a new season and when to offer its passes. */
export abstract class BattlePassOffers extends BattlePassTrack {
  getThemePopWindData(index: number): FeaturedRewardParams | null {
    const currentTheme = this.getBpCurCfg();
    if (!currentTheme || currentTheme.isShow <= 0) return null;
    const row = this.getBpRewardCfgList().find(({ Level }) => Level === currentTheme.isShow);
    if (!row) {
      Log.e(TAG, "no reward at the featured level", currentTheme.ID, currentTheme.isShow);
      return null;
    }
    const itemId = Number(parseReward(index === 1 ? row.advancedReward : row.SeniorReward).item) || 0;
    const [bg, spine] =
      currentTheme.popwindow === ROLE_WINDOW
        ? currentTheme.popExtra.split(",")
        : [`bppopbg${currentTheme.ID}`, `pop_anim_${currentTheme.ID}`];
    return { index, cfg: currentTheme, viewname: ROLE_WINDOW, itemId, bg, spine };
  }

  /**
   * Presents the season's featured reward when the player opens the season pass for the first time in a
   * season. Later, this may offer a pass instead.
   */
  isNeedPopTitleWindow() {
    const theme = this.getBpCurCfg();
    if (!theme) return;
    const key = this.getStorageKey("isOpenTitleBp", theme);
    if (core.Storage.getItem(key)) return this.isNeedPopBuyWindow();
    core.Storage.setItem(key, 1);
    const featured = this.getThemePopWindData(1);
    if (featured) openWindow(featured.viewname, featured);
  }

  isNeedPopBuyWindow() {
    const theme = this.getBpCurCfg();
    const [pass] = this.getPassesForSale();
    const today = this.getOfferDay();
    if (!theme || !pass || !today) return;
    const key = this.getStorageKey("isOpenBuyBp", theme);
    const offeredDays = core.Storage.getItem(key, "").split(",").filter(Boolean);
    if (offeredDays.includes(today)) return;
    core.Storage.setItem(key, [...offeredDays, today].join(","));
    openWindow(BUY_WINDOW, pass);
  }

  /** Returns the current day of the season, such as "1", or undefined if it isn't in `OFFER_DAYS_ROW`. */
  private getOfferDay() {
    const days = ConfigLoad.GlobalConfigData.getString(OFFER_DAYS_ROW).split(",");
    const { startTs } = this.getActTimeData();
    const today = `${Math.floor((ServerTime.getServerTime() - startTs) / TIME_ONE_DAY_SEC) + 1}`;
    return days.includes(today) ? today : undefined;
  }

  /** Opens a window for each pass that is still for sale, the senior one on top. */
  offerPasses() {
    for (const pass of this.getPassesForSale()) openWindow(BUY_WINDOW, pass);
  }

  collectWindow() {
    const isDue = () => this.canShowEntrance() && this.getPassesForSale().length > 0;
    registerLoginPopup("battlepass", isDue, () => this.offerPasses());
  }

  private getStorageKey(name: string, { ID }: PassTheme) {
    return `${GameDataPlayer.getGamePlayer().PlayerUid}${name}${ID}`;
  }
}
