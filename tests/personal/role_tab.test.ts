import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { PersonalRoleWing, type WingData } from "#scripts/commons/heroes/personal_role_wing";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PersonalRolePropItem } from "#scripts/personal/personal_role_prop_item";
import { PersonalRoleView } from "#scripts/personal/personal_role_view";
import type { PersonalView } from "#scripts/personal/personal_view";
import { AppConst } from "#scripts/protocol/app_const";
import { type GameWithRoster, openGameWithRoster } from "../roster/game_with_roster";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID, setLineup } from "../roster/gloops";

let game: GameWithRoster;
const settings = SystemInfo as unknown as Record<string, unknown>;
const shownTexts: string[] = [];

beforeEach(async () => {
  game = await openGameWithRoster();
  addGloop(game.player, GLOOP_SS_ID, { Level: 42, Star: 2 });
  setLineup(game.player, AppConst.MainFieldType, [GLOOP_SS_ID]);
  vi.restoreAllMocks();
  shownTexts.length = 0;
  vi.spyOn(UIUtils, "showTip").mockImplementation((text) => void shownTexts.push(`${text}`));
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    ({ name }: { name?: unknown }) => void shownTexts.push(`${name}`),
    shownTexts,
  );
  return () => Notifier.ignoreScope(shownTexts);
});

async function open(options?: unknown) {
  await game.logIn(game.player);
  GameViewFactory.showView("personal_view", options);
  const findPage = () => GameViewFactory.findView("personal_view")[0]?.getMainComp();
  const page = (await game.waitUntil(findPage)) as unknown as PersonalView;
  const tab = await game.waitUntil(() => page.node.getComponentInChildren(PersonalRoleView));
  await game.play(0.5);
  return { page, tab, getRows: () => tab.teamList.getCellDatalist() as { ID: number }[][] };
}

describe("the personal screen", () => {
  it("opens on the requested tab, unless that is locked", async () => {
    const { page } = await open({ jumpData: { pages: 4 } });
    expect(page.tabs.getTabIdx()).toBe(0);
    expect(shownTexts.filter((text) => text.startsWith("i18n_29000108"))).toHaveLength(1);
    settings.unLockAll = true;
    page.show({ jumpData: { pages: 1 } });
    expect(page.tabs.getTabIdx()).toBe(1);
  });
});

