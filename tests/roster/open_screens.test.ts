import { expect, it } from "vitest";
import type { Node } from "#engine/node";
import { Label } from "#engine/widgets/label";
import { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { type GameWithRoster, openGameWithRoster } from "./game_with_roster";
import { addGloop, GLOOP_SS_ID, setLineup } from "./gloops";

const RING_ID = 11134011;
const WINGS_ID = 11150001;
const SENIOR_WINGS_ID = 11230001;

/** Returns all visible texts, images and figures in a node. */
function getVisibleContent(node: Node): string[] {
  if (!node.active) return [];
  const ownContent = node.components.flatMap((part) => {
    if (part instanceof Label) return part.text;
    if (part instanceof Skeleton) return part.enabled ? part.path : [];
    return part instanceof Sprite ? `${part.frame?.path}` : [];
  });
  return [...ownContent, ...node.children.flatMap(getVisibleContent)];
}

async function showPage({ waitUntil, play }: GameWithRoster) {
  GameViewFactory.showView("personal_view");
  const page = await waitUntil(() => GameViewFactory.findView("personal_view")[0]?.getMainComp());
  await play(1);
  return page.node;
}

async function showWindow({ openWindow, play }: GameWithRoster) {
  const { node } = await openWindow<BaseWindow>("personal_role_window");
  await play(1);
  return node;
}

it.each([
  ["heroes' page", showPage],
  ["hero window", showWindow],
])("an open %s shows changes of the gloops", async (_name, show) => {
  const game = await openGameWithRoster();
  const { player } = game;
  SystemInfo.unLockAll = true;
  const gloop = addGloop(player, GLOOP_SS_ID, { Star: 2 });
  setLineup(player, AppConst.MainFieldType, [GLOOP_SS_ID]);
  const { GloopToWing, WingToGloop, WingToSeniorWing, SeniorWingToWing, SeniorWings } = player.WingsManager;
  SeniorWings.add(
    SENIOR_WINGS_ID,
    Object.assign(new GameEntity.GameGoods(), { ID: SENIOR_WINGS_ID, Level: 1 }),
  );
  await game.logIn(player);

  const changes: Record<string, () => void> = {
    star: () => void Object.assign(gloop, { Star: 3 }),
    ring: () => void Object.assign(gloop, { ArtifactId: RING_ID }),
    wings() {
      gloop.WingGroupId = WINGS_ID;
      GloopToWing.add(GLOOP_SS_ID, WINGS_ID);
      WingToGloop.add(WINGS_ID, GLOOP_SS_ID);
    },
    "senior wings"() {
      gloop.SeniorWingId = 100 * SENIOR_WINGS_ID + 1;
      WingToSeniorWing.add(WINGS_ID, SENIOR_WINGS_ID);
      SeniorWingToWing.add(SENIOR_WINGS_ID, WINGS_ID);
    },
  };
  for (const [changeName, change] of Object.entries(changes)) {
    const node = await show(game);
    const before = getVisibleContent(node);
    change();
    await game.sync();
    await game.play(1);
    const now = getVisibleContent(node);
    GameViewFactory.hideView("personal_view");
    closeAllWindows();
    await game.play(1);
    expect(now, changeName).not.toEqual(before);
    expect(now, changeName).toEqual(getVisibleContent(await show(game)));
  }
});
