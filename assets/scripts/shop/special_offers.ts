import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequest } from "#scripts/protocol/send_request";

export type SpecialRow = TableRow<"SpecialStoreConfigData">;

/** Draws that the shop links to, by their IDs in `SpecialStoreConfigData`. */
export enum SpecialKind {
  artifactForge = 1,
  drawRole = 2,
  drawRoleForever = 3,
  drawWing = 4,
}

const UNAVAILABLE_TEXT = "i18n_912";
/** Seconds to wait for the record of a pool, which arrives after the response. */
const RECORD_DELAY_SECONDS = 0.1;

/** A kind of draw that the shop links to, such as for gloops or rings. */
interface SpecialOffer {
  isUnlocked(): boolean;
  isRed(): boolean;
  /** `wait` calls back after some seconds, unless the page was closed. */
  enter(row: SpecialRow, wait: (callback: () => void, seconds: number) => void): void;
}

/** Whether the pool for new players is open. While it is, it replaces the regular pool. */
export const isInNewHandTime = () => getFeature("gamedata_role_draw").isInNewHandTime();

const getHeroDrawUnlockKey = () =>
  isInNewHandTime() ? SystemTargetType.NEW_HAND_HERO_DRAW : SystemTargetType.HERO_DRAW;
const areWingsEnabled = () => GF.bFuncOpen(GlobalCfgId.WINGS);

/** Returns whether the feature is unlocked. If not, tells the player why. */
function checkUnlocked(key: string) {
  if (SystemLock.isUnlock(key)) return true;
  GF.showTip(SystemLock.getDesc(key));
  return false;
}

export const specialOffers: Record<number, SpecialOffer | undefined> = {
  [SpecialKind.artifactForge]: {
    isUnlocked: () =>
      SystemLock.isUnlock(SystemTargetType.ARTIFACT) &&
      Boolean(getFeature("gamedata_artifact_forge").getArtifactOpen()),
    isRed: () => Boolean(getFeature("gamedata_artifact_forge").isRed()),
    enter: () => getFeature("gamedata_artifact_forge").tryOpenArtifactForgeWindow(),
  },
  [SpecialKind.drawRole]: {
    isUnlocked: () =>
      SystemLock.isUnlock(getHeroDrawUnlockKey()) &&
      Boolean(getFeature("gamedata_role_draw").getRoleDrawOpen()),
    isRed: () => false,
    async enter(row, wait) {
      if (!getFeature("gamedata_role_draw").getRoleDrawOpen()) return GF.showTip(UNAVAILABLE_TEXT);
      if (!checkUnlocked(getHeroDrawUnlockKey())) return;
      const { Code } = await sendRequest("GloopDrawMainInfo");
      if (!Code) wait(() => openPool(getPoolId(row)), RECORD_DELAY_SECONDS);
    },
  },
  [SpecialKind.drawRoleForever]: {
    isUnlocked: () => getFeature("DrawRoleMainWindow").isUnLock(),
    isRed: () => Boolean(getFeature("DrawRoleMainWindow").isRed()),
    enter() {
      if (!getFeature("DrawRoleMainWindow").isgOpen()) GF.showTip(UNAVAILABLE_TEXT);
      else if (!getFeature("DrawRoleMainWindow").isUnLock())
        GF.showTip(getFeature("DrawRoleMainWindow").getUnLockDes());
      else getFeature("DrawRoleMainWindow").tryOpenWindow();
    },
  },
  [SpecialKind.drawWing]: {
    isUnlocked: () => SystemLock.isUnlock(SystemTargetType.Wing) && areWingsEnabled(),
    isRed: () => Boolean(getFeature("gamedata_draw_wing").isRed()),
    enter({ ID }) {
      if (!areWingsEnabled()) GF.showTip(UNAVAILABLE_TEXT);
      else if (checkUnlocked(SystemTargetType.Wing)) openWindow("wing_draw_window", ID);
    },
  },
};

const getPoolId = ({ activityid }: SpecialRow) =>
  isInNewHandTime() ? getFeature("gamedata_role_draw").newHandId : Number(activityid);

function openPool(poolId: number) {
  if (getFeature("gamedata_role_draw").getGameGloopDrawInfo(poolId))
    openWindow("shop_draw_role_window", poolId);
  else Log.e("[ShopSpecialItem]", "the player has no draw pool", poolId);
}

/** Returns the start and end of a limited draw, as dates in server time. */
export function getTimeRange(row: SpecialRow): string[] {
  if (row.ID !== SpecialKind.drawRole) return row.condition;
  return getFeature("gamedata_role_draw").getPoolTime(Number(row.activityid));
}

/** Returns the draws whose features exist in this game, in the order in which the shop lists them. */
export function getSpecialRows(): SpecialRow[] {
  const rows = Object.values(ConfigLoad.SpecialStoreConfigData.getAll());
  return rows.filter(({ ID }) => specialOffers[ID]).sort((a, b) => a.priority - b.priority);
}
