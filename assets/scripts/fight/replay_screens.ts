import type { ComponentName } from "#engine/component";
import { AppConst } from "#scripts/protocol/app_const";
import { DUELS, type FightKinds } from "./fight_kinds";

interface ReplayScreen {
  name: ComponentName;
  types: FightKinds;
  /** Whether the screen is a page of the hall. Otherwise it is a window. */
  isPage: boolean;
}

/** Screens around fights that the server computed. */
export const replayScreens: readonly ReplayScreen[] = [
  { name: "fight_lamp_view", types: [AppConst.DungeonTypeLamp], isPage: false },
  { name: "fight_pvp_view", types: DUELS, isPage: true },
  { name: "fight_west_journey_view", types: [AppConst.WestJourney], isPage: true },
  { name: "fight_worldboss_view", types: [AppConst.WorldBossType], isPage: true },
  { name: "fight_mount_view", types: [AppConst.MountType], isPage: true },
];
