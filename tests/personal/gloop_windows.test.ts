import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import type { RichText } from "#engine/widgets/rich_text";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { PersonalRolePopWindow } from "#scripts/personal/personal_role_pop_window";
import type { PersonalRolePromoteDetail } from "#scripts/personal/personal_role_promote_detail";
import type { PersonalRoleSkillDetail } from "#scripts/personal/personal_role_skill_detail";
import type { PersonalRoleSkillUnlock } from "#scripts/personal/personal_role_skill_unlock";
import type { PromoteSkillPreviewWindow } from "#scripts/personal/promote_skill_preview_window";
import { AppConst } from "#scripts/protocol/app_const";
import { type GameWithRoster, openGameWithRoster } from "../roster/game_with_roster";
import { addGloop, GLOOP_A_ID, GLOOP_SS_ID, GLOOP_SSS_ID } from "../roster/gloops";

let game: GameWithRoster;
beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGameWithRoster();
});

async function open<Window>(name: ComponentName, param: unknown) {
  const { window } = await game.open(name, param);
  return window as unknown as Window;
}

/** Taps, and waits until the button accepts the next tap. */
async function tap(node: Node) {
  game.tap(node);
  await game.play(0.4);
}

const collectRequests = (name: ComponentName) => {
  const params: unknown[] = [];
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    (request: { name?: unknown; param?: unknown }) => request.name === name && params.push(request.param),
    params,
  );
  return params;
};

describe("the preview of a gloop", () => {
  const getArrows = ({ prevButton, nextButton }: PersonalRolePopWindow) =>
    [prevButton, nextButton].map(({ node }) => node.active);

  it("pages through the given gloops", async () => {
    const singleWindow = await open<PersonalRolePopWindow>("personal_role_pop_window", {
      roleId: GLOOP_SS_ID,
    });
    expect([singleWindow.nameLabel.text, ...getArrows(singleWindow)]).toEqual(["Tonk", false, false]);
    singleWindow.close();
    const window = await open<PersonalRolePopWindow>("personal_role_pop_window", {
      roleIds: [GLOOP_A_ID, GLOOP_SS_ID, GLOOP_SSS_ID],
    });
    expect(getArrows(window)).toEqual([false, true]);
    await tap(window.nextButton.node);
    expect([window.nameLabel.text, ...getArrows(window)]).toEqual(["Tonk", true, true]);
    await tap(window.nextButton.node);
    expect(getArrows(window)).toEqual([true, false]);
  });

  it("remembers the selected skill of each gloop", async () => {
    const window = await open<PersonalRolePopWindow>("personal_role_pop_window", {
      roleIds: [GLOOP_SSS_ID, GLOOP_A_ID],
    });
    const { skills } = window;
    const pages = collectRequests("promote_skill_preview_window") as { extraIndex: number }[];
    await tap(skills.rightButton.node);
    await tap(skills.rightButton.node);
    await tap(window.nextButton.node);
    expect(skills.pageBar.active).toBe(false);
    expect(skills.leftButton.node.active).toBe(false);
    expect(skills.rightButton.node.active).toBe(false);
    await tap(window.prevButton.node);
    expect(skills.lock.active).toBe(false);
    expect(skills.breakPart.active).toBe(false);
    await tap(skills.node.find("inherent.name.magnifier:but") as Node);
    expect(pages).toEqual([{ gloopId: GLOOP_SSS_ID, extraIndex: 2, allOpen: true }]);

    const tip = vi.spyOn(UIUtils, "showTip").mockReturnValue(undefined as never);
    vi.spyOn(GameDataRole, "getSkillLevelUnlockStar").mockReturnValue(AppConst.InfiniteStar);
    skills.onClickMagnifier();
    expect(tip).toHaveBeenCalledWith("i18n_942");
    expect(pages).toHaveLength(1);
  });
});

describe("an info bubble", () => {
  const bonus = { prop: "AttackProp", add: "5%", skillProp: "AttackProp:5%:3|HpProp:10%:3", unlock: 25 };

  it("describes the bonus of a level, and points at it without leaving the screen", async () => {
    const openDetail = (level: number) =>
      open<PersonalRoleSkillDetail>("personal_role_skill_detail", {
        data: bonus,
        level,
        pos: { x: 300, y: 0 },
      });
    const locked = await openDetail(10);
    const box = locked.windowNode as Node;
    expect(locked.descriptionLabel.text).toBe("ATK+5%\nHP+10%");
    expect(box.x).toBe(87);
    expect(locked.arrow.x).toBe(213);
    expect(locked.lockLineLabel.node.active).toBe(true);
    expect((locked.lockLineLabel as RichText).text).toContain("Reach level 25");
    expect(box.height).toBe(locked.layout.node.height + 40);
    await tap(box);
    expect(locked.isShow).toBe(false);
    const unlocked = await openDetail(25);
    expect(unlocked.lockLineLabel.node.active).toBe(false);
    expect(unlocked.descriptionLabel.color).toBe("#FFFFFF");
    expect((unlocked.windowNode as Node).height).toBe(unlocked.layout.node.height + 60);
  });

  it("shows the bonus of the stars", async () => {
    addGloop(game.player, GLOOP_SS_ID, { Star: 4 });
    const param = { gloopId: GLOOP_SS_ID, pos: { x: 0, y: 0 } };
    const detail = await open<PersonalRolePromoteDetail>("personal_role_promote_detail", param);
    expect(detail.value.text).toBe("100%");
  });
});

it("lists all levels of a skill", async () => {
  addGloop(game.player, GLOOP_SSS_ID, { Level: 1, Star: 4 });
  const param = { gloopId: GLOOP_SSS_ID, extraIndex: 2 };
  const window = await open<PromoteSkillPreviewWindow>("promote_skill_preview_window", param);
  const getEntries = () => window.list.getCellDatalist() as { star: number; isOpen: boolean }[];
  expect(getEntries()).toMatchObject([
    { level: 1, star: 4, isOpen: true },
    { level: 2, star: 5, isOpen: false },
    { level: 3, star: 6, isOpen: false },
  ]);
  window.show({ ...param, allOpen: true });
  expect(getEntries().every(({ isOpen }) => isOpen)).toBe(true);
});

it("announces a gloop's new skill, and reports when it was closed", async () => {
  addGloop(game.player, GLOOP_SS_ID, { Level: 50 });
  const states: boolean[] = [];
  Notifier.listen(GameEventType.ON_SKILL_UNLOCK_WINDOW, (isOpen) => void states.push(isOpen), states);
  const data = { prop: "AttackProp", add: "10%", unlock: 50 };
  const notice = await open<PersonalRoleSkillUnlock>("personal_role_skill_unlock", { data, ID: GLOOP_SS_ID });
  expect(notice.level.text).toBe("Level 50  Tonk");
  expect(notice.kind.text).toBe("Unlock passive skill");
  expect((notice.descriptionLabel as RichText).text).toBe("ATK+10%");
  await tap(notice.node.find("windowNode.ok_btn") as Node);
  expect(states).toEqual([false]);
});
