import { beforeEach, expect, it, vi } from "vitest";
import { host } from "#engine/host";
import { MinigameSDK } from "#scripts/client_core/phone/minigame_sdk";
import { AdRequestType, CrashType, GATrackType } from "#scripts/client_core/phone/sdk_define";
import { Log } from "#scripts/client_core/reports/log";

const { API } = MinigameSDK;
const call = vi.spyOn(host, "call");
const onResponse = vi.fn();

beforeEach(() => {
  call.mockReset();
  onResponse.mockClear();
});

it.each([
  ["customer service", () => API.ShowAIHelp(""), ["ShowAIHelp", ""]],
  ["a record", () => API.SetAIHelpUserInfo({ userId: "7" }), ["SetAIHelpUserInfo", '{"userId":"7"}']],
  ["the player's consent", () => API.AgreePrivacy(), ["AgreePrivacy", " "]],
  ["a logout", () => API.LoginOut(true), ["LoginOut", '{"cleanSdk":true,"sdkName":""}']],
  ["an event", () => API.GATrack({ eventType: GATrackType.PAY }), ["GATrack", '{"eventType":"PAY"}']],
  ["nothing if the game ID is empty", () => API.SetGameId(""), undefined],
  ["nothing if the callback is missing", () => API.LoginByToken("t"), undefined],
])("notifies the app of %s", (_case, use, expectedCalls) => {
  use();
  expect(call.mock.calls).toEqual(expectedCalls ? [["com.SDKAdapter.Interface", ...expectedCalls]] : []);
});

it("passes each response to its caller once", () => {
  vi.spyOn(Log, "e").mockReturnValue();
  const getCallbackId = (callIndex: number) => String(call.mock.calls[callIndex][3]);
  API.GetClientId(onResponse);
  API.GetClientIdString(onResponse);
  API.loadAd(AdRequestType.Rewarded, "unit", onResponse);
  API.testCrash(CrashType.ANR);
  expect(call.mock.calls[2].slice(1, 3)).toEqual(["LoadAd", '{"type":1,"unit_id":"unit"}']);
  expect(call.mock.calls[3].slice(1, 3)).toEqual(["TestCrash", "2"]);
  onNativeAnswer(getCallbackId(2), false, "no fill");
  onNativeAnswer(getCallbackId(0), true, "24403");
  onNativeAnswer(getCallbackId(1), true, "24403");
  onNativeAnswer(getCallbackId(1), true, "24403");
  expect(onResponse.mock.calls).toEqual([[-1, "no fill"], [24403], ["24403"]]);
});
