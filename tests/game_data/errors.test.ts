import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { errorTexts } from "#scripts/game_data/error_texts";
import { GameDataError } from "#scripts/game_data/gamedata_error";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Code } from "#server/game/request_error";
import { socket } from "../protocol/scripted_socket";

/** Messages shown to the player and errors reported to the screens, in order. */
const events: unknown[] = [];
vi.spyOn(GF, "showTip").mockImplementation((text) => void events.push(text));
Notifier.listen(GameEventType.GAME_DATA_ERROR, (messageId) => void events.push(messageId));
GameDataError.init();

beforeEach(() => {
  events.length = 0;
  SystemInfo.backgroundAutoLogin = 1;
});

it("says why the server has refused, if that helps the player", () => {
  for (const Code of [1102, 1202, 42, 0]) socket.respond("GloopUpgrade", { Code });
  expect(events).toEqual(["i18n_1096", "i18n_1096"]);
});

it("has a text for every refusal, except those that the screens handle or that need no message", () => {
  const { Ok, EventOver, WarSignUpClosed, FightLost, BarbecueNotDone, NoBarbecueFound } = Code;
  const handledByScreens = [EventOver, WarSignUpClosed, FightLost, BarbecueNotDone, NoBarbecueFound];
  const codes = Object.values(Code).filter((code) => typeof code === "number");
  expect(codes.filter((code) => !errorTexts[code])).toEqual([
    Ok,
    ...handledByScreens,
    Code.SpunEnough,
    Code.NotServed,
  ]);
});

it("reports to the screens which request has failed", () => {
  socket.respond("ErrorMsg", { Code: 13, Err_ProtoId: 5001 });
  expect(events).toEqual(["i18n_1080", 5001]);
});

it("adds the player's ID while the game starts", () => {
  SystemInfo.backgroundAutoLogin = 0;
  UserInfo.userId = 4711;
  socket.respond("GloopUpgrade", { Code: 1 });
  expect(events).toEqual([`i18n_1075\n errorcode: ${UserInfo.getEncryptUid()}`]);
});

it("asks the player to wait if rewards come without an ad, and keeps that text until a restart", () => {
  const refuse = (freedReceive?: boolean) => {
    Object.assign(SystemInfo, { freedReceive });
    socket.respond("GloopUpgrade", { Code: Code.Wait });
  };
  refuse(false);
  refuse();
  refuse(false);
  expect(events).toEqual(["i18n_1098", "i18n_375", "i18n_375"]);
});
