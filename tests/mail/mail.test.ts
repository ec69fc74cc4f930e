import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameMail } from "#scripts/entity/mail_records";
import { ButtonEventInterface as ads } from "#scripts/game_data/button_event_behavior";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import type { MailDetailWindow } from "#scripts/mail/mail_detail_window";
import { MailItem } from "#scripts/mail/mail_item";
import type { MailWindow } from "#scripts/mail/mail_window";
import { COIN_ID, EXPERIENCE_CRYSTAL_ID, GEM_ID } from "#server/game/items";
import { clock as device } from "../client_core/scripted_connections";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";

const VIDEO_AD_ID = 171;
const SHARE_AD_ID = 172;

let hall: OpenHall;

type Rewards = Record<number, number>;

function addMail(MailID: number, rewards: Rewards = {}, fields: Partial<GameMail> = {}) {
  const mail = Object.assign(new GameEntity.GameMail(), {
    MailID,
    MailDes: `Mail ${MailID}`,
    ExpireTime: clock.now() + TIME_ONE_DAY_MSEC,
    ...fields,
  });
  for (const [id, Count] of Object.entries(rewards)) {
    const ItemId = Number(id);
    mail.MailRewards.add(ItemId, Object.assign(new GameEntity.GameItem(), { ItemId, Count }));
  }
  hall.record.MailMgr.Mails.add(MailID, mail);
}

async function openMailbox() {
  await hall.sync();
  const window = await hall.openWindow<MailWindow>("mail_window");
  await hall.waitUntil(() => window.list.itemInitCompleted);
  const rows = new Map(
    window.list.cellItemList.map((cell) => {
      const row = cell.getComponent(MailItem) as MailItem;
      return [row.desc.text, row];
    }),
  );
  return { window, findRow: (id: number) => rows.get(`Mail ${id}`) as MailItem };
}

/** Opens a mail from its row. */
async function openMail(id: number) {
  const { findRow } = await openMailbox();
  hall.tap(findRow(id).readReward);
  return hall.findWindow<MailDetailWindow>("mail_detail_window");
}

async function tap(node: Node) {
  hall.tap(node);
  await hall.play(0.5);
}

const takeRequests = (name: Parameters<OpenHall["takeRequests"]>[0]) =>
  hall.takeRequests(name).map((request) => (request as { MailId?: number }).MailId);

beforeEach(async () => {
  hall = await openHall();
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
});

it("shows the buttons and rewards of each kind of mail", async () => {
  vi.spyOn(ads, "getBtnAdStatus").mockReturnValue({ freeTag: false } as never);
  addMail(1, {}, { Readable: 1, IsSee: 1 });
  addMail(2, { [GEM_ID]: 99_999 }, { GetState: 1 });
  addMail(3, { [GEM_ID]: 100_000 }, { Model: VIDEO_AD_ID });
  addMail(4, { [COIN_ID]: 1500 }, { Model: SHARE_AD_ID });
  addMail(5, { [GEM_ID]: 1 }, { ExpireTime: clock.now() - 1 });
  const { window, findRow } = await openMailbox();
  expect(window.none.active).toBe(false);
  expect(findRow(5)).toBeUndefined();
  const readState = (id: number) => {
    const { getReward, readReward, adTitle, adVideo, adShare, newMark, item, num, mask } = findRow(id);
    const buttons = { getReward, readReward, adTitle, adVideo, adShare };
    return [
      ...Object.entries(buttons).flatMap(([name, { activeInHierarchy: on }]) => (on ? [name] : [])),
      newMark.active,
      item.active && `${num.text}${mask.active ? " claimed" : ""}`,
    ];
  };
  expect([1, 2, 3, 4].map(readState)).toEqual([
    ["readReward", false, false],
    ["getReward", true, "99999 claimed"],
    ["adVideo", true, "100A"],
    ["adShare", true, "1.5A"],
  ]);
  const { time } = findRow(1);
  const before = time.text;
  device.shiftWallClock(5 * TIME_ONE_HOUR_MSEC);
  await hall.play(1.2);
  expect(before).toBe("23 h left");
  expect(time.text).toBe("18 h left");
});

