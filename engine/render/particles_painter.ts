import type { Particles } from "../widgets/particles";
import { PaintedPainter } from "./painted_painter";
import { registerPainter } from "./painter";
import { loadArtwork } from "./picture_artwork";
import { Quads } from "./quads";

/**
 * Number of opacity steps of fading particles. Each step has its own `Quads`, because a `Quads` has only one
 * color.
 */
const FADE_STEPS = 4;

class ParticlesPainter extends PaintedPainter<Particles> {
  private readonly quadsByOpacity = Array.from({ length: FADE_STEPS }, () => new Quads(this.view));

  draw() {
    const { frame, liveParticles } = this.visual;
    this.drawnQuads = this.quadsByOpacity;
    for (const quads of this.quadsByOpacity) quads.clear();
    if (!frame) return this.suspend();
    const texture = this.getTexture(frame.path, () => loadArtwork(frame, false));
    if (!texture) return;
    const heightRatio = frame.height / frame.width;
    for (let step = 1; step <= FADE_STEPS; step++) {
      const particles = liveParticles.filter(({ opacity }) => Math.ceil(opacity * FADE_STEPS) === step);
      const quads = this.quadsByOpacity[step - 1];
      quads.reset(texture, particles.length);
      quads.setColor("#ffffff", step / FADE_STEPS);
      particles.forEach(({ x, y, size, angle }, index) => {
        const radians = (-angle * Math.PI) / 180;
        const cos = (Math.cos(radians) * size) / 2;
        const sin = (Math.sin(radians) * size) / 2;
        const setCorner = (which: 0 | 1 | 2 | 3, u: number, v: number) => {
          const across = u * 2 - 1;
          const down = (v * 2 - 1) * heightRatio;
          quads.setCorner(index, which, x + cos * across - sin * down, -y + sin * across + cos * down, u, v);
        };
        setCorner(0, 0, 0);
        setCorner(1, 1, 0);
        setCorner(2, 1, 1);
        setCorner(3, 0, 1);
      });
    }
  }
}

registerPainter("particles", ParticlesPainter);
