import { beforeEach, describe, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { Sprite } from "#engine/widgets/sprite";
import { type AnyEvent, type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { RedDotComp } from "#scripts/commons/badges/red_dot_comp";
import { eventsByCheck } from "#scripts/commons/badges/red_dot_events";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Events that are declared by features that load later. */
@regEvent("features")
class FeatureEvents {
  PARTY_DAILY_RED_POINT: EventName;
  PARTY_LEVEL_RED_POINT: EventName;
  PARTY_SERVER_LEVEL: EventName;
  TERRITORY_SERVER_RED_UPDATE: EventName;
  TERRITORY_REPORT_RED_UPDATE: EventName;
  TERRITORY_TRIBUTE_RED_UPDATE: EventName;
  TERRITORY_BBQ_RED_UPDATE: EventName;
  MOUNT_EQUIP_BATTLE_UPDATE: EventName;
  GUILD_GVG_REDPOINT: EventName;
}
void FeatureEvents;

const badges = RedDotSystem.getInstance();
beforeEach(() => badges.init());

describe("the tree of badges", () => {
  const { None, Red, Video } = RedDotState;

  it("lights all badges on the way to a lit one, for as long as one below them is lit", () => {
    const notifications: [string, RedDotState][] = [];
    const owner = { note: (key: string, state: RedDotState) => void notifications.push([key, state]) };
    badges.bindRedsCallBack([RedDotKey.Head, RedDotKey.Mail], owner.note, owner);
    expect(notifications.splice(0)).toEqual([
      ["Head", None],
      ["Mail", None],
    ]);
    badges.setRedDot(RedDotKey.Mail, true);
    expect(notifications.splice(0)).toEqual([
      ["Mail", Red],
      ["Head", Red],
    ]);
    badges.setRedDot(RedDotKey.SettingVip, 1);
    badges.setRedDot(RedDotKey.Mail, undefined);
    expect(notifications.splice(0)).toEqual([["Mail", None]]);
    badges.setRedDot(RedDotKey.SettingVip, 0);
    expect(notifications).toEqual([["Head", None]]);
    expect(badges.getRedDot("RedDotRoot")).toEqual(None);
  });

  it("shows the badge for an ad only if no other badge below it is lit", () => {
    badges.setRedDot(RedDotKey.Draw, Video);
    expect(badges.getRedDot(RedDotKey.Draw)).toEqual(Video);
    expect(badges.getRedDot(RedDotKey.Shop)).toEqual(Video);
    badges.setRedDot(RedDotKey.DrawWing, true);
    expect(badges.getRedDot(RedDotKey.Draw)).toEqual(Video);
    expect(badges.getRedDot(RedDotKey.Shop)).toEqual(Red);
  });

  it("identifies badges by the values of their keys, not by the names", () => {
    badges.setRedDot(RedDotKey.PersonalRemainsFind, true);
    expect(badges.getRedDot("Remains")).toEqual(Red);
    expect(badges.getRedDot("PersonalRemains")).toBeUndefined();
  });

  it("keeps only the latest handler of each key", () => {
    const first = vi.fn();
    const second = vi.fn();
    badges.bindRedCallBack(RedDotKey.Territory, first);
    badges.bindRedCallBack(RedDotKey.Territory, second);
    first.mockClear();
    badges.setRedDot(RedDotKey.Mine, true);
    expect(first).toHaveBeenCalledTimes(0);
    expect(second.mock.lastCall).toEqual(["Territory", Red]);
    badges.removeRedsCallBack([RedDotKey.Territory, "unheard of"]);
    badges.setRedDot(RedDotKey.Mine, false);
    expect(second).toHaveBeenCalledTimes(2);
  });

  it("continues after a handler that throws", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue(undefined as never);
    badges.bindRedCallBack(RedDotKey.Guild, () => {
      throw new Error("closed screen");
    });
    badges.setRedDot(RedDotKey.GuildSign, true);
    expect(badges.getRedDot(RedDotKey.Homeland)).toEqual(Red);
    expect(error).toHaveBeenCalledTimes(2);
    error.mockRestore();
  });

  it("accepts further keys, but only below existing ones", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue(undefined as never);
    badges.addChildNode("unheard of", { new: {} });
    expect(badges.getRedDotNode("new")).toBeUndefined();
    expect(error.mock.lastCall).toEqual(expect.arrayContaining(["节点 不存在"]));
    badges.addChildNode(RedDotKey.SevenWelfare, { new: { newer: {} } });
    badges.setRedDot("newer", true);
    expect(badges.getRedDot(RedDotKey.BannerList1)).toBe(Red);
    error.mockRestore();
  });
});

