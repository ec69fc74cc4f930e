import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { measureFigure } from "#scripts/commons/heroes/gloop_figure";
import type { PersonalRoleItem } from "#scripts/commons/heroes/personal_role_item";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import type { PersonalRoleFashionItem } from "#scripts/roster/personal_role_fashion_item";
import type { PersonalRoleWindow } from "#scripts/roster/personal_role_window";
import { EXPERIENCE_CRYSTAL_ID } from "#server/game/items";
import { CROWN_ID } from "../support/items";
import { type GameWithRoster, openGameWithRoster } from "./game_with_roster";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID, setItem, setLineup } from "./gloops";

const TALL_GLOOP_ID = 19010006;
const SHEET_PATH = "windowNode.sheet";
const buttonNames = ["upgrade:but", "break:but", "max", "activate:but", "get:but", "battle:but"];

let game: GameWithRoster;

beforeEach(async () => {
  game = await openGameWithRoster();
  addGloop(game.player, GLOOP_A_ID, { Level: 10 });
  setLineup(game.player, AppConst.MainFieldType, [GLOOP_A_ID]);
});

async function open() {
  const screen = await game.open("personal_role_window");
  const getItems = () => screen.window.node.getComponentsInChildren<PersonalRoleItem>("personal_role_item");
  await game.waitUntil(() => getItems().length > 5);
  const getItem = (id: number) => getItems().find((item) => item.roleId === id) as PersonalRoleItem;
  return {
    ...screen,
    getItem,
    async select(id: number) {
      Notifier.trigger(GameEventType.SELECT_ROLE_ITEM, id);
      await game.play(0.1);
    },
    getShownButtons: () => buttonNames.filter((name) => screen.find(`${SHEET_PATH}.buttons.${name}`).active),
  };
}

const getGloop = (id: number) => game.player.GloopManager.get(id) as GameGloop;

/** Collects the names and parameters of all requested windows. */
function collectWindowRequests() {
  const names: [string, unknown][] = [];
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ name, param }: { name?: unknown; param?: unknown }) => void names.push([`${name}`, param]),
    {},
  );
  return names;
}

describe("a gloop in the list", () => {
  it("shows its state", async () => {
    addGloop(game.player, GLOOP_S_ID, { Level: 120, Star: 1 });
    setItem(game.player, CROWN_ID, 30);
    setItem(game.player, 11062002, 10);
    setItem(game.player, 11062003, 3);
    const { getItem } = await open();
    const getState = (id: number) => {
      const { level, notOwnedMark, activateLabel, breakable, fragmentLabel, card, battle } = getItem(id);
      const parts = {
        level: level.node,
        notOwned: notOwnedMark,
        activatable: activateLabel.node,
        breakable,
        fragment: fragmentLabel.node,
        battle,
      };
      const visibleParts = Object.entries(parts).flatMap(([name, node]) => (node.active ? name : []));
      return [...visibleParts, fragmentLabel.node.active && fragmentLabel.text, card.gray].filter(Boolean);
    };
    expect(getState(GLOOP_A_ID)).toEqual(["level", "battle"]);
    expect(getState(GLOOP_S_ID)).toEqual(["breakable"]);
    expect(getState(GLOOP_SS_ID)).toEqual(["activatable", "fragment", "10/10", true]);
    expect(getState(19010003)).toEqual(["notOwned", "fragment", "3/10", true]);
    expect(getState(19010005)).toEqual(["notOwned", true]);

    setItem(game.player, CROWN_ID, 29);
    await game.sync();
    expect(getState(GLOOP_S_ID)).toEqual(["level"]);
  });

  it("doesn't cover the text of the card above, however tall it is", async () => {
    const { getItem } = await open();
    const getHeight = ({ role }: PersonalRoleItem) => measureFigure(role).top * role.node.scale;
    expect(getHeight(getItem(GLOOP_A_ID))).toBeCloseTo(0.6 * measureFigure(getItem(GLOOP_A_ID).role).top);
    expect(getHeight(getItem(TALL_GLOOP_ID))).toBeCloseTo(124);
  });

  it("is selected by a tap, which also removes its badge for a new gloop", async () => {
    GameDataRole.newGloop = GLOOP_SS_ID;
    const { getItem, getText } = await open();
    expect(getItem(GLOOP_SS_ID).redpoint.active).toBe(true);
    game.tap(getItem(GLOOP_SS_ID).node);
    await game.play(0.1);
    expect(GameDataRole.newGloop).toBe(0);
    expect(getItem(GLOOP_SS_ID).redpoint.active).toBe(false);
    expect(getItem(GLOOP_SS_ID).select.active).toBe(true);
    expect(getItem(GLOOP_A_ID).select.active).toBe(false);
    expect(getText("windowNode.top.ribbon.title:lab")).toBe("Tonk");
  });
});

