import { expect, it } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { ExchangeItems, GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { addToDailyCounter } from "#server/game/daily_counters";
import { Code } from "#server/game/request_error";
import { socket } from "../protocol/scripted_socket";
import { requestedWindows, serverRecord, sync } from "./signed_in";

const { everyFreeGem } = ExchangeItems;
const locks = { isUnlock: () => true };
core.setModule("SystemLock", locks);
GameDataExchange.init();

function setExchangeCount(ID: number, ExchangeCount: number) {
  serverRecord.ExchangeMgr.add(ID, Object.assign(new GameEntity.ExchangeItem(), { ID, ExchangeCount }));
  sync();
}

it("knows which offers are still available", () => {
  const notifications: unknown[] = [];
  Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, (id) => void notifications.push(id));
  Notifier.listen(
    GameEventType.FREE_DIAMOND_REDPOINT,
    () => void notifications.push(GameDataExchange.getRedDotState()),
  );
  expect(GameDataExchange.getExchangeData(23) ?? GameDataExchange.getExchangeConfig(999)).toBeUndefined();

  setExchangeCount(23, 1);
  expect(GameDataExchange.getExchangeData(23)?.ExchangeCount).toBe(1);
  setExchangeCount(everyFreeGem, 1);
  setExchangeCount(everyFreeGem, 0);
  locks.isUnlock = () => false;
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(notifications).toEqual([23, true, everyFreeGem, false, everyFreeGem, true, false]);
});

it("exchanges items and shows the reward, unless the server refuses", async () => {
  const first = GameDataExchange.exchangeIem(everyFreeGem);
  const second = GameDataExchange.exchangeIem(5, 3);
  const takeSentFields = () => socket.takeRequests().map(({ fields }) => fields);
  expect(takeSentFields()).toMatchObject([{ ExchangeId: everyFreeGem, ExchangeCount: 1 }]);
  socket.respond("ExchangeItem", { Code: 0, ExchangeId: everyFreeGem, Items: { 11011001: 200 } });
  expect(takeSentFields()).toMatchObject([{ ExchangeId: 5, ExchangeCount: 3 }]);
  socket.respond("ExchangeItem", { Code: Code.TooFewItems });
  expect(await first).toEqual(expect.objectContaining({ Code: 0 }));
  expect(await second).toBeUndefined();
  expect(requestedWindows).toEqual([["reward_show_window", { rewards: [{ item: 11011001, count: 200 }] }]]);
});

it("reads the daily counters from the server's record", () => {
  expect(GameDataCycle.getDailyCycleByType(1001)).toBeUndefined();
  addToDailyCounter(serverRecord, 1001, 3);
  sync();
  expect(GameDataCycle.getDailyCycleByType(1001)?.CurrValue).toBe(3);
});
