import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { breathe } from "#scripts/commons/rewards/breathe";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { SystemLock } from "#scripts/game_data/systemLock";
import { RedDotKey } from "#scripts/global/badges/red_dot_key";
import { RedDotSystem } from "#scripts/global/badges/red_dot_system";
import { SystemTargetType } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { DailyTaskEntrance } from "./daily_task_entrance";
import "./week_pass_settings";

/*
 * The pass has no way of its own from the hall: the one to the daily tasks leads to it, and to the collection book.
 * With `smod_week_battle_pass` off it is what it was.
 */

const { DAILY_TASK_ICON, GUIDE_BOOK, WEEK_BATTLE_PASS } = SystemTargetType;
const entrance = DailyTaskEntrance.prototype;
const { onLoad, init, updateRedpoint } = entrance;

const isOn = () => Boolean(SystemInfo.smod_week_battle_pass);

function showIfOpen(this: DailyTaskEntrance) {
  const isOpen = [DAILY_TASK_ICON, GUIDE_BOOK, WEEK_BATTLE_PASS].some((lock) => SystemLock.isUnlock(lock));
  this.node.active = isOpen;
  if (isOpen) this.updateRedpoint();
}

function isLit(lock: string, key: string) {
  return SystemLock.isUnlock(lock) && Boolean(RedDotSystem.getInstance().getRedDot(key));
}

entrance.onLoad = function () {
  onLoad.call(this);
  if (!isOn()) return;
  // The window binds the pass's own key once it opens. The one above it stays here, and tells of the same changes.
  const keys = [RedDotKey.WeekBattlePass, RedDotKey.DailyHandbook];
  RedDotSystem.getInstance().bindRedsCallBack(keys, () => this.isAlive && this.updateRedpoint(), this);
};

entrance.init = function () {
  if (!isOn()) return init.call(this);
  for (const event of [GameEventType.SYSTEM_UNLOCK, GameEventType.DAILY_TASK_REDPOINT])
    Notifier.listen(event, showIfOpen, this);
  showIfOpen.call(this);
};

entrance.updateRedpoint = function () {
  if (!isOn()) return updateRedpoint.call(this);
  const { dailyTaskRedpoint, dailyTaskAdpoint } = GameDataTask;
  const isWaiting =
    dailyTaskRedpoint ||
    isLit(GUIDE_BOOK, RedDotKey.DailyHandbook) ||
    isLit(WEEK_BATTLE_PASS, RedDotKey.WeekBattlePass);
  const isVideo = !isWaiting && dailyTaskAdpoint;
  const isFree = isVideo && GameDataTask.isFreeAd();
  breathe(this.redpoint, isWaiting || isFree);
  breathe(this.adpoint, isVideo && !isFree);
};