it("animates claimed rewards, and nothing if there were none", async () => {
  addMail(1, { [GEM_ID]: 5 });
  addMail(2, { [EXPERIENCE_CRYSTAL_ID]: 5 });
  addMail(3, { [COIN_ID]: 5 }, { Model: VIDEO_AD_ID });
  const { window, findRow } = await openMailbox();
  const flights = recordEvents(GameEventType.FlyItem);
  const respond = async (MailId: number, Rewards: Rewards, Code = 0) => {
    await hall.server.respond("Get_Mail_Rewards", { Code, MailId, Rewards });
    return flights.splice(0).map(([flight]) => (flight as { itemId: number }).itemId);
  };
  await tap(findRow(1).getReward);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([1]);
  expect(await respond(1, { [GEM_ID]: 5 })).toEqual([GEM_ID]);
  expect(await respond(1, {})).toEqual([]);
  expect(await respond(1, {}, 2)).toEqual([]);
  await tap(window.claimAllButton.node);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([0]);
  expect((await respond(0, { [GEM_ID]: 5, [EXPERIENCE_CRYSTAL_ID]: 5 })).sort()).toEqual([
    GEM_ID,
    EXPERIENCE_CRYSTAL_ID,
  ]);

  for (const mail of hall.record.MailMgr.Mails.values()) mail.GetState = 1;
  await hall.sync();
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  await tap(window.claimAllButton.node);
  expect(tips, "no message for a second tap").not.toHaveBeenCalled();
  await tap(window.claimAllButton.node);
  expect(tips).toHaveBeenCalledOnce();
});

it("gives an ad's reward once, and shows why an ad has failed", async () => {
  // The player has seen all mail. Otherwise, the closed mailbox would still report it during the next test.
  addMail(1, { [GEM_ID]: 5 }, { IsSee: 1, Model: VIDEO_AD_ID });
  addMail(2, { [GEM_ID]: 5 }, { IsSee: 1, Model: SHARE_AD_ID, ShareId: "key" });
  addMail(3, { [GEM_ID]: 5 }, { IsSee: 1, Model: VIDEO_AD_ID, GetState: 1 });
  const { window, findRow } = await openMailbox();
  const flights = recordEvents(GameEventType.FlyItem);
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  let pay = (_answer: object) => {};
  const btnClickEvent = vi.spyOn(ads, "btnClickEvent").mockImplementation(
    () =>
      new Promise((resolve) => {
        pay = resolve as typeof pay;
      }),
  );
  const getAdButton = (id: number) => findRow(id).adVideo.parent?.parent as Node;
  for (const id of [1, 1, 3]) await tap(getAdButton(id));
  expect(btnClickEvent.mock.calls).toEqual([[VIDEO_AD_ID, 1, ""]]);
  pay({ argument_1: 1 });
  await hall.play(0.1);
  expect(flights).toHaveLength(1);

  btnClickEvent.mockRejectedValue("i18n_12693");
  await tap(getAdButton(2));
  expect(btnClickEvent.mock.lastCall).toEqual([SHARE_AD_ID, 2, "key"]);
  expect(tips.mock.calls).toEqual([]);
  await tap(getAdButton(1));
  expect(tips.mock.calls).toEqual([["i18n_12693", false]]);

  btnClickEvent.mockImplementation(async () => {
    window.close();
    return { argument_1: 1, Rewards: { [GEM_ID]: 5 } };
  });
  await tap(getAdButton(1));
  const { showParam } = await hall.findWindow<RewardShowWindow>("reward_show_window");
  expect(showParam).toMatchObject({ rewards: [{ item: GEM_ID, count: 5 }] });
});

