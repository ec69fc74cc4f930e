import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ChampionRankCell, PRIZE_SCALE } from "#scripts/commons/ranks/champion_rank_cell";
import { parseItems } from "#scripts/game_data/tables/items";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { progressPrizes } from "./progress_prizes";
import type { ProgressRow } from "./server_challenge_data";

const MEDAL_COUNT = 3;

/** A player in the ranking of the new server's race. */
@component("progress_champion_rank_cell")
export class ServerBeginChallengeRankCell extends ChampionRankCell<ProgressRow> {
  static readonly resPath = "prefab/hall/activity/progressChampion/progress_champion_rank_cell";

  protected override readonly prizeSource = progressPrizes;
  @ncg("rank_num_bg4") medalNode: Node;
  @ncg({ path: "rank_num_bg4", type: "Sprite" }) medal: Sprite;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE, this.showClaimStatus, this);
  }

  protected override formatScore({ label }: ProgressRow) {
    return label;
  }

  /** Shows all items of the prize. In this race, a prize that isn't a box can have several. */
  protected override showPlainPrize(items: string, noClick: boolean) {
    RewardItemFactory.createItems(parseItems(items), { parent: this.reward, scale: PRIZE_SCALE, noClick });
  }

  protected override showRankDisc(rank: number) {
    super.showRankDisc(rank);
    const hasMedal = rank <= MEDAL_COUNT;
    this.medalNode.active = hasMedal;
    if (!hasMedal) return;
    for (const disc of this.rankDiscs) disc.active = false;
    this.numberLabel.text = "";
    GF.setTexture(this.medal, `images/icon/rank_${rank}`);
  }
}
