/**
 * Puts screenshots side by side, as on phones: `npx tsx tools/phone_collage.ts docs/gloops.webp hall.png
 * war.png`
 */
import { readFileSync, writeFileSync } from "node:fs";
import { chromium } from "playwright-core";
import { requireChromium } from "./chromium.mjs";

const [target, ...shots] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: requireChromium() });
try {
  const page = await browser.newPage();
  const pictures = shots.map((shot) => `data:image/png;base64,${readFileSync(shot, "base64")}`);
  const drawn = await page.evaluate(async (pictures) => {
    const width = 306;
    const height = 533;
    const gap = 18;
    const rim = 7;
    const corner = 34;
    const canvas = document.createElement("canvas");
    canvas.width = pictures.length * (width + gap) - gap;
    canvas.height = height;
    const pen = canvas.getContext("2d") as CanvasRenderingContext2D;
    pen.imageSmoothingQuality = "high";
    for (const [index, source] of pictures.entries()) {
      const picture = new Image();
      picture.src = source;
      await picture.decode();
      pen.save();
      pen.translate(index * (width + gap), 0);
      pen.fillStyle = "#4A2718";
      pen.beginPath();
      pen.roundRect(0, 0, width, height, corner);
      pen.fill();
      pen.beginPath();
      pen.roundRect(rim, rim, width - 2 * rim, height - 2 * rim, corner - rim);
      pen.clip();
      pen.drawImage(picture, rim, rim, width - 2 * rim, height - 2 * rim);
      pen.restore();
    }
    return canvas.toDataURL("image/webp", 0.85).split(",")[1];
  }, pictures);
  writeFileSync(target, drawn, "base64");
} finally {
  await browser.close();
}
