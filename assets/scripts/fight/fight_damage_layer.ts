import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { Label, type TextStyle } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Util } from "#scripts/global/definitions/util";
import { FDAdapter } from "./fight_device_adapter";
import { createFightNode, getRightEdge } from "./fight_layer";
import type { Change, RoleUpdate } from "./fight_messages";
import type { FightModel } from "./fight_model";
import { ViewEvent } from "./fight_model";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";
import { RoleEvent } from "./role_events";

const styles: Readonly<Record<string, TextStyle>> = {
  own: outlined(28, palette.brightRed),
  "": outlined(32),
  crit: outlined(36, palette.brightYellow),
  luckyCrit: outlined(42, palette.brightYellow),
  bleed: outlined(28, palette.brightRed),
  block: outlined(28, palette.brightGray),
  heal: outlined(30, palette.brightGreen),
  words: outlined(28, palette.brightGray),
};

/** Initial height of a number above its role. */
const START_HEIGHT = 70;
/** Distance that a number rises. It is short, because the hall shows rewards above the heads. */
const RISE_DISTANCE = 16;
/** Height of a line. Numbers are stacked, each on its own line. */
const LINE_HEIGHT = 38;
const LINE_COUNT = 3;
const HALF_GLOOP_WIDTH = 60;

interface ShownNumber {
  role: FightRoleModel;
  node: Node;
  text: string;
  /** If there is no room, a number replaces one of the same role that has less weight. */
  weight: number;
  x: number;
  y: number;
  width: number;
}

/** Numbers and texts that pop up above the roles. */
@component("fight_damage_layer")
export class FightDamageLayer extends BaseComponent {
  private pool!: NodePool;
  private readonly shownNumbers = new Set<ShownNumber>();

  setModel(model: FightModel) {
    const make = () => {
      const node = createFightNode("number");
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
    role.notifier.listen(RoleEvent.RoleShowWords, (text) => this.showText(role, text), this);
  }

  private showChange(role: FightRoleModel, change: Change | undefined) {
    if (!change?.value || FDAdapter.isOn("$closeDamage")) return;
    const isHeal = change.info === "heal";
    const styleName = change.info === "" && !role.isEnmy() ? "own" : change.info;
    // Show at least 1, so that every hit is visible.
    const amount = Math.max(1, Math.round(Math.abs(change.value)));
    this.popUp(
      role,
      `${isHeal ? "+" : ""}${Util.formatNumber(amount)}`,
      styles[styleName] ?? styles[""],
      amount,
    );
  }

  private showText(role: FightRoleModel, { info }: RoleUpdate) {
    const isSaid = [...this.shownNumbers].some((said) => said.role === role && said.text === info?.content);
    if (info && !isSaid) this.popUp(role, info.content, styles.words, Number.POSITIVE_INFINITY);
  }

  /** Shows a number or text above a role, if there is room. It pops up large, rises and fades. */
  private popUp(role: FightRoleModel, text: string, style: TextStyle, weight: number) {
    const roleNode = roleNodes.get(role);
    // Don't show a number if the role has left, or is still beyond the right edge of the screen.
    if (!roleNode || roleNode.x > getRightEdge() + HALF_GLOOP_WIDTH) return;
    const node = this.pool.get();
    const label = node.getComponent(Label) as Label;
    label.style = style;
    label.text = text;
    const { width } = node;
    const x = Math.min(roleNode.x, getRightEdge() - width / 2);
    const y = this.findLine(role, x, roleNode.y + START_HEIGHT * role.getSkinScale(), width, weight);
    if (y === undefined) return this.pool.put(node);
    const number = { role, node, text, weight, x, y, width };
    this.shownNumbers.add(number);
    node.setPosition(x, y);
    node.setScale(1.4);
    tween(node).to(0.12, { scale: 1 }).start();
    tween(node)
      .to(0.6, { y: y + RISE_DISTANCE }, { easing: "quadOut" })
      .start();
    tween(node)
      .delay(0.4)
      .to(0.2, { opacity: 0 })
      .call(() => this.end(number))
      .start();
  }

  /**
   * Returns the height of the lowest free line. If there is no room, removes the smallest number of the same
   * role and returns its height, but only for a larger number. Otherwise returns undefined.
   */
  private findLine(role: FightRoleModel, x: number, lowestY: number, width: number, weight: number) {
    const shownNumbers = [...this.shownNumbers];
    const ownNumbers = shownNumbers.filter((number) => number.role === role);
    const hasRoom =
      shownNumbers.length < FDAdapter.getNumber("$effDamageMaxCount") &&
      ownNumbers.length < FDAdapter.getNumber("$effDamageOneCount");
    const nearbyNumbers = shownNumbers.filter(
      (number) => Math.abs(number.x - x) < (number.width + width) / 2,
    );
    for (let row = 0; hasRoom && row < LINE_COUNT; row++) {
      const y = lowestY + row * LINE_HEIGHT;
      if (nearbyNumbers.every((number) => Math.abs(number.y - y) >= LINE_HEIGHT)) return y;
    }
    const [smallest] = ownNumbers.sort((a, b) => a.weight - b.weight);
    if (!smallest || smallest.weight >= weight) return undefined;
    this.end(smallest);
    return smallest.y;
  }

  private end(number: ShownNumber) {
    this.shownNumbers.delete(number);
    tweens.stopTarget(number.node);
    this.pool.put(number.node);
  }
}

/** Node of each role, by which the other layers find its figure. */
export const roleNodes = new WeakMap<FightRoleModel, Node>();
