import type { Node } from "#engine/node";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { socialScene } from "#scripts/game_data/gamedata_social";
import { showRewards } from "#scripts/game_data/show_rewards";
import { Const } from "#scripts/global/definitions/const2";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ItemCounts } from "#scripts/protocol/message_fields";
import type { RunRankRow } from "./run_ranks";

/* Shared by podiums and lists: avatars, the prize for each rank, and whether the player can claim theirs. */

/** Source of a championship's prizes. */
export interface PrizeSource {
  /** Title of the window that shows the contents of a box. */
  title: string;
  /** Scene from which the player cards are opened. */
  scene: socialScene;
  getStatus(): RewardStatus;
  /** Prize for a 1-based rank. */
  getPrize(rank: number): { BoxIcon: string; Items: string } | null | undefined;
  claim(callback: (response: { Code?: number; Rewards?: ItemCounts }) => void): unknown;
}

export interface ClaimMarks {
  glow: Node;
  redpoint: Node;
  claimed: Node;
}

/** Shows the status of the reward, which only the player's own row has. */
export function showClaimStatus(
  prizeSource: PrizeSource,
  { glow, redpoint, claimed }: ClaimMarks,
  row: RunRankRow | undefined,
) {
  const status = row?.isSelf ? prizeSource.getStatus() : RewardStatus.UnDone;
  glow.active = redpoint.active = status === RewardStatus.CanRecevie;
  claimed.active = status === RewardStatus.HasRecevie;
}

/**
 * Claims the player's prize if it is ready. Otherwise shows what is in the box for the rank, if there is one.
 */
export function openPrize(prizeSource: PrizeSource, row: RunRankRow) {
  if (row.isSelf && prizeSource.getStatus() === RewardStatus.CanRecevie) {
    prizeSource.claim(({ Code, Rewards }) => {
      if (!Code && Rewards) showRewards(Rewards);
    });
    return;
  }
  const prize = prizeSource.getPrize(row.idx + 1);
  if (!prize?.BoxIcon) return;
  openWindow("com_box_tip_window", {
    title: prizeSource.title,
    icon_path: Const.BoxPath + prize.BoxIcon,
    item: prize.Items,
  });
}

/** Shows the player's avatar. A tap on it opens the player's card. */
export function showRowAvatar(
  prizeSource: PrizeSource,
  parent: Node,
  row: RunRankRow,
  picture: string,
  scale: number,
) {
  const { ID, robotId, serverId, Name, Url, isSelf, headframe } = row;
  const isRobot = ID < 0;
  const card = { playerId: isRobot ? robotId : ID, serverId, isRobot, userName: Name, headUrl: Url };
  CommonHead.createHead({
    parent,
    scale,
    url: isSelf ? UserInfo.avatarUrl : picture,
    urlFrame: headframe,
    userInfo: { ...card, click: true, scene: prizeSource.scene },
  });
}
