import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import { GVGState } from "#scripts/entity/server_constants";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GameDataGVG } from "#scripts/guild_war/gamedata_gvg";
import { gvg_city_data } from "#scripts/guild_war/gvg_city_data";
import { GVGUtil } from "#scripts/guild_war/gvg_util";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";

const ARMY_COUNT = 100;
/** ID of the first of the cities between which the armies march. The roads between these are long. */
const FIRST_CITY_ID = 6;
const CITY_COUNT = 20;
const FIRST_ARMY_ID = 900_000_000;
/** Duration of a march in milliseconds: longer than any real one. */
const MARCH_MS = 300_000;

const sleep = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Opens a map full of armies, and moves the view over it forever. */
export async function watchWar() {
  // Turn off greetings and the tutorial, which would cover the map.
  SystemInfo.popWnds = 0;
  GuideManager.skipGudie();
  ClientMessageHandle.sendTcp(ClientProtocols.ClientGM, ["war", "preview"]);
  // Wait until the game has noticed that the clock has changed.
  while (!GameDataGVG.isWarEvening()) await sleep(TIME_ONE_SEC);
  await new Promise<void>((resolve) => void GameDataGVG.fetchEnterData(resolve));
  openWindow("gvg_window");
  while (!GVGUtil.map) await sleep(TIME_ONE_SEC);
  sendArmies(GameDataGVG.getGvgMainData() as GVGMain);
  setInterval(moveView, TIME_ONE_SEC);
}

function sendArmies({ GVGPlayer }: GVGMain) {
  const getCityId = (step: number) => FIRST_CITY_ID + (step % CITY_COUNT);
  const guilds = [...new Set(GVGPlayer.values().map(({ GuildId }) => GuildId))];
  const ids = Array.from({ length: ARMY_COUNT }, (_, i) => `${FIRST_ARMY_ID + i}`);
  for (const [i, id] of ids.entries()) {
    const army = Object.assign(new GameEntity.GameGVGPlayer(), {
      PlayerId: Number(id),
      Name: `Army ${i}`,
      GuildId: guilds[i % guilds.length],
      State: GVGState.March,
      StateEndTime: ServerTime.getServerTimeMS() + MARCH_MS,
      FromCityId: getCityId(i),
      StayCityId: getCityId(i + CITY_COUNT / 2),
    });
    GVGPlayer.add(id, army);
  }
  GameDataGVG.initLocalData();
  Notifier.trigger(GameEventType.GVG_PLAYER_DATA_UPDATE, ids);
}

let step = 0;

function moveView() {
  step++;
  if (step % 5 === 0) return GVGUtil.map?.setCamScale(step % 2 ? 2 : 1);
  const tile = gvg_city_data.getCity(1 + ((step * 7) % (CITY_COUNT + FIRST_CITY_ID)))?.getCityTileData();
  if (tile) GVGUtil.map?.lookAt(tile);
}
