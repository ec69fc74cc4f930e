import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { roleNodes } from "./fight_damage_layer";
import { FDAdapter } from "./fight_device_adapter";
import { FightEventType } from "./fight_events";
import { createFightNode, getCameraX } from "./fight_layer";
import type { RoleOut } from "./fight_messages";
import { type FightModel, ViewEvent } from "./fight_model";
import { FightOcclusionCulling } from "./fight_occlusion_culling";
import { FightRoleComp } from "./fight_role_comp";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";

/**
 * Figures of a fight. Those further down on the screen are in front, and the hero is in front of all enemies.
 */
@component("fight_role_layer")
export class FightRoleLayer extends BaseComponent {
  private pool!: NodePool;
  private readonly figures = new Map<FightRoleModel, Node>();
  private readonly leaving = new Set<Node>();
  /** Gloop that the hall's camera follows. */
  private hero: FightRoleModel | undefined = undefined;
  /** Position of the hero in the last frame. Helpers move by the difference, even if the hero has changed. */
  private heroX: number | undefined = undefined;

  setModel(model: FightModel) {
    const make = () => {
      const node = createFightNode("default_role");
      node.addComponent(FightRoleComp);
      return node;
    };
    this.pool = new NodePool(this.node, make, {
      inPlace: () => SystemInfo.fightRoleNodePoolSimple > 0,
      maxCount: () => SystemInfo.fightPoolSize.role,
    });
    Notifier.listen(FightEventType.ASSETS_RELEASED, this.onReleased, this);
    model.notifier.listen(ViewEvent.RoleIn, this.onRoleIn, this);
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
  }

  override update() {
    this.moveHelpersWithHero();
    for (const node of this.figures.values())
      getRoleComp(node).isVisible = FightOcclusionCulling.isSeen(node.x);
  }

  /**
   * Moves helpers along with their hero. The fight doesn't move them, so they would soon leave the screen.
   */
  private moveHelpersWithHero() {
    const { hero } = this;
    const leader = hero && this.figures.get(hero);
    if (!leader) return;
    const offset = leader.x - (this.heroX ?? leader.x);
    this.heroX = leader.x;
    for (const [role, node] of this.figures)
      if (role.isAssistor && role.teamId === hero.teamId)
        getRoleComp(node).follow(getRoleComp(leader), offset);
  }

  /** Destroys unused figures that would keep released images in memory. */
  private onReleased(paths: string[]) {
    if (!(SystemInfo.fightReleasePoolAssets > 0)) return;
    this.pool.destroyUnusedNodes((node) => paths.includes(getRoleComp(node).path));
  }

  private onRoleIn(role: FightRoleModel) {
    const node = this.pool.get();
    this.figures.set(role, node);
    roleNodes.set(role, node);
    getRoleComp(node).setRole(role);
    const isHero = role.hero && !role.isAssistor;
    if (isHero) this.hero = role;
    this.sort();
    if (isHero) Notifier.trigger(FightEventType.PLAYER_NODE, node);
  }

  private onRoleOut(role: FightRoleModel, { coin = 0 }: RoleOut) {
    const node = this.figures.get(role);
    if (!node) return;
    this.figures.delete(role);
    roleNodes.delete(role);
    if (role === this.hero) this.stopFollowingHero();
    if (coin > 0 && !FDAdapter.isOn("$closeCoinEffect")) {
      const { x, y } = node.worldPosition;
      const coinCount = FDAdapter.getNumber("$oneFlycoinEffectCount") || 1;
      Notifier.trigger(FightEventType.FLY_COIN, { num: coinCount, pos: { x: x - getCameraX(), y } });
    }
    this.leaving.add(node);
    getRoleComp(node).leave(!FDAdapter.isOn("$closeDeadEffect"), () => {
      if (this.leaving.delete(node)) this.pool.put(node);
    });
  }

  private clear() {
    if (this.hero) this.stopFollowingHero();
    this.heroX = undefined;
    for (const [role, node] of this.figures) {
      roleNodes.delete(role);
      getRoleComp(node).leave(false, () => this.pool.put(node));
    }
    this.figures.clear();
    for (const node of this.leaving) this.pool.put(node);
    this.leaving.clear();
  }

  private stopFollowingHero() {
    this.hero = undefined;
    Notifier.trigger(FightEventType.PLAYER_NODE, null);
  }

  /**
   * Sorts the figures. The hero is in front of all except nearer figures of its own side, so that its pets
   * stay visible.
   */
  private sort() {
    const { hero } = this;
    const height = (hero && this.figures.get(hero)?.y) ?? 0;
    const getRank = (role: FightRoleModel, { y }: Node) => {
      if (role === hero) return 1;
      // Helpers stay behind their leader, even if a mount lifts the leader above them.
      if (role.isAssistor) return -1;
      return hero && role.teamId === hero.teamId && y < height ? 2 : 0;
    };
    const figures = [...this.figures].map(([role, node]) => ({ node, rank: getRank(role, node) }));
    figures.sort((a, b) => a.rank - b.rank || b.node.y - a.node.y);
    const order = [...this.leaving, ...figures.map(({ node }) => node)];
    for (const [i, node] of order.entries()) if (node.siblingIndex !== i) node.siblingIndex = i;
  }
}

function getRoleComp(node: Node) {
  return node.getComponent(FightRoleComp) as FightRoleComp;
}
