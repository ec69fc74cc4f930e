import type { CelebrationMainWindow } from "#scripts/celebration/celebration_main_window";
import type { CelebrationViewBase } from "#scripts/celebration/celebration_view_base";
import { openGame } from "../support/open_game";
import { playUnlockedGame } from "../support/real_services";

const CELEBRATION_STAGE_ID = 220103011;

export async function openGameWithCelebration() {
  const game = await openGame();
  const play = await playUnlockedGame(game);
  await play.change(() => {
    const { record } = play.player;
    record.MaxProgress = CELEBRATION_STAGE_ID;
    // Never lose a fight on the main line, because the advice that follows would catch the taps.
    for (const prop of [record.AttackProp, record.HpProp]) prop.Level = 3000;
    play.services.service.settleOnlinePlayers();
  });

  async function openPage<Page extends CelebrationViewBase>(actId: number) {
    const hub = await game.openWindow<CelebrationMainWindow>("celebration_main_window" as never, { actId });
    const page = (await game.waitUntil(() => hub.getShowContent())) as Page;
    await game.play(0.5);
    return { hub, page };
  }

  return { game, play, openPage };
}

export type Celebration = Awaited<ReturnType<typeof openGameWithCelebration>>;
