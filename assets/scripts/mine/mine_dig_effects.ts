import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { tween, tweens } from "#engine/tween";
import { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { SimplePool } from "#scripts/global/lists/simple_pool";
import { FlyAnim, FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { GravityComp } from "#scripts/global/widgets/gravity_comp";
import { MineRewardTips } from "./mine_reward_tips";

/** Number of nodes of each kind that are created before the first dig. */
const POOL_SIZE = 3;
/** Seconds until the last piece of a block has fallen. */
const FALL_SECONDS = 3;
const FLY_SCALE = 1.5;
/** Minimum and maximum number of pieces of a block. */
const BLOCK_PIECES = "7:10";
/** Minimum and maximum number for each kind of piece that a blast throws. */
const BLAST_PIECES = "4:6;3:5;3:5";
/** Maximum number of icons that fly, however large the count is. */
const MAX_ICONS = { [FlyAnimType.Big]: 8, [FlyAnimType.Concrete]: 4 } as const;

/** Effects of the mine: debris, explosions, tips and flying items. Their nodes are reused. */
@component("mine_dig_effects")
export class MineDigEffects extends BaseComponent {
  static override readonly values = [
    "soilDispPfb",
    "stoneDispPfb",
    "rewardTipsPrefab",
    "flyPrefab",
    "boomPrefab",
  ];

  @ncg("mine_area.mask.move_anim_down.boom") boomLayer: Node;
  @ncg("mine_area.mask.anim.item_disp") debrisLayer: Node;
  @ncg("mine_area.mask.anim.zhafei_xiaoren") blastLayer: Node;
  @ncg("reward_tips") tipsLayer: Node;
  @ncg("fly_anim") flyLayer: Node;
  @ncg("left_corner") leftCorner: Node;
  declare soilDispPfb: Prefab;
  declare stoneDispPfb: Prefab;
  declare rewardTipsPrefab: Prefab;
  declare flyPrefab: Prefab;
  declare boomPrefab: Prefab;
  nodePoolInited = false;
  /** Counters where flying items land, by item ID. */
  readonly flyPos = new Map<number, Node>();

  private readonly soilPool = new SimplePool(() => GF.instantiate(this.soilDispPfb));
  private readonly stonePool = new SimplePool(() => GF.instantiate(this.stoneDispPfb));
  private readonly tipPool = new SimplePool(() => GF.instantiate(this.rewardTipsPrefab));
  private readonly flyPool = new SimplePool(() => GF.instantiate(this.flyPrefab));
  private readonly explosionPool = new SimplePool(() => GF.instantiate(this.boomPrefab));
  private blastDebris: GravityComp | undefined = undefined;

  private get pools() {
    return [this.soilPool, this.stonePool, this.tipPool, this.flyPool, this.explosionPool];
  }

  override onLoad() {
    super.onLoad();
    this.loadPrefab("prefab/hall/mine/fx_kuangdong/zhafei_xiaoren", this.blastLayer, (node) => {
      this.blastDebris = node.getComponent(GravityComp);
    });
  }

  override onDestroy() {
    super.onDestroy();
    for (const pool of this.pools) pool.clear();
  }

  fillPools() {
    if (this.nodePoolInited) return;
    this.nodePoolInited = true;
    for (const pool of this.pools) pool.fill(POOL_SIZE);
  }

  throwDebris(position: Point, isStone: boolean) {
    const pool = isStone ? this.stonePool : this.soilPool;
    const node = pool.get() as Node;
    this.debrisLayer.addChild(node);
    node.setPosition(0, 0);
    const debris = GF.addScriptComponent<GravityComp>(node, GravityComp);
    debris.setCount(BLOCK_PIECES);
    debris.create(this.debrisLayer.toLocal(position.x, position.y));
    this.scheduleOnce(() => {
      debris.stop();
      pool.put(node);
    }, FALL_SECONDS);
  }

  throwBlast(position: Point) {
    this.blastDebris?.setCount(BLAST_PIECES);
    this.blastDebris?.create(this.blastLayer.toLocal(position.x, position.y));
  }

  boom(position: Point) {
    const node = this.explosionPool.get() as Node;
    this.boomLayer.addChild(node);
    node.worldPosition = position;
    node.active = true;
    const skeleton = node.getComponent(Skeleton) as Skeleton;
    skeleton.play("skill").onComplete = () => {
      node.active = false;
      this.explosionPool.put(node);
    };
    tweens.stopTarget(node);
    node.scale = 0.3;
    node.opacity = 255;
    tween(node)
      .to(0.12, { scale: 1 }, { easing: "backOut" })
      .delay(0.1)
      .to(0.25, { scale: 1.3, opacity: 0 })
      .start();
  }

  showTip(position: Point, itemId: number, count: number, bonus = 0) {
    const node = this.tipPool.get() as Node;
    this.tipsLayer.addChild(node);
    const tip = GF.addScriptComponent<MineRewardTips>(node, MineRewardTips);
    tip.playTips(position, itemId, count, bonus, () => this.tipPool.put(node));
  }

  fly(type: keyof typeof MAX_ICONS, itemId: number, count: number, from: Point) {
    const node = this.flyPool.get() as Node;
    this.flyLayer.addChild(node);
    const target = this.flyPos.get(itemId) ?? this.leftCorner;
    const iconCount = Math.min(count, MAX_ICONS[type]);
    GF.addScriptComponent<FlyAnim>(node, FlyAnim).playWithScale(
      type,
      itemId,
      iconCount,
      from,
      target.worldPosition,
      FLY_SCALE,
      undefined,
      () => {
        this.flyPool.put(node);
        bounce(target);
      },
    );
  }
}

/** Makes a counter bounce when an item has landed on it. */
function bounce(node: Node) {
  if (!node.isValid || tweens.hasTag("bounce", node)) return;
  const { scale } = node;
  tween(node)
    .withTag("bounce")
    .to(0.08, { scale: scale * 1.3 })
    .to(0.12, { scale })
    .start();
}
