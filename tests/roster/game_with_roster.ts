import type { ComponentName } from "#engine/component";
import "#scripts/load_list";
import "#scripts/roster/main";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { takeDelta } from "#scripts/entity/delta";
import { GameEntity } from "#scripts/entity/game_entity";
import { openGame } from "../support/open_game";

/** Starts the game with a new player. The test changes the player's record in place of the server. */
export async function openGameWithRoster() {
  const game = await openGame();
  ViewFactory.closeAllWindow();
  const player = new GameEntity.GamePlayer();

  /** Signs the player in, and shows a window. */
  async function open(name: ComponentName, param?: unknown) {
    await game.logIn(player);
    const window = await game.openWindow<BaseWindow>(name, param);
    const find = (path: string) => window.node.find(path) as Node;
    return {
      window,
      find,
      async press(path: string) {
        game.tap(find(path));
        // Wait, because buttons are disabled for a moment after two quick taps.
        await game.play(0.4);
      },
      getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
    };
  }

  /** Sends all changes to the client. */
  const sync = () => game.server.respond("SynData", { Buff: takeDelta(player) });

  return { ...game, player, open, sync };
}

export type GameWithRoster = Awaited<ReturnType<typeof openGameWithRoster>>;