describe("the badge system", () => {
  /** Return value of the features' mocked methods. If it is a function, they return its result. */
  let response: unknown;
  const calledMethods: string[] = [];
  const createManager = (name: string) =>
    new Proxy(
      {},
      {
        get(_target, question: string) {
          calledMethods.push(`${name}.${question}`);
          if (question === "applyList") return response ? [1] : [];
          if (question === "getAllRedKeys") return () => ({ 20: "SevenWelfare_20" });
          return () => (typeof response === "function" ? response() : response);
        },
      },
    );
  const modules = vi.spyOn(bus, "getModule").mockReturnValue(undefined);
  /** Triggers an event and runs a frame, because badges are updated once per frame. */
  const triggerEvent = (event: AnyEvent, change?: object) => {
    Notifier.trigger(event, change);
    scheduler.step(0.05);
  };

  beforeEach(() => {
    modules.mockImplementation(((name: string) => createManager(name)) as never);
    response = false;
    triggerEvent(GameEventType.GAME_PLAYER_INIT);
    calledMethods.length = 0;
  });

  const getLitKeys = () => {
    const nodes = [...badges._redNodeDic.values()].filter(({ children }) => children.length === 0);
    return nodes.filter(({ redState }) => redState).map(({ name }) => name);
  };
  const coin = { itemId: 11011002, itemType: 1 };

  it("doesn't light the badges of missing features", () => {
    modules.mockReturnValue(undefined);
    triggerEvent(GameEventType.GAME_PLAYER_INIT);
    expect(badges.getRedDot("RedDotRoot")).toBe(RedDotState.None);
  });

  it("exists once in the game, and listens to 68 events", () => {
    expect(RedDotSystem.getInstance()).toBe(badges);
    expect(Notifier.count(badges)).toBe(68);
  });

  it("lights and clears badges at every event that triggers a check", () => {
    const countLitBadges = (state: boolean, event: string) => {
      response = state;
      triggerEvent(findLateEvent(event) as AnyEvent, { itemId: 11013001, itemType: 1 });
      return [...badges._redNodeDic.values()].filter(({ redState }) => redState).length;
    };
    const eventsWithoutCheck = Object.values(eventsByCheck)
      .flat()
      .filter(
        (event) =>
          countLitBadges(false, event) > 0 ||
          countLitBadges(true, event) === 0 ||
          countLitBadges(false, event) > 0,
      );
    expect(eventsWithoutCheck).toEqual([]);
  });

  it("only checks the features that a change affects", () => {
    const getLitBadges = (event: AnyEvent, change?: object) => {
      response = true;
      triggerEvent(event, change);
      const keys = getLitKeys();
      response = false;
      triggerEvent(event, change);
      return keys;
    };
    const { GAME_DATA_USER, SYSTEM_UNLOCK } = GameEventType;
    expect(getLitBadges(GAME_DATA_USER, coin)).toEqual([]);
    expect(getLitBadges(GAME_DATA_USER, { ...coin, itemId: 11013001 })).toEqual([
      "RemainsFind",
      "PersonalRemainsEquip",
    ]);
    expect([16, 18, 23].map((itemType) => getLitBadges(GAME_DATA_USER, { ...coin, itemType }))).toEqual([
      ["JuniorWing"],
      ["Fashion"],
      ["SeniorWing"],
    ]);
    expect(getLitBadges(SYSTEM_UNLOCK).sort()).toEqual(
      [
        "MountEquip",
        "MountJunior",
        "MountSenior",
        "PartnerOneKey",
        "ServerChallengeData",
        "SkillOneKey",
      ].sort(),
    );
  });

  it("has one key for each run of the seven-day quests", () => {
    const { children } = badges.getRedDotNode(RedDotKey.SevenWelfare) ?? {};
    expect(children?.map(({ name }) => name)).toEqual(["SevenWelfare_20"]);
  });

  it("reports a feature that throws, and checks the others", () => {
    const reported = vi.fn();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reported, undefined, true);
    const print = vi.spyOn(console, "error").mockReturnValue();
    let calls = 0;
    response = () => {
      if (calls++ === 0) throw new Error("no record yet");
      return true;
    };
    triggerEvent(GameEventType.GAME_DATA_GOODS);
    expect(reported.mock.lastCall).toEqual([expect.objectContaining({ message: "no record yet" })]);
    expect(badges.getRedDot(RedDotKey.WeaponEnhance)).toBe(RedDotState.None);
    expect(badges.getRedDot(RedDotKey.WeaponBatter)).toBe(RedDotState.Red);
    print.mockRestore();
  });

  it("checks once for a burst of changes", () => {
    for (let times = 0; times < 5; times++) Notifier.trigger(GameEventType.MASTERY_REDPOINT);
    expect(calledMethods).toEqual([]);
    scheduler.step(0.1);
    scheduler.step(0.1);
    expect(calledMethods).toEqual(["gamedata_mastery.isRed"]);
  });

  it("returns the current state even before the next frame", () => {
    response = true;
    Notifier.trigger(GameEventType.MASTERY_REDPOINT);
    expect(badges.getRedDot(RedDotKey.PersonalMastery)).toBe(RedDotState.Red);
  });
});

it("shows a badge, and a different one for an ad", () => {
  const node = new Node("redpoint");
  const picture = node.addComponent(Sprite);
  const badge = node.addComponent(RedDotComp);
  const shown = [true, RedDotState.Video, false, undefined].map((state) => {
    badge.setState(state);
    return node.active && picture.frame;
  });
  expect(shown[0]).not.toBe(shown[1]);
  expect(shown.map(Boolean)).toEqual([true, true, false, false]);
});