describe("the gloop window", () => {
  it.each<[string, number, Partial<GameGloop>, string[]]>([
    ["growing", GLOOP_S_ID, { Level: 50 }, ["upgrade:but"]],
    ["at the maximum level of its star", GLOOP_S_ID, { Level: 120, Star: 1 }, ["break:but"]],
    ["at the maximum level of all stars", GLOOP_S_ID, { Level: 280, Star: 9 }, ["max"]],
    ["without stars", 19010003, { Level: 100 }, ["max"]],
  ])("has the right button for a gloop that is %s", async (_state, id, values, expected) => {
    addGloop(game.player, id, values);
    const { select, getShownButtons } = await open();
    await select(id);
    expect(getShownButtons()).toEqual([...expected, "battle:but"]);
  });

  it("only replaces the gloop directly if the line-up has a single slot", async () => {
    addGloop(game.player, GLOOP_S_ID);
    const { select, press, getShownButtons, window, getText } = await open();
    const label = `${SHEET_PATH}.buttons.battle:but.face.label:lab`;
    expect(getText(label)).toBe("Equipped");
    await select(GLOOP_S_ID);
    expect(getText(label)).toBe("Equip");
    await press(`${SHEET_PATH}.buttons.battle:but`);
    expect(game.server.takeRequests()).toEqual([
      { name: "SetBattleLineup", Type: 1, BlopIds: `${GLOOP_S_ID}` },
    ]);
    await game.server.respond("SetBattleLineup", { Code: 0 });
    game.player.MaxProgress = 220210106;
    await game.sync();
    await select(GLOOP_A_ID);
    expect(getShownButtons()).toEqual(["upgrade:but"]);
    setLineup(game.player, AppConst.MainFieldType, [GLOOP_S_ID]);
    await game.sync();
    expect(window.isShow).toBe(false);
  });

  it("activates a gloop, and announces it only on success", async () => {
    setItem(game.player, 11062002, 10);
    const { select, press, getShownButtons } = await open();
    const requests = collectWindowRequests();
    await select(GLOOP_SS_ID);
    expect(getShownButtons()).toEqual(["activate:but"]);
    for (const Code of [3, 0]) {
      await press(`${SHEET_PATH}.buttons.activate:but`);
      expect(game.server.takeRequests()).toEqual([{ name: "GloopActivate", GloopId: GLOOP_SS_ID }]);
      await game.server.respond("GloopActivate", { Code });
    }
    expect(requests.filter(([name]) => name === "personal_role_activate_window")).toEqual([
      ["personal_role_activate_window", { gloopId: GLOOP_SS_ID }],
    ]);
  });

  it("shows a new gloop as owned, even if its card is off-screen", async () => {
    setItem(game.player, 11062002, 10);
    const { select, press, getShownButtons, window, getItem, find } = await open();
    await select(GLOOP_SS_ID);
    (window as PersonalRoleWindow).list.scrollToIndexItem(11);
    await game.waitUntil(() => !getItem(GLOOP_SS_ID));
    // The server would refuse a second request.
    for (let taps = 0; taps < 2; taps++) await press(`${SHEET_PATH}.buttons.activate:but`);
    addGloop(game.player, GLOOP_SS_ID);
    setItem(game.player, 11062002, 0);
    await game.sync();
    expect(getShownButtons()).toEqual(["upgrade:but", "battle:but"]);
    expect(find(`${SHEET_PATH}.not_owned`).active).toBe(false);
    await game.server.respond("GloopActivate", { Code: 0 });
    expect(game.server.takeRequests()).toEqual([{ name: "GloopActivate", GloopId: GLOOP_SS_ID }]);
  });

  it("announces a new star, and shows the total bonus of all stars", async () => {
    addGloop(game.player, GLOOP_S_ID, { Level: 100 });
    const { find } = await open();
    const getTotalBonus = () => find("windowNode.stage.total:ric").getComponent<RichText>("RichText")?.text;
    expect(getTotalBonus()).toContain("+0%");
    const requests = collectWindowRequests();
    getGloop(GLOOP_S_ID).Star = 1;
    await game.sync();
    expect(requests).toContainEqual([
      "personal_role_promote_result_window",
      { gloopId: GLOOP_S_ID, star: 1 },
    ]);
    expect(getTotalBonus()).toContain("+30%");
  });

  it("opens the place where a gloop can be obtained, or shows how to unlock that place", async () => {
    const tips = vi.spyOn(GF, "showTip").mockReturnValue();
    const jumps: unknown[][] = [];
    Notifier.listen(GameEventType.HALL_SELECT_VIEW, (...jump: unknown[]) => void jumps.push(jump), jumps);
    const { select, press } = await open();
    await select(19010043);
    await press(`${SHEET_PATH}.buttons.get:but`);
    // This message tells how to unlock the temple, where the gloop comes from.
    expect(tips.mock.calls).toEqual([["i18n_8001972"]]);
    await select(GLOOP_SS_ID);
    await press(`${SHEET_PATH}.buttons.get:but`);
    expect(jumps).toEqual([[4, { checkIndex: true, jumpData: { pages: 4 } }]]);
    tips.mockRestore();
  });
});

