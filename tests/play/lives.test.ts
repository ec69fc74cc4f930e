import { afterEach, beforeEach, expect, it } from "vitest";
import { fakeClock } from "#engine/clock";
import { MineTool } from "#scripts/game_data/rules/mine_rules";
import { stackOf } from "#server/game/bag";
import { seedChance } from "#server/game/chance";
import { Client } from "../../tools/lives/client";
import { Fighter, levelsWon } from "../../tools/lives/fights";
import { Habits } from "../../tools/lives/habits";
import { mine } from "../../tools/lives/home";
import { Resident } from "../../tools/lives/resident";
import { newcomer } from "../server/game/newcomer";

const LATE_STAGE = 220901011;

let time = fakeClock();
beforeEach(() => {
  time.restore();
  time = fakeClock();
  seedChance(7);
});
afterEach(() => {
  time.restore();
  seedChance();
});

it("a simulated player tells of his fights as his client would, and the services lead him on", () => {
  const me = new Resident(newcomer());
  const fighter = new Fighter(me, time.advance);
  new Habits(me, fighter).visit(300, 3);
  expect(levelsWon(me.record.MaxProgress)).toBeGreaterThan(20);
  expect(me.gains[11011002].road).toBeGreaterThan(0);
  expect(Object.keys(fighter.client.longest)).toEqual(
    expect.arrayContaining(["road", "boss rush", "coin cave"]),
  );
});

it("who goes straight down the mine, and leaves no tool behind, gets a row deeper with each pickaxe", () => {
  const me = new Resident(newcomer());
  const { record } = me;
  record.MaxProgress = LATE_STAGE;
  me.does("MineOpen");
  const [first, then] = [0, 1].map(() => {
    stackOf(record, MineTool.Pickaxe).Count = 1000;
    mine(me);
    return record.MineManager.Deep;
  });
  expect((then - first) / 1000).toBeGreaterThan(0.7);
  expect((then - first) / 1000).toBeLessThan(1.4);
});

it("a life ends with a report that the port would refuse", () => {
  const me = new Resident(newcomer());
  const client = new Client(me, time.advance, 200);
  client.enter("main_fight_multiple_roles", me.player.id);
  expect(() => client.fight()).toThrow(
    /^Day 1, road, stage 220101011: the report has \d{3,} bytes, the port takes 200$/,
  );
});
