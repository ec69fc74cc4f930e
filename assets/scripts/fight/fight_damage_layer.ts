import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Label, type TextStyle } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Util } from "#scripts/global/facts/util";
import { FDAdapter } from "./fight_device_adapter";
import { fightNode } from "./fight_layer";
import type { Change, RoleUpdate } from "./fight_messages";
import type { FightModel } from "./fight_model";
import { ViewEvent } from "./fight_model";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";
import { RoleEvent } from "./role_events";

const styles: Readonly<Record<string, TextStyle>> = {
  own: outlined(28, palette.brightRed),
  "": outlined(32),
  crit: outlined(44, palette.brightYellow),
  luckyCrit: outlined(56, palette.brightYellow),
  bleed: outlined(28, palette.brightRed),
  block: outlined(28, palette.brightGrey),
  heal: outlined(30, palette.brightGreen),
  words: outlined(28, palette.brightGrey),
};

/** Where they begin and how far they rise: over the heads the rewards of the hall have their place. */
const BROW = 80;
const RISE = 44;
const LINE = 30;
/** Numbers closer than this would cover each other; so many of them stand above each other at most. */
const NEAR = 60;
const LINES = 1;

/** Numbers and words that jump off the roles. */
@component("fight_damage_layer")
export class FightDamageLayer extends BaseComponent {
  private pool!: NodePool;
  private shown = 0;
  private readonly byRole = new Map<FightRoleModel, number>();
  /** Those that have just jumped up. */
  private readonly fresh = new Set<Node>();

  setModel(model: FightModel) {
    const make = () => {
      const node = fightNode("number");
      node.addComponent(Label);
      return node;
    };
    this.pool = new NodePool(this.node, make, { inPlace: () => SystemInfo.fightNodePoolSimple > 0 });
    model.notifier.listen(ViewEvent.RoleIn, this.onRoleIn, this);
    model.notifier.listen(ViewEvent.RoleOut, (role) => role.notifier.ignoreScope(this), this);
    model.notifier.listen(
      ViewEvent.Clear,
      () => {
        for (const role of model.roles.values()) role.notifier.ignoreScope(this);
      },
      this,
    );
  }

  private onRoleIn(role: FightRoleModel) {
    role.notifier.listen(RoleEvent.RoleHp, ({ dhp }) => this.showChange(role, dhp), this);
    role.notifier.listen(RoleEvent.RoleShowWords, (words) => this.showWords(role, words), this);
  }

  private showChange(role: FightRoleModel, change: Change | undefined) {
    if (!change?.value || FDAdapter.isOn("$closeDamage")) return;
    const isHeal = change.info === "heal";
    const look = change.info === "" && !role.isEnmy() ? "own" : change.info;
    // A scratch still shows as a hit.
    const amount = Math.max(1, Math.round(Math.abs(change.value)));
    this.jump(role, `${isHeal ? "+" : ""}${Util.formatNumber(amount)}`, styles[look] ?? styles[""]);
  }

  private showWords(role: FightRoleModel, { info }: RoleUpdate) {
    if (info) this.jump(role, info.content, styles.words);
  }

  /** Pops up large, rises and fades. */
  private jump(role: FightRoleModel, text: string, style: TextStyle) {
    const own = this.byRole.get(role) ?? 0;
    const isFull = this.shown >= FDAdapter.getNumber("$effDamageMaxCount");
    if (isFull || own >= FDAdapter.getNumber("$effDamageOneCount")) return;
    const place = roleNodes.get(role);
    if (!place) return;
    this.count(role, 1);
    const node = this.pool.get();
    const label = node.getComponent(Label) as Label;
    label.style = style;
    label.text = text;
    const lean = (own % 2 === 0 ? 1 : -1) * 14 * own;
    const x = place.x + lean;
    // All rise alike: each begins above the one before it, and above what has just jumped off a neighbour.
    const y = this.freeHeight(x, place.y + BROW * role.getSkinScale() + (own % 2) * LINE, node);
    node.setPosition(x, y);
    this.fresh.add(node);
    node.setScale(1.4);
    tweens.stopTarget(node);
    tween(node)
      .to(0.12, { scale: 1 })
      .call(() => this.fresh.delete(node))
      .start();
    tween(node)
      .to(0.6, { y: y + RISE }, { easing: "quadOut" })
      .start();
    tween(node)
      .delay(0.4)
      .to(0.2, { opacity: 0 })
      .call(() => {
        this.count(role, -1);
        this.pool.put(node);
      })
      .start();
  }

  private freeHeight(x: number, lowest: number, own: Node) {
    const near = [...this.fresh].filter((node) => node !== own && Math.abs(node.x - x) < NEAR);
    let y = lowest;
    for (let line = 0; line < LINES && near.some((node) => Math.abs(node.y - y) < LINE); line++) y += LINE;
    return y;
  }

  private count(role: FightRoleModel, change: 1 | -1) {
    this.shown += change;
    const own = (this.byRole.get(role) ?? 0) + change;
    if (own > 0) this.byRole.set(role, own);
    else this.byRole.delete(role);
  }
}

/** Where each role is drawn, for everything that belongs to it. */
export const roleNodes = new WeakMap<FightRoleModel, Node>();
