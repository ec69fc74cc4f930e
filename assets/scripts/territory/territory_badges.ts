import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { BBQ_state, DomainDataUpdateType } from "#scripts/game_data/rules/territory_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { sendRequest } from "#scripts/protocol/send_request";
import { type OwnLand, TerritoryLands } from "./territory_lands";

/** Changes that need the player's attention in their own camp. */
const CHANGES_WITH_BADGE: readonly number[] = [
  DomainDataUpdateType.Report,
  DomainDataUpdateType.Tribute,
  DomainDataUpdateType.BBQ,
  DomainDataUpdateType.FarmEventRefresh,
  DomainDataUpdateType.FarmCropHarvest,
];
/** Barbecue sizes in the order of the screen. */
const BARBECUE_SIZES = [3, 2, 1];

/**
 * The camp's badges. The server reports changes that need a badge. After the player has dealt with one of
 * them, the client requests whether a badge is still needed.
 */
export class TerritoryBadges extends TerritoryLands {
  /** Whether there are unread reports about what others did to the player. */
  reportRed = false;
  private hasServerBadge = false;
  private hasTributeBadge = false;
  private hasBbqBadge = false;
  private isCheckScheduled = false;

  isServerRed() {
    return SystemLock.isUnlock(SystemTargetType.TERRITORY_ICON) && this.hasServerBadge;
  }

  isReportRed() {
    return (this.isBBQUnlock() || this.isLiegeUnlock() || this.isFarmCropUnlock()) && this.reportRed;
  }

  isTributeRed() {
    return this.isLiegeUnlock() && this.hasTributeBadge;
  }

  isBBQRed() {
    return this.isBBQUnlock() && this.hasBbqBadge;
  }

  /** Whether a barbecue is done, or the player can search for another one. */
  isSelfBBQStateRed() {
    const ownBarbecues = this.selfBBQInfo;
    if (!ownBarbecues || !this.bOpenFunc()) return false;
    return BARBECUE_SIZES.some((type) => {
      const bbq = ownBarbecues.get(type);
      return bbq ? bbq.State === BBQ_state.unclaimed : Boolean(SystemInfo.territoryBBQCell);
    });
  }

  /** Requests the state of the badges after a short delay, only once for all calls until then. */
  redCheck() {
    const { LandFarm, LandMeat } = SystemTargetType;
    if (this.isCheckScheduled || ![LandFarm, LandMeat].some((key) => SystemLock.isUnlock(key))) return;
    this.isCheckScheduled = true;
    scheduler.once(this, this.requestBadges, SystemInfo.territoryServerRedInterval / 1000);
  }

  protected onOwnLand(response: OwnLand) {
    if (response.Code) return;
    const hadBbqBadge = this.hasBbqBadge;
    this.readOwnLand(response);
    if (response.Self) this.setTributeBadge(Number(this.self?.Tribute ?? 0) > 0);
    if (!response.BBQ) return;
    this.hasBbqBadge = this.isSelfBBQStateRed();
    Notifier.trigger(GameEventType.TERRITORY_BBQ_RED_UPDATE);
    if (hadBbqBadge && !this.hasBbqBadge) this.redCheck();
  }

  protected onPush({ Data }: { Data?: readonly number[] }) {
    if (!Data) return;
    const kinds = [...Data];
    Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE, kinds);
    this.setServerBadge(kinds.some((kind) => CHANGES_WITH_BADGE.includes(kind)));
    // Check the state, because another crop may still need the player's attention even if this change
    // doesn't.
    if (!this.hasServerBadge) this.redCheck();
    if (kinds.includes(DomainDataUpdateType.Report)) this.setReportBadge(true);
    if (kinds.includes(DomainDataUpdateType.Tribute)) this.setTributeBadge(true);
    if (!kinds.includes(DomainDataUpdateType.BBQ)) return;
    this.hasBbqBadge = true;
    Notifier.trigger(GameEventType.TERRITORY_BBQ_RED_UPDATE);
  }

  protected onTributeCollected({ Code }: { Code?: number }) {
    if (Code) return;
    this.setTributeBadge(false);
    this.redCheck();
  }

  protected onReportsRead() {
    if (!this.isReportRed()) this.redCheck();
  }

  private async requestBadges() {
    this.isCheckScheduled = false;
    const { Code, Data } = await sendRequest("DomainCheckUpdate");
    if (Code) return;
    this.reportRed = Data === DomainDataUpdateType.Report;
    this.hasServerBadge = Boolean(Data);
    Notifier.trigger(GameEventType.TERRITORY_RED_UPDATE);
    Notifier.trigger(GameEventType.TERRITORY_SERVER_RED_UPDATE);
    Notifier.trigger(GameEventType.TERRITORY_REPORT_RED_UPDATE);
  }

  private setServerBadge(isShown: boolean) {
    this.hasServerBadge = isShown;
    Notifier.trigger(GameEventType.TERRITORY_SERVER_RED_UPDATE);
  }

  private setReportBadge(isShown: boolean) {
    this.reportRed = isShown;
    Notifier.trigger(GameEventType.TERRITORY_REPORT_RED_UPDATE);
  }

  private setTributeBadge(isShown: boolean) {
    this.hasTributeBadge = isShown;
    Notifier.trigger(GameEventType.TERRITORY_TRIBUTE_RED_UPDATE);
  }
}
