import { expect, it } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { SystemInfo } from "#scripts/client_core/system_info";
import { GameEventType } from "#scripts/global/game_event";
import type { FightResultFail } from "#scripts/hall/fight_result_fail";
import { heard, openHall } from "./open_hall";

it("advises after a lost fight what the player can do already, and leads there", async () => {
  const hall = await openHall();
  const advice = async () => {
    const window = await hall.openWindow<FightResultFail>("fight_result_fail");
    const items = window.items.filter(({ active }) => active);
    return { items, texts: items.map((item) => item.find("text:lab")?.getComponent<Label>("Label")?.text) };
  };
  const tapGo = async (item: Node) => {
    hall.tap(item.find("go:but") as Node);
    await hall.play(0.5);
  };
  const jumps = heard(GameEventType.HALL_SELECT_VIEW);

  const early = await advice();
  expect(early.texts).toEqual(["Level up your heroes", "Raise ATK and HP"]);
  await tapGo(early.items[1]);
  expect(jumps).toEqual([]);

  SystemInfo.unLockAll = true;
  const late = await advice();
  expect(late.items).toHaveLength(4);
  await tapGo(late.items[1]);
  expect(jumps).toMatchObject([[0, { jumpData: { pages: 1 } }]]);
});
