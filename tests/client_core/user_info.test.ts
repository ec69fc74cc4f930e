/*
 * Checks the account data of a user, from login to logout, and the two forms of ID that can be
 * shown in place of the real one. Each test gets a new user object, since a user keeps its
 * scrambled ID once it is made. Storage, channel and the error log are shared, so they are reset
 * before each test.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { StorageInterface } from "#scripts/client_core/phone/frame_storage";
import { regUserProps, UserInfo, UserInfoClass } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

// The instance isn't kept, because the tests reach the storage through `core.Storage`, which
// `beforeEach` already uses.
new StorageInterface();
const error = vi.spyOn(Log, "e").mockReturnValue();
let user: UserInfoClass;

beforeEach(() => {
  user = new UserInfoClass();
  SystemInfo.channel = "hwGoogle";
  core.Storage.removeItem("KEY_USER_ID");
  // Clears only the recorded calls; the replaced function stays in place for all tests.
  error.mockClear();
});

describe("a login", () => {
  it("fills the account, and logs no tokens", () => {
    const logLines: string[] = [];
    Log.setCustomFunc((args) => logLines.push(Log.dump(...args)));
    const secrets = { token: "s3cret 1", jwttoken: "s3cret 2", authorCode: "s3cret 3" };
    // The ID can come under two spellings. The 0 in `userId` doesn't count as one, so the 7 in
    // `userID` is used.
    user.parseLoginData({ userId: 0, userID: 7, ...secrets, purl: "http://head", loginChannelTypeS: "fb" });
    Log.setCustomFunc(undefined);
    expect(user).toMatchObject({ userId: 7, ...secrets, snsAvatarUrl: "http://head", roleUserType: "" });
    expect(core.Storage.getItem("KEY_USER_ID")).toBe("7");
    // Finding the ID proves that the login was logged at all; without that, the next check would
    // also pass on an empty log.
    expect(logLines.join()).toContain("7");
    expect(logLines.join()).not.toContain("s3cret");
  });

  it("without a user ID changes nothing", () => {
    user.parseLoginData({ token: "other" });
    expect(user.userId).toBe(0);
    expect(user.token).toBe("");
    expect(error).toHaveBeenCalledWith("UserInfo", "parseLoginData result error!");
  });

  it("ends with a logout, which keeps the player's ID", () => {
    // The user only reacts to a logout after this call. `ignoreScope` then removes its listeners,
    // which would otherwise outlive the test.
    user.onModuleInitEnd();
    Object.assign(user, { roleId: 5, playerId: 5, snsUserName: "Ann" });
    Notifier.trigger(FrameEvent.ON_ACCOUNT_LOGOUT);
    Notifier.ignoreScope(user);
    expect(user.roleId).toBe(null);
    expect(user.playerId).toBe(5);
    expect(user.snsUserName).toBe(null);
  });
});

describe("the scrambled user ID", () => {
  it.each([
    [7, "70"],
    [0, "00"],
    [12345, "54321"],
  ])("of %d has two random digits before the last two", (id, digits) => {
    // The second random digit comes first.
    vi.spyOn(Math, "random").mockReturnValueOnce(0.8).mockReturnValueOnce(0.9);
    // The ID is padded to two digits and reversed, and the random digits go before the last two:
    // 12345 becomes 54321 and then 5439821.
    expect(user.getEncryptUid(id)).toBe(`${digits.slice(0, -2)}98${digits.slice(-2)}`);
  });

  it("stays the same for the session, unless nobody was logged in", () => {
    // An ID of 0 isn't remembered, so the next one still counts as the first.
    user.getEncryptUid(0);
    const first = user.getEncryptUid(123);
    expect(first).toMatch(/^3\d\d21$/);
    expect(user.getEncryptUid(456)).toBe(first);
  });
});

describe("the public ID", () => {
  const getPublicId = (id: number) => {
    user.playerId = id;
    return user.OxPlayerUid;
  };

  it("is the player's own ID except on two channels, where it can be converted back", () => {
    // A player ID of 0 combined with the key by XOR gives the key itself, so the test needn't know
    // it.
    const key = Number(getPublicId(0));
    expect(getPublicId(5)).toBe(5 ^ key);
    // XOR works on signed 32-bit numbers, so an ID from 2 ** 31 upwards gives a negative result.
    expect(getPublicId(2 ** 31 + 5)).toBe(-(2 ** 31) + (5 ^ key));
    SystemInfo.channel = "other";
    expect(getPublicId(5)).toBe(5);
  });

  it("is the server's, once the server sends a number", () => {
    // Only the 88 is accepted: a 0, a text such as "99" or undefined leaves the earlier number in
    // place.
    for (const value of [88, 0, "", "99", undefined]) user.OxPlayerUid = value;
    expect(user.OxPlayerUid).toBe(88);
  });

  it("shows the account until there is a player", () => {
    expect(user.getPublicIdInfo()).toBe("");
    core.Storage.setItem("KEY_USER_ID", 123);
    // Without a player, the stored account ID is shown scrambled after a "u". With one, it is the
    // public ID after an "r".
    expect(user.getPublicIdInfo()).toMatch(/^u3\d\d21$/);
    Object.assign(user, { playerId: 5, OxPlayerUid: 88 });
    expect(user.getPublicIdInfo()).toBe("r88");
  });
});

it("reads the parameters that the game was opened with", () => {
  user.parseQuery({ scene: 1001, query: { from: "friend", inviteCode: 9 } });
  expect(user).toMatchObject({
    querySceneId: 1001,
    querySceneParam: "friend",
    queryInviteId: 9,
    queryActivity: "",
  });
});

it("registers the game's properties by name, and reports duplicates", () => {
  class Props {
    testFrame = 0;
  }
  regUserProps()(Props);
  // The property's value is its own name, not the 0 from the class. `UserInfo` is shared, so the
  // name stays registered, and the second call finds it as a duplicate.
  expect(UserInfo).toMatchObject({ testFrame: "testFrame" });
  expect(error).not.toHaveBeenCalled();
  regUserProps()(Props);
  expect(error).toHaveBeenCalledWith("UserInfo", "重复注册属性:", "testFrame");
});
