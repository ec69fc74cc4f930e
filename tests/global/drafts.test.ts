import { afterAll, expect, it, vi } from "vitest";
import { EditBox } from "#engine/widgets/edit_box";

const stored = new Map<string, string>();
vi.stubGlobal("sessionStorage", {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
  removeItem: (key: string) => stored.delete(key),
});
afterAll(() => void vi.unstubAllGlobals());

/** Simulates a page that has just loaded. */
async function openPage(userId = 7) {
  vi.resetModules();
  const { UserInfo } = await import("#scripts/client_core/phone/user_info");
  const { saveDrafts, resumeDraft } = await import("#scripts/global/windows/drafts");
  UserInfo.userId = userId;
  const open = (fieldName: string, initialText = "") => {
    const box = Object.assign(new EditBox(), { text: initialText });
    Object.defineProperty(box, "enabledInHierarchy", { value: true, writable: true });
    resumeDraft(box, fieldName, initialText);
    return box;
  };
  return { keepDrafts: saveDrafts, open };
}

it("restores typed text once after the page reloads, in the same field for the same player", async () => {
  const first = await openPage();
  first.open("chat").text = "half a sen";
  first.open("notice", "Be nice").text = "";
  first.open("name", "Owls");
  Object.assign(first.open("feedback"), { text: "closed", enabledInHierarchy: false });
  first.keepDrafts();

  const second = await openPage();
  expect(second.open("chat").text).toBe("half a sen");
  expect(second.open("chat").text).toBe("");
  expect(second.open("name", "Cats").text).toBe("Cats");
  expect(second.open("feedback").text).toBe("");
  // A new version reloads the page again before the player has returned to the notice.
  second.keepDrafts();
  const others = await openPage(8);
  expect(others.open("notice", "Be nice").text).toBe("Be nice");
  others.keepDrafts();
  expect((await openPage()).open("notice", "Be nice").text).toBe("");
  expect((await openPage()).open("notice", "Be nice").text, "no draft after a reload by the player").toBe(
    "Be nice",
  );
});

it("starts without drafts if another page of the same host has used their place in the tab's storage", async () => {
  stored.set("drafts", "hello");
  expect((await openPage()).open("chat").text).toBe("");
});