describe("the first tab", () => {
  it("shows the captain and the other gloops of the line-up that the player still owns", async () => {
    const gloop = addGloop(game.player, GLOOP_SS_ID, { Level: 42 });
    addGloop(game.player, GLOOP_A_ID);
    addGloop(game.player, GLOOP_S_ID);
    setLineup(game.player, AppConst.MainFieldType, [GLOOP_SS_ID, GLOOP_A_ID, GLOOP_SSS_ID, 0, GLOOP_S_ID]);
    const { tab, getRows } = await open();
    expect(tab.nameLabel.text).toBe("Tonk");
    expect(tab.levelLabel.text).toBe("Level 42");
    expect(getRows().map((row) => row.map(({ ID }) => ID))).toEqual([
      [GLOOP_SS_ID, GLOOP_A_ID],
      [GLOOP_S_ID],
    ]);
    expect(getRows()[0]).toMatchObject([
      { isCaptain: true, mainPos: true },
      { isCaptain: false, mainPos: true },
    ]);
    gloop.Level = 43;
    await game.sync();
    expect(tab.levelLabel.text).toBe("Level 43");
  });

  it("opens the line-up from a free slot, and shows how to unlock a locked one", async () => {
    const { tab } = await open();
    const getPlusSigns = () =>
      tab.slotNodes.map((slotNode) => slotNode.active && slotNode.find("plus")?.active);
    expect(getPlusSigns()).toEqual([false, false, false, false, false, false]);
    game.tap(tab.slotNodes[1]);
    expect(shownTexts).toEqual([GameDataLineup.getLockText(1)]);
    vi.spyOn(GameDataLineup, "getSlotCount").mockReturnValue(3);
    const play = vi.spyOn(Skeleton.prototype, "play");
    Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
    await game.play(0.5);
    expect(getPlusSigns()).toEqual([false, true, true, false, false, false]);
    expect(play, "animations are not restarted").not.toHaveBeenCalled();
    game.tap(tab.slotNodes[1]);
    expect(shownTexts.at(-1)).toBe("select_heroes_window");
  });

  it("updates with the line-up, including the gear of its new captain", async () => {
    addGloop(game.player, GLOOP_S_ID, { Level: 7 });
    settings.unLockAll = true;
    const { tab, getRows } = await open();
    const wings = vi.spyOn(tab.gear.wing, "initItem");
    game.player.WingsManager.GloopToWing.add(GLOOP_S_ID, 101);
    setLineup(game.player, AppConst.MainFieldType, [GLOOP_S_ID, GLOOP_SS_ID]);
    await game.sync();
    expect(tab.levelLabel.text).toBe("Level 7");
    expect(getRows()[0].map(({ ID }) => ID)).toEqual([GLOOP_S_ID, GLOOP_SS_ID]);
    expect(wings.mock.lastCall).toMatchObject([{ data: { itemId: 101 } }]);
  });

  it("shows how to unlock a locked feature", async () => {
    const { tab } = await open();
    const { weapon, armor, wing } = tab.gear;
    for (const button of [weapon, armor, tab.changeButton, tab.mastery]) {
      expect(button.getChildByName("lock")?.active).toBe(true);
      game.tap(button);
    }
    expect(shownTexts).toHaveLength(4);
    expect(shownTexts.every((text) => text.startsWith("i18n_"))).toBe(true);
    settings.unLockAll = true;
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    expect(weapon.getChildByName("lock")?.active).toBe(false);
    expect(wing.lock.active).toBe(false);
    await game.play(0.5);
    game.tap(tab.changeButton);
    expect(shownTexts.at(-1)).toBe("personal_role_window");
  });

  it("switches its panel to the properties", async () => {
    const { tab } = await open();
    game.tap(tab.node.find("sheet.head.prop") as Node);
    const item = await game.waitUntil(() => tab.props.getComponentInChildren(PersonalRolePropItem));
    await game.play(0.2);
    expect(item.nameLabel.text).toBe("ATK");
    expect(item.valueLabel.text).toBe("0");
    expect(tab.team.active).toBe(false);
    expect(tab.props.active).toBe(true);
    game.player.AttackProp.Value = 25;
    await game.sync();
    expect(item.valueLabel.text).toBe("25");
    GameDataPlayer.getGamePlayer().SkillCDProp.Value = 0.7;
    item.initData({ prop: "SkillCDProp" });
    expect(item.nameLabel.text).toBe("Skill CD Reduction");
    expect(item.valueLabel.text).toBe("30%");
    GameDataPlayer.getGamePlayer().PartnerDmgProp.Value = 1.2;
    item.initData({ prop: "PartnerDmgProp" });
    expect(item.nameLabel.text).toBe("Pets DMG Bonus");
    expect(item.valueLabel.text).toBe("20%");
  });

  it("shows the gloop on its mount, and hides disabled features", async () => {
    const mounts = {
      isMountOPen: () => true,
      getMountType: () => 1,
      getSpineInfo: () => ({ front: "", back: "", offsetY: 50, uiOffsetXY: { x: 0, y: 10 } }),
    };
    const { getModule } = bus;
    vi.spyOn(bus, "getModule").mockImplementation((name: string, warns?: boolean) =>
      name === "GameDataMount" ? (mounts as never) : getModule.call(bus, name as never, warns),
    );
    settings.openMainLineMultRole = 0;
    settings.Artifact = 0;
    settings.Mount = 0;
    const { tab } = await open();
    expect(tab.gear.mount.active).toBe(false);
    expect(tab.gear.artifact.active).toBe(false);
    expect(tab.troop.active).toBe(false);
    expect(tab.figureNode.scaleX).toBe(1.5);
    expect(tab.figureNode.y).toBe(0);
    settings.Mount = 1;
    game.player.MountMgr.BattleMountId = 11180205;
    await game.sync();
    Notifier.trigger(GameEventType.MOUNT_EQUIP_UPDATE);
    expect(tab.gear.mount.active).toBe(true);
    expect(tab.figureNode.scaleX).toBe(1);
    expect(tab.figureNode.y).toBe(60);
  });
});

describe("the wing cell", () => {
  async function openWing(data: WingData) {
    const node = await new Promise<Node>((resolve) =>
      GF.addView("personal_role_wing", game.roots.window, undefined, resolve),
    );
    const wing = node.getComponent(PersonalRoleWing) as PersonalRoleWing;
    wing.initItem({ data });
    await game.play(0.2);
    return wing;
  }
  const getGrayStars = ({ stars }: PersonalRoleWing) =>
    stars.active && stars.children.map((star) => star.getComponent(Sprite)?.gray);

  it.each<[string, WingData, unknown]>([
    ["no wing", { itemId: 0, wingLv: 0 }, [false, "", false]],
    ["a wing", { itemId: 11150101, wingLv: 7 }, [true, "Level 7", false]],
    ["a senior wing", { itemId: 11150101, star: 3 }, [true, "", [false, false, false, true, true]]],
    ["a senior wing without stars", { itemId: 11150101, star: 0 }, [true, "", Array(5).fill(true)]],
  ])("shows %s", async (_name, data, expected) => {
    const pending = openWing(data);
    await game.play(0.5);
    const wing = await pending;
    expect([wing.icon.frame !== undefined, wing.level.text, getGrayStars(wing)]).toEqual(expected);
  });

  it("keeps its badge after another cell above it was removed", async () => {
    const first = openWing({});
    await game.play(0.5);
    const second = openWing({});
    await game.play(0.5);
    const below = await first;
    const above = await second;
    above.node.destroy();
    Notifier.trigger(GameEventType.WINDOW_CLOSE, { window: {} } as never);
    await game.play(0.1);
    RedDotSystem.getInstance().setRedDot("Wing" as never, 1 as never);
    expect(below.redpoint.active).toBe(true);
  });
});
