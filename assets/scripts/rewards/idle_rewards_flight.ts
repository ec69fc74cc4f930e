import type { Node } from "#engine/node";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { type ItemStack, parseItemStacks } from "#scripts/game_data/item_stacks";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";

/** Maximum number of item types that fly when the window closes. */
const MAX_FLYING_ITEM_TYPES = 5;
/** Maximum number of flying icons per item type. */
const MAX_ICONS_PER_TYPE = 4;

/** Splits rewards into the number of coins and the other items. */
export function splitRewards(rewards: unknown) {
  const stacks = parseItemStacks(rewards);
  const coins = Number(stacks.find(({ ItemId }) => ItemId === COIN_ID)?.Count ?? 0);
  const items = stacks.filter(({ ItemId }) => ItemId !== COIN_ID).sort((a, b) => a.ItemId - b.ItemId);
  return { coins, items };
}

/** Animates the coins to their counter, and the items to the tab of the gloops. */
export function animateRewards(from: Node, coinIcons: number, items: readonly ItemStack[]) {
  if (coinIcons > 0)
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Concrete,
      itemId: COIN_ID,
      itemNum: coinIcons,
      startWorldPosOrNode: from,
    });
  const [gloopsTab] = UIUtils.getCanvas()?.find("node_bottom.toggleContainer")?.children ?? [];
  for (const { ItemId, Count } of gloopsTab ? items.slice(0, MAX_FLYING_ITEM_TYPES) : [])
    Notifier.trigger(GameEventType.FlyItem, {
      flyType: FlyAnimType.Big,
      itemId: ItemId,
      itemNum: Math.min(Number(Count), MAX_ICONS_PER_TYPE),
      startWorldPosOrNode: from,
      endWorldPos: gloopsTab.worldPosition,
    });
  AudioHelper.playEffect("sounds/fly_reward");
}
