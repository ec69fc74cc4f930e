import { Component, component } from "#engine/component";
import type { Point } from "#engine/geometry";
import { Node } from "#engine/node";
import { Particles } from "#engine/widgets/particles";

/** Minimum and maximum number of pieces of one kind. */
type Count = [min: number, max: number];

const confetti = [1, 2, 3, 4, 5].map((number) => `images/fight/effect/confetti_${number}`);

/** Throws up pieces that fall down again, such as fireworks or fragments. */
@component("gravity_comp")
export class GravityComp extends Component {
  static override readonly values = ["pictures", "flight"];

  /** Paths of the pieces' images. */
  pictures: string[] = confetti;
  /** Motion settings, passed to `Particles`. */
  flight: Record<string, unknown> = {};
  private counts: Count[] = Array.from({ length: 12 }, () => [3, 6]);
  private particles: Particles[] | undefined = undefined;

  /** Sets the minimum and maximum for each kind of piece: "2:4;1:3". */
  setCount(text: string) {
    this.counts = text.split(";").map((pair) => pair.split(":").map(Number) as Count);
  }

  /** Starts a burst at a position of the node. */
  create({ x, y }: Point = { x: 0, y: 0 }) {
    this.particles ??= this.pictures.map((path) => this.addParticles(path));
    for (const [kind, [min, max]] of this.counts.entries()) {
      const count = min + Math.floor(Math.random() * (max - min + 1));
      this.particles[kind % this.particles.length].burst(x, y, count);
    }
  }

  stop() {
    for (const particles of this.particles ?? []) particles.clear();
  }

  private addParticles(frame: string) {
    const node = this.node.addChild(new Node("pieces"));
    node.layer = this.node.layer;
    return node.addComponent(Particles, {
      frame,
      life: [1.1, 1.9],
      speed: [350, 950],
      spread: 130,
      spin: [-420, 420],
      size: [18, 30],
      ...this.flight,
    });
  }
}

export { GravityComp as default };
