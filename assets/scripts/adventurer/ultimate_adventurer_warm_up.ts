import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { showItems } from "#scripts/commons/goods/show_items";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { openExchangeShop, openHelp } from "./season_windows";
import { UltimateAdventurerData as data } from "./ultimate_adventurer_data";
import { showAvatar } from "./ultimate_adventurer_rank_item";

const NO_CHAMPION_TEXT = "i18n_13948";
/** Delay between closing this window and opening the season's, in seconds. */
const SEASON_DELAY_SECONDS = 1;

/**
 * Replaces the season's page before the season, in the break after it, and on new servers. Shows the last
 * winner, the next rewards, and a countdown.
 */
@component("ultimate_adventurer_warm_up")
export class UltimateAdventurerWarmUp extends Page {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_warm_up";

  @ncg("champion.head") head: Node;
  @ncg("champion.name:lab") championNameLabel: Label;
  @ncg("preview.items") items: Node;
  @ncg({ list: "countdown.[days,hours,minutes,seconds].value:lab" }) digits: Label[];
  @ncg({ path: "doors.ranking:but", type: "Node" }) rankingButton: Node;
  @ncg({ path: "doors.reward:but", type: "Node" }) rewardButton: Node;
  @ncg({ path: "exchange:but", type: "Node" }) exchangeButton: Node;

  override onShow() {
    const preview = data.getAdventurerActCfg()?.RewardPre.split(";") ?? [];
    showItems(
      this.items,
      preview.map((item) => ({ item })),
      { showCount: false },
    );
    this.showChampion();
    this.rankingButton.active = !SystemInfo.hideUltimateRank;
    if (SystemInfo.hideUltimateRank) this.rewardButton.x = 0;
    this.exchangeButton.active = data.isInOffSeason();
    this.setTimer(1, this.showTime);
  }

  override onClose() {
    RewardItemFactory.putFromParent(this.items);
  }

  @ccg("doors.ranking:but")
  onClickRanking() {
    openWindow("ultimate_adventurer_rank_window", { idx: 0 });
  }

  @ccg("doors.reward:but")
  onClickReward() {
    openWindow("ultimate_adventurer_rank_window", { idx: 1 });
  }

  @ccg("exchange:but")
  onClickExchange() {
    openExchangeShop();
  }

  @ccg("top.help:but")
  onClickHelp() {
    openHelp();
  }

  private showChampion() {
    const champion = data.isInOffSeason() ? data.getRankList()[0] : undefined;
    this.head.active = champion !== undefined;
    if (champion) showAvatar(this.head, this.championNameLabel, champion, 1);
    else this.championNameLabel.text = NO_CHAMPION_TEXT;
  }

  private showTime() {
    if (!data.isWarmUp()) {
      this.close();
      scheduler.once(data, enterSeason, SEASON_DELAY_SECONDS);
      return;
    }
    const timeLeft = Math.max(0, Math.floor(getSecondsLeft()));
    const values = [
      timeLeft / TIME_ONE_DAY_SEC,
      (timeLeft % TIME_ONE_DAY_SEC) / TIME_ONE_HOUR_SEC,
      (timeLeft % TIME_ONE_HOUR_SEC) / 60,
      timeLeft % 60,
    ];
    for (const [index, value] of values.entries()) this.digits[index].text = `${Math.floor(value)}`;
  }
}

/**
 * Opens the season's window. After the break, the next season may have to be requested from the server first.
 */
function enterSeason() {
  if (data.getAdventurerStage() < 0) void data.showWindow();
  else openWindow("ultimate_adventurer_window");
}

/** Seconds until the season begins, the break ends, or the server is old enough. */
function getSecondsLeft() {
  const now = ServerTime.getServerTime();
  if (data.getBeginTime() > now) return data.getBeginTime() - now;
  if (data.isInOffSeason()) return data.getStageEndTime(data.getOffSeasonStage()) - now;
  const serverOpenedAt = data.getServerOpenTime() / TIME_ONE_SEC;
  return serverOpenedAt + data.getServerLimitTime() * TIME_ONE_HOUR_SEC - now;
}
