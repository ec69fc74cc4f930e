import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { getOwnGloops } from "#scripts/commons/heroes/lineup_draft";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

/** Height of the stands on a screen of the default shape. */
const DEFAULT_HEIGHT = 378;
/** Space for one gloop. */
const MAX_SIZE = { width: 160, height: 170 };
/** Scale of a small gloop; large ones are scaled down to fit. */
const MAX_SCALE = 1.15;
/** Maximum growth of the gloops on a tall screen, which has more room above them but not beside them. */
const MAX_GROWTH = 1.35;
/** Probability that a gloop cheers after each animation. */
const CHEER_CHANCE = 0.4;

/** The area below a fight: its name and prize, and the player's strongest gloops, who watch and cheer. */
@component("FightStands")
export class FightStands extends BaseComponent {
  @ncg("stands") stands: Node;
  @ncg({ list: "stands.gloop[1-4]", type: "Skeleton" }) gloops: Skeleton[];
  @ncg("stands.prize:spr") prize: Sprite;
  @ncg("stands.count:lab") countLabel: Label;
  @ncg("name:lab") nameLabel: Label;

  show(name: string, prize: number, count: string) {
    this.nameLabel.text = name;
    GF.setTexture(this.prize, GF.getLocalItemPath(prize));
    this.countLabel.text = count;
    const [fighter] = GameDataLineup.getLineByType(AppConst.MainFieldType);
    const friends = getOwnGloops().filter((id) => id !== fighter);
    for (const [i, gloop] of this.gloops.entries()) {
      gloop.node.active = i < friends.length;
      if (gloop.node.active) this.showGloop(gloop, friends[i]);
    }
  }

  private showGloop(gloop: Skeleton, id: number) {
    const facing = gloop.node.x < 0 ? 1 : -1;
    const growth = Math.max(1, Math.min(MAX_GROWTH, this.stands.height / DEFAULT_HEIGHT));
    const space = { width: growth * MAX_SIZE.width, height: growth * MAX_SIZE.height };
    gloop.onComplete = () => gloop.play(Math.random() < CHEER_CHANCE ? "win" : "stand");
    fitFigure(gloop, GameDataRole.getSelfViewRoleId(id), space, growth * MAX_SCALE, { facing });
  }
}
