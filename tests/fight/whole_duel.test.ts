import "#scripts/client_core/main";
import { beforeAll, expect, it } from "vitest";
import { screenReveal } from "#engine/screen_reveal";
import {
  AddUnitInfo,
  AttackDamageInfo,
  FieldBeginInfo,
  FightEndInfo,
} from "#scripts/battle/definitions/fight_info";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager, fightPlayers } from "#scripts/fight/fight_manager";
import type { FightPvpView } from "#scripts/fight/fight_pvp_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";

const ARENA_STAGE_ID = 380101001;

let game: OpenGame;
const over: unknown[] = [];

function createGloopInfo(UnitID: number, CorpId: number) {
  const props = { CorpId, PlayerUid: CorpId, Hp: 50, HpProp: 100 };
  const snapshot = Object.assign(new GameEntity.FightProps(), props).MsgWriteAll();
  return new AddUnitInfo(0, { UnitID, UnitSid: 19010000 + UnitID, Pos: 3 * CorpId, props: snapshot });
}

const blow = {
  AttackId: 5,
  StartTime: 0,
  SkillSid: 910001001,
  AttackerId: 1,
  ContextId: 0,
  TargetId: 2,
  StageId: 1,
  DamageSum: 9,
  RDamageSum: 9,
  DamageResult: 1,
  AttackState: 0,
  PantertId: -1,
  DamageBack: 0,
  SkinIdIdx: 0,
};

const report = {
  FightInfo: [
    new FieldBeginInfo(0, {
      _fight_id: 8,
      _start_time: 0,
      _fight_duration: 9000,
      _fight_state_id: ARENA_STAGE_ID,
    }),
    createGloopInfo(1, 1),
    createGloopInfo(2, 2),
    new AttackDamageInfo(1000, blow),
    new FightEndInfo(3000, { CorpID: 1 }),
  ],
};

const findView = () =>
  GameViewFactory.findView("fight_pvp_view")[0]?.getMainComp() as FightPvpView | undefined;
const isHome = () => over.length > 1 && FightManager._fieldPlayer === fightPlayers.live;

beforeAll(async () => {
  game = await openGame();
  startServices().signIn();
  await enterHall(game);
  SystemInfo.guideOpen = 0;
  // The last frame of the fight stays until the next window is complete. Otherwise the hall would be visible
  // for a moment.
  Notifier.listen(
    FightEventType.FIGHT_PLAY_DATA_END,
    (type) => over.push(type, screenReveal.isDisplayFrozen),
    over,
  );
  // The last frame also stays while the hall makes way for the fight.
  Notifier.listen(
    GameEventType.CHNAGE_TOP_STATE,
    (on) => on || over.push(screenReveal.isDisplayFrozen),
    over,
  );
}, 60_000);

it.each<[how: string, during: (view: FightPvpView) => void]>([
  ["to its end", () => {}],
  ["until it is skipped", (screen) => screen.onSkip()],
  ["without its screen, when another page takes its place", (screen) => screen.close()],
])(
  "a duel is shown %s, and leads back to the main line once",
  async (_, during) => {
    over.length = 0;
    Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, report);
    const screen = await game.waitUntil(() => (findView()?.isShow ? findView() : undefined));
    // Half a second later, the sign at the start of the fight is still visible.
    await game.play(0.5);
    during(screen);
    await game.waitUntil(isHome);
    await game.play(3);
    expect(over).toEqual([true, AppConst.ArenaPVPType, true]);
    expect(findView()?.isShow).toBe(false);
    expect(FightManager.isInFighting).toBe(true);
  },
  60_000,
);