it("opens a mail, and claims its rewards", async () => {
  addMail(1, { [GEM_ID]: 5, [COIN_ID]: 7 }, { Readable: 1, Content: "First\\nSecond" });
  const mail = await openMail(1);
  expect(mail.text.text.replace(/<[^<>]*>/g, "")).toBe("First\nSecond");
  const readState = () => [mail.claimButton, mail.deleteButton, mail.reward].map(({ active }) => active);
  expect(readState()).toEqual([true, false, true]);
  expect(mail.textArea.height).toBe(230);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([]);

  hall.tap(mail.claimButton);
  await tap(mail.claimButton);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([1]);
  await hall.server.respond("Get_Mail_Rewards", { Code: 4 });
  expect(readState()).toEqual([true, false, true]);
  await hall.play(0.5);
  await tap(mail.claimButton);
  hall.takeRequests("Get_Mail_Rewards");
  await hall.server.respond("Get_Mail_Rewards", {
    Code: 0,
    MailId: 1,
    Rewards: { [GEM_ID]: 5, [COIN_ID]: 7 },
  });
  const window = await hall.findWindow<RewardShowWindow>("reward_show_window");
  expect(window.showParam).toMatchObject({ rewards: [{ item: GEM_ID, count: 5 }, { item: COIN_ID }] });
  // This second request makes the server mark the mail as read.
  expect(readState()).toEqual([false, true, true]);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([1]);
});

it("only follows links to web pages", async () => {
  const link = (address: string) => `<link handler=onClickUrl param="${address}">${address}</link>`;
  addMail(1, {}, { Readable: 1, IsSee: 1, Content: `${link("https://gloops/news")} ${link("file:///etc")}` });
  const mail = await openMail(1);
  expect(mail.textArea.height).toBe(530);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([1]);
  const opened = vi.spyOn(core.Device, "openUrl").mockReturnValue(undefined as never);
  for (const part of mail.text.node.find("rich-parts")?.children ?? []) await tap(part);
  expect(opened.mock.calls).toEqual([[{ url: "https://gloops/news" }]]);
});

it("reports that a mail no longer exists", async () => {
  addMail(1, { [GEM_ID]: 5 }, { Readable: 1 });
  const mail = await openMail(1);
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
  hall.record.MailMgr.Mails.remove(1);
  await hall.sync();
  await tap(mail.claimButton);
  expect(mail.isShow).toBe(false);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([]);
  expect(tips.mock.calls).toEqual([["i18n_926"]]);
});

it("deletes a mail once, however often the button is tapped", async () => {
  addMail(1, {}, { Readable: 1 });
  const mail = await openMail(1);
  hall.tap(mail.deleteButton);
  await tap(mail.deleteButton);
  await hall.server.respond("Del_Mail", { Code: 0 });
  expect(mail.isShow).toBe(false);
  expect(takeRequests("Del_Mail")).toEqual([1]);
});

it("grays out the buttons for all mails while they have nothing to do", async () => {
  const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  addMail(1);
  const { window } = await openMailbox();
  const getButtonColors = () =>
    [window.claimAllButton, window.deleteAllButton].map(({ looks }) => String(looks?.up).split("button_")[1]);
  expect(getButtonColors()).toEqual(["grey", "grey"]);
  await tap(window.claimAllButton.node);
  expect(takeRequests("Get_Mail_Rewards")).toEqual([]);
  expect(tips.mock.calls).toEqual([["i18n_1002"]]);
  addMail(2, { [GEM_ID]: 5 });
  (hall.record.MailMgr.Mails.get(1) as GameMail).IsSee = 1;
  await hall.sync();
  expect(getButtonColors()).toEqual(["green", "red"]);
});

it("deletes read mails one by one, and marks the others as seen when it closes", async () => {
  for (const id of [1, 2, 3]) addMail(id, {}, { IsSee: 1 });
  for (const id of [4, 5, 6]) addMail(id, { [GEM_ID]: 5 });
  const { window } = await openMailbox();
  const button = window.node.find("win_node.btn_del_all") as Node;
  hall.tap(button);
  hall.tap(button);
  const deleted: unknown[] = [];
  for (let next = takeRequests("Del_Mail"); next.length > 0; next = takeRequests("Del_Mail")) {
    deleted.push(...next);
    for (const id of next) hall.record.MailMgr.Mails.remove(id as number);
    await hall.sync();
    await hall.server.respond("Del_Mail", { Code: 0 });
  }
  expect(deleted).toEqual([1, 2, 3]);

  window.close();
  expect(takeRequests("See_Mail")).toEqual([4]);
  hall.record.MailMgr.Mails.remove(5);
  await hall.sync();
  await hall.server.respond("See_Mail", { Code: 0 });
  expect(takeRequests("See_Mail")).toEqual([6]);
});