describe("the level button", () => {
  const getButton = (find: (path: string) => Node) => find(`${SHEET_PATH}.buttons.upgrade:but`);
  const getCenter = (node: Node) => {
    const { x, y, width, height } = node.worldBox;
    return [x + width / 2, y + height / 2] as const;
  };

  it("feeds while it is held, and sends one request, however the press ends", async () => {
    setItem(game.player, EXPERIENCE_CRYSTAL_ID, 100);
    const { find, getText, window } = await open();
    const takeRequests = () => game.server.takeRequests().map(({ name, ...fields }) => [name, fields]);
    touches.start(1, ...getCenter(getButton(find)));
    await game.play(1.2);
    const spent = 100 - GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID);
    expect(spent).toBeGreaterThan(5);
    expect(takeRequests()).toEqual([]);
    expect(getText(`${SHEET_PATH}.owned.level:lab`)).toBe(`Level ${GameDataRole.getBattleRole()?.Level}`);
    Notifier.trigger(GameEventType.FRAME_ON_HIDE);
    expect(takeRequests()).toEqual([["GloopUpgrade", { GloopId: GLOOP_A_ID, Count: spent }]]);
    touches.end(1, ...getCenter(getButton(find)));
    await game.server.respond("GloopUpgrade", { Code: 0 });

    touches.start(1, ...getCenter(getButton(find)));
    window.close();
    expect(takeRequests()).toEqual([["GloopUpgrade", { GloopId: GLOOP_A_ID, Count: 1 }]]);
    await game.server.respond("GloopUpgrade", { Code: 0 });
    touches.end(1, 0, 0);
  });

  it("immediately shows the bonus or skill of a new level", async () => {
    const { find } = await open();
    const bonuses = GameDataRole.getSkillData(GLOOP_A_ID);
    const skills = `${SHEET_PATH}.center.personal_role_skill_view`;
    const isGray = (index: number) =>
      find(`${skills}.own.skill${index}.icon`).getComponent<Sprite>("Sprite")?.gray;
    getGloop(GLOOP_A_ID).Level = bonuses[0].unlock - 1;
    await game.sync();
    expect(isGray(0)).toBe(true);
    getGloop(GLOOP_A_ID).Level = bonuses[0].unlock;
    await game.sync();
    expect(isGray(0)).toBe(false);
    expect(isGray(1)).toBe(true);
    expect(find(`${skills}.inherent.lock`).active).toBe(true);
    getGloop(GLOOP_A_ID).Level = GameDataRole.getSelfSkillData(GLOOP_A_ID).unlockLevel;
    await game.sync();
    expect(find(`${skills}.inherent.lock`).active).toBe(false);
  });

  it("doesn't feed another gloop that a second touch selects in the meantime", async () => {
    addGloop(game.player, GLOOP_S_ID);
    setItem(game.player, EXPERIENCE_CRYSTAL_ID, 100);
    const { find, getItem } = await open();
    touches.start(1, ...getCenter(getButton(find)));
    await game.play(1);
    const spent = 100 - GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID);
    game.tap(getItem(GLOOP_S_ID).node);
    await game.play(1);
    touches.end(1, ...getCenter(getButton(find)));
    expect(game.server.takeRequests()).toEqual([{ name: "GloopUpgrade", GloopId: GLOOP_A_ID, Count: spent }]);
    expect(GameDataRole.getRoleOwnDataById(GLOOP_S_ID)).toMatchObject({ Level: 1, Exp: 0 });
  });

  it("suggests holding it after three taps, if crystals are left", async () => {
    setItem(game.player, EXPERIENCE_CRYSTAL_ID, 100);
    const { find, getText } = await open();
    const isHintShown = () => find(`${SHEET_PATH}.long_tips`).active;
    const visibleStates: boolean[] = [];
    for (let taps = 0; taps < 3; taps++) {
      game.tap(getButton(find));
      await game.server.respond("GloopUpgrade", { Code: 0 });
      visibleStates.push(isHintShown());
    }
    expect(visibleStates).toEqual([false, false, true]);
    game.player.BagManager.remove(EXPERIENCE_CRYSTAL_ID);
    await game.sync();
    const cost = getText(`${SHEET_PATH}.buttons.upgrade:but.face.cost.cost:lab`);
    expect(cost).toBe("0/1");
    expect(isHintShown()).toBe(false);
  });
});

