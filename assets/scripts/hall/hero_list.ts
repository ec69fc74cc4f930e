import type { Node } from "#engine/node";
import { getFeature } from "#scripts/client_core/modules/business";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";

/** Minimum number of line-up slots for which the label with the fighting power moves aside. */
const MIN_SLOTS_TO_SHIFT_LABEL = 3;
const SHIFTED_LABEL_X = 210;

/**
 * The gloops of the main line's line-up, with marks on the fallen ones. Hidden while the player has only one
 * slot.
 */
export class HeroList {
  private readonly first: Node;

  constructor(
    private readonly list: Node,
    private readonly power: Node,
    private readonly onTap: () => void,
  ) {
    this.first = list.children[0];
    this.first.on("click", onTap);
  }

  get count() {
    return this.list.children.length;
  }

  /** Shows the gloops. `livingIds` has the IDs of those still living; without it, none has fallen yet. */
  refresh(livingIds?: readonly number[]) {
    const slots = getFeature("gamedata_lineup").getSlotCount();
    this.power.x = slots < MIN_SLOTS_TO_SHIFT_LABEL ? 0 : SHIFTED_LABEL_X;
    if (slots <= 1) return;
    const ids = getFeature("gamedata_lineup").getLineByType(AppConst.MainFieldType);
    for (let slot = 0; slot < slots; slot++) this.show(this.getOrCreateItem(slot), ids[slot], livingIds);
  }

  /** Returns the node of a gloop in the list. `index` is 1-based. */
  getItem(index: number): Node | undefined {
    return this.list.children[index - 1];
  }

  markDead(gloopId: number) {
    const mark = this.list.getChildByName(String(gloopId))?.getChildByName("x");
    if (mark) mark.active = true;
  }

  private getOrCreateItem(slot: number) {
    const existing = this.list.children[slot];
    if (existing) return existing;
    const item = this.list.addChild(GF.instantiate(this.first));
    item.on("click", this.onTap);
    return item;
  }

  private show(item: Node, gloopId: number | undefined, livingIds?: readonly number[]) {
    item.active = true;
    item.name = gloopId ? String(gloopId) : "item";
    const [icon, dead] = ["icon", "x"].map((name) => item.getChildByName(name) as Node);
    icon.active = Boolean(gloopId);
    dead.active = Boolean(gloopId && livingIds && !livingIds.includes(gloopId));
    if (!gloopId) return;
    GF.setTexture(icon, GF.getLocalItemPath(ConfigLoad.GloopHandBookData.getNoumenonId(gloopId) ?? gloopId));
  }
}
