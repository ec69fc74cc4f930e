import { expect, it, onTestFinished, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { fairScheduler, LongestTurn } from "#server/fair_scheduler";

it("lets clients that need little time go first, also if the others have paused for a moment", async () => {
  const time = installFakeClock();
  onTestFinished(time.restore);
  const served: string[] = [];
  const createClient = (name: string, milliseconds: number) => ({
    longestTurn: new LongestTurn(),
    isWaiting: false,
    runStep() {
      time.advance(milliseconds);
      this.isWaiting = false;
      served.push(name);
    },
  });
  const heavyUsers = ["first", "second", "third"].map((name) => createClient(name, 10));
  const clients = [...heavyUsers, createClient("light", 0.1)];
  /** Returns the position at which the light client is served if its request arrives last. */
  const findTurnOfLight = async () => {
    served.length = 0;
    for (const client of clients) fairScheduler.add(Object.assign(client, { isWaiting: true }));
    await vi.waitFor(() => expect(served).toHaveLength(clients.length));
    return served.indexOf("light");
  };
  await findTurnOfLight();
  time.advance(1000);
  expect(await findTurnOfLight()).toBeLessThan(2);
  time.advance(60_000);
  expect(await findTurnOfLight(), "heavy use is forgotten after a while").toBe(3);
});