describe("a breakthrough", () => {
  it("costs the items that the window shows", async () => {
    addGloop(game.player, GLOOP_SS_ID, { Level: 160, Star: 3 });
    setItem(game.player, CROWN_ID, 50);
    setItem(game.player, 11062002, 4);
    const tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
    const { press, getText, window } = await game.open("personal_role_promote_window", {
      gloopId: GLOOP_SS_ID,
    });
    expect(getText("window.levels.1")).toBe("160");
    expect(getText("window.levels.2")).toBe("180");
    expect(getText("window.costs.cost1.num:lab")).toBe("50/50");
    expect(getText("window.costs.cost2.num:lab")).toBe("4/5");
    await press("window.break:but");
    expect(tips.mock.calls).toEqual([["i18n_729"]]);
    tips.mockRestore();
    // The game has no list of places where players get these fragments, so a tap describes them.
    await press("window.costs.cost2");
    (await game.findWindow<BaseWindow>("gift_item_tips")).close();

    setItem(game.player, 11062002, 5);
    await game.sync();
    await press("window.break:but");
    expect(game.server.takeRequests()).toEqual([{ name: "GloopPromote", GloopId: GLOOP_SS_ID }]);
    await game.server.respond("GloopPromote", { Code: 0 });
    expect(window.isShow).toBe(false);
  });

  it("shows a skill's description below its name, however long it is", async () => {
    const { find } = await game.open("personal_role_promote_result_window", {
      gloopId: GLOOP_SS_ID,
      star: 3,
    });
    const row = find("window.gains.skill1");
    const text = row.find("des:scroll.view.text:ric")?.getComponent<RichText>("RichText");
    if (text) text.text = "Rolls over everybody who stands in the way. ".repeat(12);
    await game.play(0.2);
    const [name, view] = ["name:lab", "des:scroll.view"].map((path) => row.find(path)?.worldBox);
    expect(text?.node.height).toBeGreaterThan(view?.height ?? 0);
    expect((view?.y ?? 0) + (view?.height ?? 0)).toBeLessThanOrEqual((name?.y ?? 0) + 4);
  });
});

