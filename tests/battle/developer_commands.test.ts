import { beforeEach, describe, expect, it, vi } from "vitest";
import { ClientBase, ClientBaseData } from "#scripts/battle/client/client_base";
import { ClientCommand } from "#scripts/battle/client/client_command";
import { GameClient } from "#scripts/battle/client/game_client";
import { MessageResponse } from "#scripts/battle/client/message_response";
import { ClientProtocolsProto } from "#scripts/protocol/client_protocols";
import "#scripts/battle/client/developer_commands";
import { isUnlocked } from "#server/game/unlocks";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const print = vi.spyOn(console, "log").mockImplementation(() => {});
const send = vi.spyOn(GameClient, "sendData").mockImplementation(() => {});

beforeEach(() => {
  ClientCommand.cmd_register();
  print.mockClear();
  send.mockClear();
});

/** Returns the requests that a typed command sends: client, message and values. */
function runCommand(line: string) {
  send.mockClear();
  GameClient.doConsoleCommand(line.split(" "));
  return send.mock.calls.map(([client, id, values]) => [client, ClientProtocolsProto[id]?.className, values]);
}

describe("commands for requests", () => {
  it.each([
    ["getReward", [1, "TasksGetReward", ["10001"]]],
    ["pr3 1 1002 5", [1, "DungeonSweep", [1002, 5, 1]]],
    ["mastery_reset 2 1", [2, "MasteryReset", [1]]],
    ["UPGRADE 2 AttackProp", [2, "PropUpgrade", [1, "AttackProp", 1]]],
    ["gloopup 19010002 7", [1, "GloopUpgrade", [19010002, 7]]],
    ["rank2", [1, "Get_Rank_Mine_Reward", [101, 1000]]],
    ["ads 15", [1, "ADSGetReward", [15, 0]]],
    ["exchange 1  4", [1, "ExchangeItem", [1, 4]]],
    ["set_string_prop 1 Bo", [1, "SetStringProp", [{ nick: "Bo" }]]],
    ["research_node_enhance 5 2", [1, "ResearchNodeEnhance", [5, 2]]],
    ["domain_conquer 2 77", [2, "DomainConquer", [77]]],
    ["debug_prop HpProp 2.5", [1, undefined, ["HpProp", 2, 1, 1]]],
    ["gm item 5", [1, "ClientGM", ["item", "5"]]],
    ["test_section 220101021 0", [1, "SectionSyncProgress", [220101021, 0]]],
    ["testworldboss", [1, "TestWorldBossFight", [13211.7, 19010001]]],
  ])("%s sends its request", (line, request) => {
    expect(runCommand(line)).toEqual([request]);
  });

  it.each(["research_node_enhance 5", "domain_release 1", "login 9"])(
    "send nothing if they are incomplete: %s",
    (line) => {
      expect(runCommand(line)).toEqual([]);
    },
  );

  it("give a test player a name and an avatar", () => {
    const [[, , [profile]]] = runCommand("random_nick") as [[number, string, [Record<string, string>]]];
    expect(profile.nick).toMatch(/^.{1,2}[一二三四五六七八九十]{1,2}[鼠牛虎兔龙蛇马羊猴鸡狗猪]$/);
    expect(profile.image_url).toMatch(/^190100/);
  });
});

it("if several commands send the same message, the last one handles the response", () => {
  const names = [1101, 5721, 5940].map((id) => MessageResponse._command_response[id]);
  expect(names).toEqual(["on_ads", "on_c2", "on_pr1"]);
});

it("the command test_meta replaces the first client with a test client", () => {
  runCommand("test_meta");
  const player = ClientBase._clients[1]._player;
  expect(player).toBe(ClientBaseData.getGamePlayer(1));
  expect(player?.BagManager.get(100)?.Count).toBe(10);
});

it("the server only accepts test messages if it was started for development", () => {
  const player = createNewPlayer();
  const getQuestCount = () => player.record.GameSimpleTaskManager.get(51010001)?.count;
  const cheat = () => {
    sendRequest(player, "SectionSyncProgress", { Progress: 220101031, ProgressFlag: 1 });
    sendRequest(player, "TaskTest", { typeId: "kill_enemy_count", count: 3, argument_1: 1 });
  };
  cheat();
  expect(player.record.CurProgress).toBe(220101011);
  expect(getQuestCount()).toBe(0);
  process.argv.push("--dev");
  cheat();
  process.argv.pop();
  const { CurProgress, CurProgressLoop, MaxProgress } = player.record;
  expect(CurProgress).toBe(220101031);
  expect(CurProgressLoop).toBe(1);
  expect(MaxProgress).toBe(220101031);
  expect(getQuestCount()).toBe(3);
});

it("a jump to the second difficulty also unlocks what depends on quests and the mine", () => {
  const player = createNewPlayer();
  process.argv.push("--dev");
  sendRequest(player, "SectionSyncProgress", { Progress: 220201011 });
  process.argv.pop();
  const keys = ["ShopIcon", "DungeonIcon", "Guild", "LandFarm"];
  expect(keys.filter((key) => !isUnlocked(player.record, key))).toEqual([]);
});

it.each([
  [["item", "11011001", "5"], "Done: gm item 11011001 5"],
  [["item", "11011001"], "Done: gm item 11011001"],
  [["item", "5", "1"], "Not possible: gm item 5 1"],
  [["itm", "11011001", "5"], "Not possible: gm itm 11011001 5"],
])("the server prints what became of the command gm %j", (words, message) => {
  const warn = vi.spyOn(console, "error").mockImplementation(() => {});
  const player = createNewPlayer();
  process.argv.push("--dev");
  sendRequest(player, "ClientGM", {}, words);
  process.argv.pop();
  expect([...print.mock.calls, ...warn.mock.calls].join()).toContain(message);
});
