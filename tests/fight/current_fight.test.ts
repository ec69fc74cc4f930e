import { afterAll, expect, it, vi } from "vitest";
import { currentFight, waitForFightEnd } from "#scripts/fight/current_fight";
import { AppConst } from "#scripts/protocol/app_const";

vi.useFakeTimers();
afterAll(() => void vi.useRealTimers());

const { MainFieldType, DungeonTypeCoin } = AppConst;

it.each([
  ["comes immediately on the main line", MainFieldType, 0, 0, 1],
  ["comes once the main line is back, after time for the result", DungeonTypeCoin, 60, 62, 70],
  ["isn't awaited forever", DungeonTypeCoin, Number.POSITIVE_INFINITY, 180, 190],
])("a fight's end %s", async (_what, type, seconds, notBefore, until) => {
  currentFight.type = type;
  const fought = vi.fn();
  void waitForFightEnd().then(fought);
  for (let second = 1; second <= until; second++) {
    if (second > seconds) currentFight.type = MainFieldType;
    await vi.advanceTimersByTimeAsync(1000);
    if (second < notBefore) expect(fought).not.toHaveBeenCalled();
  }
  expect(fought).toHaveBeenCalledOnce();
});