it("costumes can be unlocked, put on and taken off", async () => {
  const FashionId = 11170001;
  game.player.MaxProgress = 220110106;
  setItem(game.player, FashionId, 1);
  const { press, find, window } = await open();
  expect(find("windowNode.stage.fashion:spr.redpoint").active).toBe(true);
  await press("windowNode.stage.fashion:spr");
  const getCostumeItems = () =>
    window.node.getComponentsInChildren<PersonalRoleFashionItem>("personal_role_fashion_item");
  const getFirstCostumeItem = () => getCostumeItems()[0];
  await game.waitUntil(getFirstCostumeItem);
  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  game.tap(getCostumeItems()[1].button.node);
  expect(tip.mock.calls).toEqual([["i18n_31060018"]]);
  tip.mockRestore();

  /** Taps the button, applies the requested change, and returns the request and the button's new text. */
  async function tapFor(name: "FashionUnlock" | "FashionWear" | "FashionUnwear", change: () => void) {
    game.tap(getFirstCostumeItem().button.node);
    await game.play(0.4);
    const [request] = game.server.takeRequests();
    change();
    await game.sync();
    await game.server.respond(name, { Code: 0 });
    return [request, getFirstCostumeItem().buttonLabel.text];
  }
  const { Fashions } = game.player.FashionMgr;
  const unlock = () => Fashions.add(FashionId, new GameEntity.GameGoods());
  const wear = (id: number) => () => {
    getGloop(GLOOP_A_ID).FashionId = id;
  };
  expect(await tapFor("FashionUnlock", unlock)).toEqual([{ name: "FashionUnlock", FashionId }, "Equip"]);
  const popup = await game.findWindow<BaseWindow>("personal_role_fashion_pop_window");
  popup.close();
  await game.play(0.5);
  const getFigurePath = () => find("windowNode.stage.role:ske").getComponent<Skeleton>("Skeleton")?.path;
  const oldFigurePath = getFigurePath();
  expect(await tapFor("FashionWear", wear(FashionId))).toEqual([
    { name: "FashionWear", FashionId, GloopId: GLOOP_A_ID },
    "Unequip",
  ]);
  await game.waitUntil(() => getFigurePath() !== oldFigurePath);
  // The fight restarts, so that the gloop wears the costume there as well. This also reports a changed
  // line-up, which must not close the window.
  Notifier.trigger(GameEventType.GAME_DATA_ROLE_BATTLE, AppConst.MainFieldType);
  expect(window.isShow).toBe(true);
  game.tap(getFirstCostumeItem().button.node);
  await game.play(1);
  expect(game.server.takeRequests(), "a second tap sends nothing").toEqual([]);
  expect(await tapFor("FashionUnwear", wear(0))).toEqual([
    { name: "FashionUnwear", FashionId, GloopId: GLOOP_A_ID },
    "Equip",
  ]);
});

it("doesn't list hidden gloops", async () => {
  SystemInfo.hideBlops = [19010002, GLOOP_SSS_ID];
  const { getItem } = await open();
  expect(getItem(GLOOP_SS_ID)).toBeUndefined();
  expect(getItem(19010003).roleId).toBe(19010003);
});
